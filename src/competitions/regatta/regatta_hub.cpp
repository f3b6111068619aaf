/*
 * Keeps the regattas, groups and scores that the game knows, and reconciles them with the servers'
 * answers. Sync applies the list of regattas first and then sends unsent scores, so the scores go
 * to a round that the new list still supports. The vector `all` owns the Regatta objects, while
 * `available` points to those in play, in the order they were added. Saved data comes in two
 * portions: Load and Save handle the player's own rows, OnLoad and GetDataToSave the last server
 * state. Load must run before OnLoad, because CreateRegatta looks up the rows that Load fills in.
 */
#include "competitions/regatta/regatta_hub.h"

#include <algorithm>
#include <functional>

#include "common/g.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "save/settings_of.h"

namespace game {
namespace {

// Groups and score rows both carry these two ids, so one generic predicate serves both.
auto IsOf(std::uint32_t regatta_id, std::uint32_t group_id) {
  return [=](const auto& row) { return row.regatta_id == regatta_id && row.group_id == group_id; };
}

// The score histories start empty; KeepScores or UpdateScores fills them.
RegattaGroupLocalData MakeGroup(const RegattaGroup& group) {
  RegattaGroupLocalData known;
  known.regatta_id = group.regatta_id;
  known.group_id = group.group_id;
  for (const RegattaGroupPlayer& player : group.players) {
    RegattaGroupPlayerLocalData& one = known.players.emplace_back();
    one.player_id = player.player_id;
    one.name = player.name;
    one.avatar = player.avatar;
    one.avatar_frame = player.avatar_frame;
  }
  return known;
}

void KeepScores(const RegattaGroupLocalData& known, RegattaGroupLocalData& group) {
  for (RegattaGroupPlayerLocalData& player : group.players) {
    const auto same = std::ranges::find(known.players, player.player_id, &RegattaGroupPlayerLocalData::player_id);
    if (same != known.players.end()) player.score_history = same->score_history;
  }
}

}  // namespace

// The base takes over the services first, so `configs` and `ab_testing` below are the base's
// members, not the moved argument's.
RegattaHub::RegattaHub(RegattaServices services, std::unique_ptr<IRegattaSchedule> schedule)
    : RegattaServices(std::move(services)),
      props{SettingsOf<ConfRoyalRegatta>(*configs, "@royal_regatta"),
            {*ab_testing, SettingsOf<ConfRoyalRegatta>(*configs, "@royal_regatta").ab_test_proto_id}},
      schedule(std::move(schedule)) {}

// The servers

Task<bool> RegattaHub::Sync(bool dev_skip_lock_check) {
  if (!dev_skip_lock_check && !IsUnlocked() && !FindActualInRound()) co_return false;  // a round goes on to its end
  OnSyncStarted();
  const RegattaSyncStatus status = co_await schedule->Sync().ToItsEnd();
  // The hub may have been replaced during the wait. The test compares only the pointer, and the
  // old hub then neither applies the answer nor reports the sync.
  if (G::self->regatta_hub.Get() != this) co_return false;
  if (status.success) {
    Apply(status);
    // The outcome of sending the scores does not change the result: Sync succeeds if the list of
    // regattas came through.
    co_await SyncScores().ToItsEnd();
    if (G::self->regatta_hub.Get() != this) co_return false;
  }
  OnSynced(status.success);
  co_return status.success;
}

void RegattaHub::Apply(const RegattaSyncStatus& status) {
  clock.Set(status.stamp, GetTime());
  list.Hear(clock, GetTime());
  // The loop runs over a copy because RemoveRegatta erases from `available`.
  for (Regatta* regatta : std::vector(available)) {
    const auto info = std::ranges::find(status.available, regatta->Info().id, &RegattaInfo::id);
    if (info != status.available.end() && IsAvailable(*info)) continue;
    // A running round that the answer omits is not given up at once: it stays until the list says
    // that it has been dropped. A regatta that is listed but not admitted by its test group gets
    // no such delay.
    const bool is_left_out = info == status.available.end() && regatta->IsJoinedRound() && regatta->IsActive();
    if (is_left_out && !list.HasDropped(regatta->Info().id, !status.available.empty())) continue;
    regatta->OutliveServers();
    // An owed reward keeps the regatta in `available` after the servers have let it go.
    if (!regatta->IsRewardOwed()) RemoveRegatta(*regatta);
  }
  for (const RegattaInfo& info : status.available) {
    if (Regatta* known = FindAvailable(info.id))
      known->SyncWithRemote(info);
    else if (IsAvailable(info))
      CreateRegatta(info).ResetScoreIfNecessary();
  }
  for (Regatta* regatta : available) regatta->FollowTheClockBack();
  // Groups and scores come last, since both are filtered by the regattas that are now available.
  UpdateGroups(status.groups);
  RemoveObsoleteScores();
}

// SyncScores leaves what could not be sent to the next sync.
Task<RegattaScoreSyncStatus> RegattaHub::SyncScores() {
  const Regatta* const regatta = FindActualInRound();
  if (!regatta) co_return RegattaScoreSyncStatus::Skipped();
  // The row is copied, so the ids used after the wait are those that were sent.
  const DataRegatta player = regatta->Data();
  RegattaScoreSyncStatus status =
      co_await schedule->SyncScores(player, FindMyUnsavedScores(player.regatta_id, player.group_id)).ToItsEnd();
  if (!status.success || G::self->regatta_hub.Get() != this) co_return status;
  // The player's own rows are marked first, then the group's histories are replaced by the
  // servers' version.
  UpdateMyScores(status.unsaved_scores);
  UpdateScores(player.regatta_id, player.group_id, status.score_history);
  co_return status;
}

// JoinRound looks for the group among those that the servers list when the answer comes without it: the player was in
// the round already.
Task<RegattaJoinRoundStatus> RegattaHub::JoinRound(DataRegatta player) {
  RegattaJoinRoundStatus status = co_await schedule->JoinRound(player).ToItsEnd();
  // The exception ends the caller's coroutine too, so nothing goes on with a hub that has been
  // replaced.
  if (G::self->regatta_hub.Get() != this) throw Cancelled();
  // A group id of 0 marks an answer without a group.
  if (status.success && status.group.group_id == 0) {
    const RegattaSyncStatus known = co_await schedule->Sync().ToItsEnd();
    if (G::self->regatta_hub.Get() != this) throw Cancelled();
    const auto group = std::ranges::find(known.groups, player.regatta_id, &RegattaGroup::regatta_id);
    // The join went through but its group is unknown, so the caller gets a failure that carries
    // the status Success.
    if (group == known.groups.end()) co_return RegattaJoinRoundStatus::Failure(EnumRegattaJoinRoundStatus::Success);
    status.group = *group;
  }
  // UpdateGroups replaces the whole list, so a list of one drops the other groups, except that of
  // a round still unfinished.
  if (status.success) UpdateGroups({status.group});
  co_return status;
}

// The groups are left as they are here; the next update sorts them out.
Task<RegattaLeaveRoundStatus> RegattaHub::LeaveRound(DataRegatta player) {
  const RegattaLeaveRoundStatus status = co_await schedule->LeaveRound(player).ToItsEnd();
  if (G::self->regatta_hub.Get() != this) throw Cancelled();
  co_return status;
}

bool RegattaHub::IsAvailable(const RegattaInfo& info) const {
  return ABGroup::IsAdmitted(*ab_testing, info.ab_test_id, info.ab_test_group);
}

// Any status other than Active gives 0, whatever the finish time says.
std::uint32_t RegattaHub::SecondsLeft(const RegattaInfo& info, std::uint32_t local_now) const {
  return info.status == EnumRegattaStatus::Active ? clock.SecondsTo(info.ftime, local_now) : 0;
}

// Regattas

Regatta& RegattaHub::CreateRegatta(const RegattaInfo& info) {
  // A regatta that the player has no saved row for starts with null.
  const auto known = std::ranges::find(personal, info.id, &DataRegatta::regatta_id);
  Regatta& regatta =
      *all.emplace_back(std::make_unique<Regatta>(*this, info, known == personal.end() ? nullptr : &*known));
  const auto seen = std::ranges::find(last_seen_scores, info.id, &DataRegattaScoreSummary::regatta_id);
  if (seen != last_seen_scores.end()) regatta.my_last_seen_place = std::int32_t(seen->place);  // the player is first
  available.push_back(&regatta);
  return regatta;
}

// The object stays in `all`, so pointers kept elsewhere, such as the button's last_regatta, still
// point to a living regatta.
void RegattaHub::RemoveRegatta(Regatta& regatta) {
  regatta.Dispose();
  std::erase(available, &regatta);
}

// A round in progress wins, then the active regatta added last, then simply the last one. With 3
// ended, 4 active and 5 not active, the result is 4; if the player still has a round in 3, it is
// 3.
Regatta* RegattaHub::FindAllowed() const {
  if (Regatta* const in_round = FindActualInRound()) return in_round;
  const auto running = std::find_if(available.rbegin(), available.rend(), std::mem_fn(&Regatta::IsActive));
  if (running != available.rend()) return *running;
  return available.empty() ? nullptr : available.back();
}

Regatta* RegattaHub::FindAvailable(std::uint32_t id) const {
  const auto found = std::ranges::find_if(available, [id](const Regatta* regatta) { return regatta->Info().id == id; });
  return found == available.end() ? nullptr : *found;
}

// A finished or timed-out round still counts for as long as the player is joined to it. The search
// runs from the back, so the one added last wins.
Regatta* RegattaHub::FindActualInRound() const {
  const auto is_in_round = [](const Regatta* regatta) {
    return regatta->IsJoinedRound() && (regatta->IsActive() || regatta->IsFinishedOrTimeout());
  };
  const auto found = std::find_if(available.rbegin(), available.rend(), is_in_round);
  return found == available.rend() ? nullptr : *found;
}

// There is one row per regatta: a known id is overwritten, a new one appended.
void RegattaHub::ChangePersonal(const DataRegatta& row) {
  const auto own = std::ranges::find(personal, row.regatta_id, &DataRegatta::regatta_id);
  own == personal.end() ? personal.push_back(row) : void(*own = row);
}

// Groups

// Scores stay until there are newer ones. A round that the player has not ended here stays, too: the servers no longer
// tell of it when their answer to its end was lost.
void RegattaHub::UpdateGroups(const std::vector<RegattaGroup>& now) {
  // The old groups are set aside so that the new list can be built from nothing and then take over
  // their histories. Groups of regattas that are not available are skipped.
  const auto before = std::exchange(groups, {});
  for (const RegattaGroup& group : now)
    if (FindAvailable(group.regatta_id)) groups.push_back(MakeGroup(group));
  for (const RegattaGroupLocalData& known : before) {
    const auto same = std::ranges::find_if(groups, IsOf(known.regatta_id, known.group_id));
    const Regatta* const in_round = FindActualInRound();
    if (same != groups.end())
      KeepScores(known, *same);
    else if (in_round && in_round->Data().group_id == known.group_id && in_round->Info().id == known.regatta_id)
      groups.push_back(known);
  }
}

// The pointer leads into the vector, so it holds only until the groups change.
const RegattaGroupLocalData* RegattaHub::GetGroup(std::uint32_t regatta_id, std::uint32_t group_id) const {
  const auto found = std::ranges::find_if(groups, IsOf(regatta_id, group_id));
  return found == groups.end() ? nullptr : &*found;
}

// The histories are replaced, not merged: a player without records in the answer ends up with an
// empty history. Records of players outside the group are ignored.
void RegattaHub::UpdateScores(std::uint32_t regatta_id, std::uint32_t group_id,
                              const std::vector<RegattaScoreRecord>& history) {
  const auto group = std::ranges::find_if(groups, IsOf(regatta_id, group_id));
  if (group == groups.end()) return;
  for (RegattaGroupPlayerLocalData& player : group->players) {
    player.score_history.clear();
    for (const RegattaScoreRecord& record : history) {
      if (record.player_id != player.player_id) continue;
      RegattaScoreRecordLocalData& one = player.score_history.emplace_back();
      one.ctime = record.ctime;
      one.score = record.score;
    }
  }
}

// The player's scores

void RegattaHub::AddScores(DataRegattaScore row) {
  // The id is always given here, over whatever the row carried, because UpdateMyScores finds rows
  // by it.
  row.id = ids.NextId();
  scores.push_back(row);
}

std::vector<DataRegattaScore> RegattaHub::GetMyScores(std::uint32_t regatta_id, std::uint32_t group_id) const {
  std::vector<DataRegattaScore> found;
  std::ranges::copy_if(scores, std::back_inserter(found), IsOf(regatta_id, group_id));
  return found;
}

// A row is unsent as long as `synced` is 0.
std::vector<DataRegattaScore> RegattaHub::FindMyUnsavedScores(std::uint32_t regatta_id, std::uint32_t group_id) const {
  auto found = GetMyScores(regatta_id, group_id);
  std::erase_if(found, [](const DataRegattaScore& row) { return row.synced != 0; });
  return found;
}

// Unsent rows go as well once their regatta is no longer available.
void RegattaHub::RemoveObsoleteScores() {
  std::erase_if(scores, [this](const DataRegattaScore& row) { return !FindAvailable(row.regatta_id); });
}

// Only the `synced` mark is taken over, and rows removed during the wait are skipped.
void RegattaHub::UpdateMyScores(const std::vector<DataRegattaScore>& sent) {
  for (const DataRegattaScore& row : sent) {
    const auto own = std::ranges::find(scores, row.id, &DataRegattaScore::id);
    if (own != scores.end()) own->synced = row.synced;
  }
}

// The rating as the player last saw it

RegattaRating RegattaHub::GetLastSeenScores(const Regatta& regatta) const {
  // The rows keep their saved order, which CreateRegatta relies on when it takes the first as the
  // player's.
  RegattaRating seen;
  for (const DataRegattaScoreSummary& row : last_seen_scores)
    if (row.regatta_id == regatta.Info().id)
      seen.push_back({row.participant_id, row.avatar, row.avatar_frame, row.score, row.name, std::int32_t(row.place),
                      row.time_passed});
  return seen;
}

const DataRegattaScoreSummary* RegattaHub::GetParticipantLastSeenScoreSummary(const Regatta& regatta,
                                                                              std::uint32_t participant_id) const {
  const auto found = std::ranges::find_if(last_seen_scores, [&](const DataRegattaScoreSummary& row) {
    return row.regatta_id == regatta.Info().id && row.participant_id == participant_id;
  });
  return found == last_seen_scores.end() ? nullptr : &*found;
}

// The new list holds this regatta alone, so rows of other regattas are forgotten. Participants
// seen before keep their row ids. The old list must stay in place until the loop ends, as the
// lookup reads it.
void RegattaHub::SetLastSeenScores(const Regatta& regatta, const RegattaRating& seen) {
  std::vector<DataRegattaScoreSummary> now;
  for (const RegattaRatingItem& item : seen) {
    const DataRegattaScoreSummary* const known = GetParticipantLastSeenScoreSummary(regatta, item.player_id);
    DataRegattaScoreSummary& row = now.emplace_back();
    row.player_id = player_id_getter();
    row.id = known ? known->id : last_seen_ids.NextId();
    row.participant_id = item.player_id;
    row.regatta_id = regatta.Info().id;
    row.name = item.name;
    row.avatar = item.avatar;
    row.avatar_frame = item.avatar_frame;
    row.place = std::uint32_t(item.place);
    row.score = item.score;
    row.time_passed = item.time_passed;
  }
  last_seen_scores = std::move(now);
}

// The save

void RegattaHub::Load(DataGame& state) {
  // Both counters start over and then learn the loaded ids, so that new rows do not reuse one.
  ids.Reset();
  last_seen_ids.Reset();
  scores = state.regatta_scores;
  last_seen_scores = state.regatta_last_seen_scores;
  personal = state.regattas;
  for (const DataRegattaScore& row : scores) ids.Recognize(row.id);
  for (const DataRegattaScoreSummary& row : last_seen_scores) last_seen_ids.Recognize(row.id);
}

void RegattaHub::Save(DataGame& state) {
  state.regatta_scores = scores;
  state.regatta_last_seen_scores = last_seen_scores;
  state.regattas = personal;
}

// Only the infos of the regattas are stored; OnLoad builds the objects anew from them.
RegattaHubLocalData RegattaHub::GetDataToSave() {
  RegattaHubLocalData data;
  clock.Save(data);
  list.Save(data);
  for (const Regatta* regatta : available) data.available.push_back(regatta->Info());
  data.groups = groups;
  return data;
}

void RegattaHub::OnLoad(RegattaHubLocalData& data) {
  clock.Load(data);
  list.Load(data);
  while (!available.empty()) RemoveRegatta(*available.back());
  // The groups are in place before the regattas are created and rated.
  groups = std::move(data.groups);
  // Without configured stages the saved regattas are not restored, though clock, list and groups
  // are.
  if (!HasStages()) return;
  for (const RegattaInfo& info : data.available) {
    Regatta& regatta = CreateRegatta(info);
    regatta.ResetScoreIfNecessary();
    if (regatta.IsJoinedRound()) regatta.UpdateRating();  // its icon has a place, also while the servers are away
  }
}

}  // namespace game
