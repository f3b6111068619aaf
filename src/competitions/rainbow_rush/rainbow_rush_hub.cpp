#include "competitions/rainbow_rush/rainbow_rush_hub.h"

#include <algorithm>
#include <utility>

#include "analytics/ab_testing.h"
#include "common/g.h"
#include "match3/flow/level_sequence_manager.h"
#include "records/competitions/tournaments.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "save/settings_of.h"

namespace game {
namespace {

template <class Entry>
bool IsOf(const Entry& entry, std::uint32_t rush_id, std::uint32_t race_id) {
  return entry.rush_id == rush_id && entry.race_id == race_id;
}

}  // namespace

RainbowRushHub::RainbowRushHub(Configs& configs, std::unique_ptr<RainbowRushAPI> api)
    : configs(configs), api(std::move(api)) {}

RainbowRushHub::~RainbowRushHub() = default;

const ConfRainbowRush& RainbowRushHub::config() const {
  return SettingsOf<ConfRainbowRush>(configs, "@rainbow_rush");
}

// A race goes on to its end when an update lets in only players of higher levels.
bool RainbowRushHub::IsUnlocked() const {
  return G::self->m3_levels->GetCurrentLevelNumber() >= config().min_player_level || IsInRace();
}

std::int32_t RainbowRushHub::GetStatsABGroup() const {
  return G::self->ab_testing->GetGroupFromConf("@ab_tests/tmnt_welcom_only_for_newbie_2023_2");
}

// The servers

Task<bool> RainbowRushHub::Sync(bool dev_skip_lock_check) {
  if (!dev_skip_lock_check && !IsUnlocked()) co_return false;
  const Ref<RainbowRushHub> hub = this;
  RPC_RUSH_SYNC call;
  const bool is_answered = co_await api->Call(call).ToItsEnd();
  if (!is_answered || !hub) co_return false;
  Apply(std::move(call.rsp));
  SyncScores().Forget();
  co_return true;
}

void RainbowRushHub::Apply(RPC_RSP_RUSH_SYNC reply) {
  clock.Set(reply.stamp, G::time_stamp());
  const auto is_listed = [&](const RainbowRush* rush) {
    return std::ranges::count(reply.rushes, rush->info.id, &Rush::id) != 0;
  };
  for (RainbowRush* rush : available) {
    rush->is_race_listed = std::ranges::any_of(
        reply.races, [&](const RushRace& race) { return IsOf(race, rush->data.rush_id, rush->data.race_id); });
    if (!is_listed(rush)) rush->info.status = EnumRushStatus::Finished;
  }
  std::erase_if(available, [&](const RainbowRush* rush) { return !is_listed(rush) && !rush->IsInRace(); });
  for (const Rush& info : reply.rushes) {
    if (RainbowRush* known = FindAvailable(info.id))
      known->info = info;
    else
      Add(info);
  }
  for (RainbowRush* rush : available) rush->FollowTheClockBack();
  TakeOver(std::move(reply.races));
  std::erase_if(scores, [this](const DataRushScore& entry) { return !FindAvailable(entry.rush_id); });
  // The icon tells who has been overtaken. Once the race is over, the table that shows its end decides who has won.
  for (RainbowRush* rush : available)
    if (rush->IsStarted() && !rush->IsCompleted()) rush->UpdateRating();
}

// The player's own race stays until it is closed, also when the servers no longer list it or its rush: its winner is
// found by it.
void RainbowRushHub::TakeOver(std::vector<RushRace> listed) {
  const std::vector<RushRace> known = std::exchange(races, std::move(listed));
  for (const RushRace& race : known) {
    const RainbowRush* const rush = FindAvailable(race.rush_id);
    if (rush && rush->data.race_id == race.race_id && !GetRace(race.rush_id, race.race_id)) races.push_back(race);
  }
  std::erase_if(races, [this](const RushRace& race) { return !FindAvailable(race.rush_id); });
}

void RainbowRushHub::Add(const Rush& info) {
  RainbowRush& rush = *available.emplace_back(all.emplace_back(std::make_unique<RainbowRush>(*this, info)).get());
  for (const DataRush& row : personal)
    if (row.rush_id == info.id) rush.SetData(row);
}

Task<bool> RainbowRushHub::JoinRace(RainbowRush& rush) {
  const Ref<RainbowRush> joined = &rush;
  RPC_RUSH_JOIN_RACE call;
  call.req.rush_id = rush.info.id;
  const bool is_answered = co_await api->Call(call).ToItsEnd();
  if (!is_answered || !joined) co_return false;
  races.push_back(std::move(call.rsp.race));
  joined->is_race_listed = true;
  joined->Start(races.back());
  co_return true;
}

Task<bool> RainbowRushHub::LeaveRace(RainbowRush& rush) {
  const Ref<RainbowRush> left = &rush;
  RPC_RUSH_LEAVE_RACE call;
  call.req.rush_id = rush.data.rush_id;
  call.req.race_id = rush.data.race_id;
  call.req.place = rush.GetScore() != 0 ? rush.my_place : 0;
  if (left->is_race_listed) {
    const bool is_answered = co_await api->Call(call).ToItsEnd();
    if (!is_answered || !left || left->IsClosed() || left->data.race_id != call.req.race_id) co_return false;
  }
  left->Close();
  co_return true;
}

// SyncScores doesn't send again what the servers have confirmed.
Task<bool> RainbowRushHub::SyncScores() {
  const RainbowRush* const rush = FindAllowed();
  if (!rush || !rush->IsStarted()) co_return false;
  const Ref<RainbowRushHub> hub = this;
  RPC_RUSH_SAVE_SCORE call;
  call.req.rush_id = rush->data.rush_id;
  call.req.race_id = rush->data.race_id;
  call.req.score_records = FindUnsavedScores(call.req.rush_id, call.req.race_id);
  if (call.req.score_records.empty()) co_return false;
  const bool is_answered = co_await api->Call(call).ToItsEnd();
  if (!is_answered || !hub) co_return false;
  Confirm(call.rsp.race);
  co_return true;
}

void RainbowRushHub::Confirm(const RushRace& race) {
  const auto me = std::ranges::find(race.players, G::self->game_data->PLAYER_ID(), &RushRacePlayer::player_id);
  if (me == race.players.end()) return;
  for (DataRushScore& entry : scores)
    for (const RushScoreRecord& known : me->score_history)
      if (IsOf(entry, race.rush_id, race.race_id) && entry.score == known.score && entry.ctime == known.ctime)
        entry.seen_finish = true;
}

// Looking them up

bool RainbowRushHub::IsInRace() const {
  return std::ranges::any_of(available, &RainbowRush::IsInRace);
}

RainbowRush* RainbowRushHub::FindAvailable() const {
  RainbowRush* first = nullptr;
  for (RainbowRush* rush : available) {
    if (!rush->IsAllowed() || rush->IsFinished()) continue;
    if (rush->IsInRace()) return rush;
    if (!first) first = rush;
  }
  return first;
}

RainbowRush* RainbowRushHub::FindAllowed() const {
  RainbowRush* const rush = FindAvailable();
  return rush && rush->IsActive() ? rush : nullptr;
}

RainbowRush* RainbowRushHub::FindAvailable(std::uint32_t id) const {
  const auto found = std::ranges::find_if(available, [id](const RainbowRush* rush) { return rush->info.id == id; });
  return found == available.end() ? nullptr : *found;
}

const RushRace* RainbowRushHub::GetRace(std::uint32_t rush_id, std::uint32_t race_id) const {
  const auto found = std::ranges::find_if(races, [&](const RushRace& race) { return IsOf(race, rush_id, race_id); });
  return found == races.end() ? nullptr : &*found;
}

std::uint32_t RainbowRushHub::SecondsLeft(const Rush& info, std::uint32_t local_now) const {
  return info.status == EnumRushStatus::Active ? clock.SecondsTo(info.ftime, local_now) : 0;
}

// Progress of the player

void RainbowRushHub::ChangePersonal(const DataRush& row) {
  const auto known = std::ranges::find(personal, row.rush_id, &DataRush::rush_id);
  if (known == personal.end())
    personal.push_back(row);
  else
    *known = row;
}

void RainbowRushHub::AddScores(DataRushScore entry) {
  entry.id = ids.NextId();
  scores.push_back(entry);
}

std::vector<DataRushScore> RainbowRushHub::GetMyScores(std::uint32_t rush_id, std::uint32_t race_id) const {
  std::vector<DataRushScore> mine;
  std::ranges::copy_if(scores, std::back_inserter(mine),
                       [&](const DataRushScore& entry) { return IsOf(entry, rush_id, race_id); });
  return mine;
}

std::vector<RushScoreRecord> RainbowRushHub::FindUnsavedScores(std::uint32_t rush_id, std::uint32_t race_id) const {
  std::vector<RushScoreRecord> unsaved;
  for (const DataRushScore& entry : GetMyScores(rush_id, race_id)) {
    if (entry.score == 0 || entry.seen_finish) continue;
    RushScoreRecord& record = unsaved.emplace_back();
    record.ctime = entry.ctime;
    record.score = entry.score;
  }
  return unsaved;
}

// The save

void RainbowRushHub::Load(DataGame& state) {
  ids.Reset();
  scores = state.rush_scores;
  for (const DataRushScore& entry : scores) ids.Recognize(entry.id);
  personal = state.rushes;
  for (const DataRush& row : personal)
    if (RainbowRush* rush = FindAvailable(row.rush_id)) rush->SetData(row);
}

void RainbowRushHub::Save(DataGame& state) {
  state.rush_scores = scores;
  state.rushes = personal;
}

RushHubLocalData RainbowRushHub::GetDataToSave() {
  RushHubLocalData cache;
  clock.Save(cache);
  for (const RainbowRush* rush : available) cache.available.push_back(rush->info);
  cache.races = races;
  return cache;
}

void RainbowRushHub::OnLoad(RushHubLocalData& cache) {
  clock.Load(cache);
  available.clear();
  for (const Rush& info : cache.available) Add(info);
  races = std::move(cache.races);
}

}  // namespace game
