#include "competitions/derby/derby_hub.h"

#include <algorithm>
#include <utility>

#include "analytics/ab_group.h"
#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "common/survive_failure.h"
#include "competitions/derby/derby_schedule_local.h"
#include "competitions/derby/race_reports.h"
#include "core/log.h"
#include "match3/mode/game_mode_m3.h"
#include "records/save/state.h"

namespace game {

DerbyHub::DerbyHub(GetStampCb get_time, Limits& limits, std::unique_ptr<ISimpleServerAPI> api,
                   std::function<std::uint32_t()> get_player_id, const ABTesting* ab_testing,
                   EnumDerbyScheduleMode mode)
    : limits(limits),
      GetTime(std::move(get_time)),
      GetPlayerID(std::move(get_player_id)),
      ab_testing(ab_testing),
      api(std::move(api)),
      schedule(CreateSchedule(mode)) {}

DerbyHub::~DerbyHub() = default;

std::unique_ptr<IDerbySchedule> DerbyHub::CreateSchedule(EnumDerbyScheduleMode mode) const {
  if (mode == EnumDerbyScheduleMode::local) return std::make_unique<LocalDerbySchedule>();
  return std::make_unique<RemoteDerbySchedule>(*api, std::make_unique<RemoteRaceAPI>(*api));
}

Race* DerbyHub::FindActiveRace() const {
  const Derby* const derby = FindActive();
  return derby ? derby->GetActiveRace() : nullptr;
}

// Choice of the derby

bool DerbyHub::IsAvailable(const DerbyInfo& info) const {
  return !ab_testing || ABGroup::IsAdmitted(*ab_testing, info.ab_test_id, info.ab_test_group);
}

bool DerbyHub::HasTimeForRace(const DerbyInfo& info) const {
  return SecondsLeft(info, GetTime()) > info.prohibition_interval;
}

bool DerbyHub::IsOver(const DerbyInfo& info) const {
  return info.status != EnumDerbyStatus::Active || clock.HasReached(info.ftime);
}

// A race goes on to its end when the servers now let in only players of higher levels.
bool DerbyHub::IsOffered(const DerbyInfo& info, std::uint32_t level) const {
  return IsAvailable(info) && (HasUnsettledRace(info) || (level >= info.min_player_level && HasTimeForRace(info)));
}

bool DerbyHub::HasUnsettledRace(const DerbyInfo& info) const {
  return std::ranges::any_of(info.races, [this](const RaceInfo& its_race) {
    Race race(its_race, player_id());
    InitRace(race);
    return its_race.race_id != 0 && race.IsActive();
  });
}

std::uint32_t DerbyHub::SecondsLeft(const DerbyInfo& info, std::uint32_t local_time) const {
  return info.status == EnumDerbyStatus::Active ? clock.SecondsTo(info.ftime, local_time) : 0;
}

void DerbyHub::Offer(DerbyInfo info) {
  Withdraw();
  available = std::make_unique<Derby>(std::move(info), *this);
  OnAdded(*available);
}

void DerbyHub::Withdraw() {
  if (available) OnRemoved(*available);
  available = nullptr;
}

// The servers

// OutlastsList holds for a race that the player has won, until it is paid, and for one that runs, until the servers
// have dropped its derby.
bool DerbyHub::OutlastsList(const Derby& derby, const std::vector<DerbyInfo>& listed) {
  const std::uint32_t id = derby.Info.derby_id;
  const bool is_listed = std::ranges::count(listed, id, &DerbyInfo::derby_id) != 0;
  const bool runs = derby.GetActiveRace() && !IsOver(derby.Info);
  return derby.HasWonRace() || (runs && !is_listed && !list.HasDropped(id, !listed.empty()));
}

// KeepFirst puts the derby before all others: the next one waits.
void DerbyHub::KeepFirst(Derby& derby, std::vector<DerbyInfo>& listed) {
  const auto known = std::ranges::find(listed, derby.Info.derby_id, &DerbyInfo::derby_id);
  if (known != listed.end()) {
    derby.Update(std::move(*known));
    listed.erase(known);
  }
  listed.insert(listed.begin(), derby.GetInfo());
}

Task<bool> DerbyHub::Sync() {
  const bool has_race = FindActiveRace() != nullptr;
  const auto is_due = [&] { return !has_race && Passed(HasActive() ? CHECK_DERBY : CHECK_NEW_DERBY); };
  const bool seems_over = has_race && available->SecondsLeft() == 0 && !IsOver(available->Info);
  if (need_sync_derby || seems_over || is_due()) co_return co_await SyncDerby();
  if (has_race) co_return co_await SyncActiveRace();
  co_return false;
}

Task<bool> DerbyHub::SyncDerby() {
  const Ref alive(&life);
  DerbySyncStatus status = co_await schedule->Sync();
  if (!status.success || !alive) {
    Log::Info("Fail derby sync!");
    co_return false;
  }
  clock.Set(status.stamp == 0 ? GetTime() : status.stamp, GetTime());
  list.Hear(clock, GetTime());
  if (available && OutlastsList(*available, status.derby)) KeepFirst(*available, status.derby);
  // The player's race goes on, whichever derby the servers list first.
  std::ranges::stable_partition(status.derby, [this](const DerbyInfo& info) { return HasUnsettledRace(info); });
  const std::uint32_t level = StatsUtil::GetMainPlaythroughM3LevelNumber();
  const auto first = std::ranges::find_if(status.derby, [&](const auto& info) { return IsOffered(info, level); });
  if (first == status.derby.end()) {
    Withdraw();
  } else {
    // Rows of paid races stay: the servers may list a derby again that they have dropped.
    std::erase_if(race_score, [&](const DataRaceScore& row) {
      return !row.seen_finish && std::ranges::count(status.derby, row.derby_id, &DerbyInfo::derby_id) == 0;
    });
    Offer(std::move(*first));
  }
  SaveToLocal();
  need_sync_derby = false;
  co_return true;
}

Task<bool> DerbyHub::SyncActiveRace() {
  const Ref alive(&life);
  if (!IsAvailable(available->Info)) {
    co_await SyncDerby();
    co_return false;
  }
  const Race& race = *available->GetActiveRace();
  if (!Passed(race.GetTop().size() < 2 ? CHECK_UPDATE_NEW_RACE : CHECK_UPDATE_RACE)) co_return false;
  const bool is_updated = co_await UpdateRace(race.Info.race_id);
  if (is_updated || !alive) co_return is_updated;
  co_return co_await SyncDerby();
}

// UpdateRace asks twice, if need be. The derby may have been made anew in between.
Task<bool> DerbyHub::UpdateRace(std::uint32_t race_id) {
  const Ref alive(&life);
  for (int attempt = 0; attempt < 2 && alive; ++attempt) {
    Race* const race = available ? available->FindRace(race_id) : nullptr;
    if (!race || !IsAvailable(available->Info)) co_return false;
    race->SaveScore(race_score);
    const RaceUpdateStatus status = co_await schedule->GetRaceAPI().Update(*race);
    if (!status.success) continue;
    if (alive && available) available->UpdateRace(status.race_summary);
    co_return true;
  }
  Log::Info("Fail race sync!");
  co_return false;
}

// A race may be over for the player alone. The servers must have heard of it before they let them into the next one.
Task<bool> DerbyHub::Join(const Derby& derby) {
  const Ref alive(&life);
  const std::uint32_t derby_id = derby.Info.derby_id;
  std::vector<std::uint32_t> settled;
  for (const auto& race : derby.GetRaces())
    if (race->IsSeenFinish() && !race->IsFinish()) settled.push_back(race->Info.race_id);
  for (const std::uint32_t race_id : settled)
    if (alive) co_await UpdateRace(race_id);
  if (!alive || !available || available->Info.derby_id != derby_id || !IsAvailable(available->Info)) co_return false;
  const RaceJoinStatus status = co_await schedule->GetRaceAPI().Join(*available);
  if (!alive) co_return false;
  if (status.success) need_sync_derby = true;  // soon again, should the first answer be lost
  co_return status.success;
}

SettledItems DerbyHub::FinishRace(Race& race, std::uint32_t place) {
  SettledItems paid = race.Finish(place);
  race.SaveScore(race_score);
  return paid;
}

void DerbyHub::SendJoinEvent(const Derby* derby, const Race* race) {
  if (derby && race) GameAnalytics::Event(MakeRaceJoinEvent(*derby, *race));
}

// Levels

void DerbyHub::AttachToM3Meta(GameModeM3& mode) {
  on_m3_meta = mode.events.OnEvent.Subscribe([this](const GameModeM3::EventData& event) {
    if (event.e == GameModeM3::Event::SessionEnd) OnLevelFinished(event.arg == GameModeM3::ARG_SESSION_WON);
  });
}

void DerbyHub::OnLevelFinished(bool is_won) {
  Derby* const derby = FindActive();
  if (!derby) return;
  if (!is_won) return SurviveFailure(Sync()).Forget();
  if (derby->Info.status == EnumDerbyStatus::Active) derby->OnM3Finish();  // or else only its payout is still to come
  SaveToLocal();
}

// The save. Scores stay until the servers forget the derby: they tell that a race was paid when a sync brings it again.

void DerbyHub::Load(DataGame& state) {
  scores_data.Load(state);
  race_score = state.race_score;
  if (available)
    for (const auto& race : available->GetRaces()) InitRace(*race);
}

void DerbyHub::Save(DataGame& state) {
  if (available)
    for (const auto& race : available->GetRaces()) race->SaveScore(race_score);
  for (std::size_t i = 0; i < race_score.size(); ++i) race_score[i].id = std::uint32_t(i + 1);
  state.race_score = race_score;
  scores_data.Save(state, player_id());
}

void DerbyHub::Reset() {
  ILocalPersistent::Reset();
  Withdraw();
  need_sync_derby = true;
}

DerbyHubLocalData DerbyHub::GetDataToSave() {
  DerbyHubLocalData data;
  clock.Save(data);
  list.Save(data);
  if (available) data.available.push_back(available->GetInfo());
  return data;
}

void DerbyHub::OnLoad(DerbyHubLocalData& data) {
  clock.Load(data);
  list.Load(data);
  Withdraw();
  if (!data.available.empty()) Offer(std::move(data.available.front()));
}

}  // namespace game
