/*
 * Keeps a derby and its races in step with what the servers report and with the levels that are
 * won. The derby's record and its races are stored apart: Update splits them and GetInfo joins
 * them again. Races are only added or updated here, and each has its own allocation, so pointers
 * to them stay valid while the list grows.
 */
#include "competitions/derby/derby.h"

#include <algorithm>
#include <utility>

#include "competitions/derby/derby_hub.h"
#include "core/log.h"
#include "core/text/format.h"

namespace game {

Derby::Derby(DerbyInfo its_info, DerbyHub& hub) : hub(hub) {
  Update(std::move(its_info));
}

DerbyInfo Derby::GetInfo() const {
  // Update has emptied the races of Info, so each race is appended once, with its present state.
  DerbyInfo info = Info;
  for (const auto& race : races) info.races.push_back(race->Info);
  return info;
}

// Time

std::uint32_t Derby::SecondsLeft() const {
  return hub.SecondsLeft(Info, hub.GetTime());
}

bool Derby::IsActive() const {
  return SecondsLeft() != 0 || GetActiveRace();
}

bool Derby::CanJoinRace() const {
  return hub.HasTimeForRace(Info);
}

std::uint64_t Derby::GetPriority() const {
  return CompetitiveActivitiesUtils::CalcPriority(SecondsLeft(), Info.ftime);
}

// Races

Race* Derby::FindRace(std::uint32_t race_id) const {
  const auto found = std::ranges::find_if(races, [=](const auto& race) { return race->Info.race_id == race_id; });
  return found == races.end() ? nullptr : found->get();
}

Race* Derby::GetActiveRace() const {
  const auto found = std::ranges::find_if(races, [](const auto& race) { return race->IsActive(); });
  return found == races.end() ? nullptr : found->get();
}

bool Derby::HasWonRace() const {
  const Race* const race = GetActiveRace();
  return race && race->GetCurrentScore() >= race->GetTargetScore();
}

void Derby::OnM3Finish() {
  // Searches from the back, so the active race that was added last gets the level, whereas
  // GetActiveRace takes the first.
  const auto newest = std::find_if(races.rbegin(), races.rend(), [](const auto& race) { return race->IsActive(); });
  if (newest == races.rend()) return;
  (*newest)->OnLevelFinish(hub.ServerNow());
  hub.UpdateRace((*newest)->Info.race_id).Forget();
}

void Derby::Update(DerbyInfo info) {
  // Taking the races out first keeps Info without them, as GetInfo needs. Races that the new
  // record doesn't name stay in the list.
  const std::vector<RaceInfo> its_races = std::exchange(info.races, {});
  Info = std::move(info);
  for (const RaceInfo& race : its_races) UpdateRace(race);
}

void Derby::UpdateRace(const RaceInfo& info) {
  if (info.race_id == 0) return;  // no race: its window would have nothing to show, and open for ever
  if (Race* known = FindRace(info.race_id)) return known->Update(info);
  // The race is in the list before the hub gets it, so FindRace already finds it during InitRace.
  hub.InitRace(*races.emplace_back(std::make_unique<Race>(info, hub.player_id())));
}

// A summary never adds a race: an unknown id is logged and changes nothing.
void Derby::UpdateRace(const RaceSummary& summary) {
  if (Race* known = FindRace(summary.race_id)) return known->Update(summary);
  Log::ErrorRemote(Format("Race {0} don't found in races!", {summary.race_id})).Forget();
}

}  // namespace game
