#include "competitions/derby/derby_schedule_local.h"

#include <algorithm>
#include <set>
#include <string>

#include "common/g.h"
#include "competitions/derby/derby.h"
#include "engine/device/preferences.h"
#include "records/json.h"
#include "save/game_data.h"

namespace game {
namespace {

constexpr std::uint32_t REWARD_ITEM = 0x4AAFED3, REWARD_AMOUNT = 300, REWARD_PLACES = 3;
constexpr std::uint32_t MAX_MEMBERS = 5, SCORE_EMUL_TIME_STEP = 10, SCORE_EMUL_TIME_TOTAL = 60;  // seconds

}  // namespace

LocalDerbySchedule::LocalDerbySchedule() : derby(ExtractFromPrefs()) {
  FixRaces();
}

Task<DerbySyncStatus> LocalDerbySchedule::Sync() {
  DerbySyncStatus status{.success = true};
  if (derby) status.derby.push_back(*derby);
  SaveToPrefs(derby);
  co_await NextFrame{};
  co_return status;
}

std::optional<DerbyInfo> LocalDerbySchedule::ExtractFromPrefs() {
  const std::string text = Preferences::Get().GetString(CURRENT_DERBY_KEY);
  DerbyInfo info;
  std::string error;
  if (text.empty() || !FromJson({DerbyInfo::TABLE, &info}, text, error)) return std::nullopt;
  return info;
}

void LocalDerbySchedule::SaveToPrefs(const std::optional<DerbyInfo>& derby) {
  DerbyInfo info = derby.value_or(DerbyInfo());
  Preferences::Get().SetString(CURRENT_DERBY_KEY, derby ? ToJson({DerbyInfo::TABLE, &info}) : "");
}

void LocalDerbySchedule::FixRaces() {
  if (!derby) return;
  std::set<std::uint32_t> known;
  std::erase_if(derby->races, [&](const RaceInfo& race) { return !known.insert(race.race_id).second; });
}

// Races

Task<RaceJoinStatus> LocalRaceAPI::Join(const Derby& its_derby) {
  if (!derby) co_return RaceJoinStatus();
  const auto active = std::ranges::find(derby->races, EnumRaceStatus::Active, &RaceInfo::status);
  RaceJoinStatus status{.success = true};
  status.race_info = active == derby->races.end() ? MakeNew(its_derby) : *active;
  co_await NextFrame{};
  co_return status;
}

RaceInfo& LocalRaceAPI::MakeNew(const Derby& its_derby) {
  RaceInfo& race = derby->races.emplace_back();
  race.race_id = G::time_stamp();
  race.derby_id = its_derby.Info.derby_id;
  race.max_members = MAX_MEMBERS;
  race.target_score = its_derby.GetTargetScore();
  race.status = EnumRaceStatus::Active;
  race.score_emul_time_step = SCORE_EMUL_TIME_STEP;
  race.score_emul_time_total = SCORE_EMUL_TIME_TOTAL;
  for (std::uint32_t place = 1; place <= REWARD_PLACES; ++place) {
    RaceReward& reward = race.rewards.emplace_back();
    reward.place = place;
    reward.proto_id = REWARD_ITEM;
    reward.amount = REWARD_AMOUNT;
  }
  race.top.push_back(MakeMeInTop(0));
  return race;
}

RaceTop LocalRaceAPI::MakeMeInTop(std::uint32_t score) {
  RaceTop me;
  me.player_id = G::self->game_data->PLAYER_ID();
  me.score = score;
  me.last_update = me.jtime = G::time_stamp();
  me.avatar = EnumPlayerAvatar::CharacterRire;
  me.name = "Debug";
  return me;
}

Task<RaceUpdateStatus> LocalRaceAPI::Update(const Race& race) {
  if (!derby) co_return RaceUpdateStatus();
  const auto info = std::ranges::find(derby->races, race.Info.race_id, &RaceInfo::race_id);
  if (info == derby->races.end()) co_return RaceUpdateStatus();
  UpdateMeInTop(*info, race);
  SetStatus(*info, race);
  RaceUpdateStatus status{.success = true};
  status.race_summary.derby_id = derby->derby_id;
  status.race_summary.race_id = info->race_id;
  status.race_summary.status = info->status;
  status.race_summary.top = info->top;
  co_await NextFrame{};
  co_return status;
}

void LocalRaceAPI::UpdateMeInTop(RaceInfo& info, const Race& race) {
  const std::uint32_t score = race.GetCurrentScore();
  if (info.top.empty()) info.top.push_back(MakeMeInTop(score));
  const auto me = std::ranges::find(info.top, G::self->game_data->PLAYER_ID(), &RaceTop::player_id);
  if (me == info.top.end() || me->score == score) return;
  me->score = score;
  me->last_update = G::time_stamp();
}

// SetStatus ends the race when the player is through, or as many others as there are rewards.
void LocalRaceAPI::SetStatus(RaceInfo& info, const Race& race) {
  if (info.status == EnumRaceStatus::Finished) return;
  const auto is_through = [&](const RaceTop& participant) { return participant.score >= info.target_score; };
  const auto me = std::ranges::find(info.top, G::self->game_data->PLAYER_ID(), &RaceTop::player_id);
  const bool is_over = race.IsSeenFinish() || (me != info.top.end() && is_through(*me)) ||
                       std::size_t(std::ranges::count_if(info.top, is_through)) >= race.GetRewards().size();
  info.status = is_over ? EnumRaceStatus::Finished : EnumRaceStatus::Active;
}

}  // namespace game
