/*
 * Takes a player through the rounds of a regatta: joining, playing levels, leaving, and being
 * paid. The player's row is data; methods change it and then pass it to the hub with ChangeData,
 * while GetScore reads the hub's score history. JoinRound makes the round Active, LeaveRound makes
 * it Finished, and ClaimRoundReward then pays and moves the stage on, so they must run in this
 * order. During a level data.score is 0 and data.last_score keeps the points to return to. After a
 * level the table is queued if someone has won, once any running sync is over.
 */
#include "competitions/regatta/regatta.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "common/g.h"
#include "common/survive_failure.h"
#include "competitions/regatta/regatta_helper.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/regatta/windows/ui_regatta.h"
#include "competitions/regatta/windows/ui_regatta_sync_spinner.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"
#include "net/content/dlc_dependencies.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "progression/rewards/conditional_rewards.h"
#include "records/analytics/competition_events.h"
#include "ui/windows/ui_queue.h"

namespace game {

using enum EnumRegattaRoundStatus;

// A round that was left and not paid out yet, because the game ended in between, is left once more.
Regatta::Regatta(RegattaHub& its_hub, RegattaInfo its_info, const DataRegatta* known)
    : hub(its_hub), info(std::move(its_info)) {
  if (known) data = *known;
  data.regatta_id = info.id;
  if (data.status == Finished) data.status = Active;
  on_sync_started = hub.OnSyncStarted.Subscribe([this] { OnSyncStarted(); });
  on_synced = hub.OnSynced.Subscribe([this](bool success) { OnSynced(success); });
}

void Regatta::Dispose() {
  on_sync_started.Leave();
  on_synced.Leave();
  // The flag is cleared before the event is raised, so listeners already see the sync as over.
  // They get the rating as it stands, reported as a success.
  if (std::exchange(is_in_sync, false)) OnRatingUpdated(rating, true);  // for callers that wait for this sync
}

void Regatta::ChangeData() {
  hub.ChangePersonal(data);
}

// State of the regatta

bool Regatta::IsActive() const {
  return info.status == EnumRegattaStatus::Active && SecondsLeft() > 0;
}

// Not the opposite of IsActive: with status None and time left, both are false.
bool Regatta::IsFinishedOrTimeout() const {
  return info.status == EnumRegattaStatus::Finished || SecondsLeft() == 0;
}

std::uint32_t Regatta::SecondsLeft(std::uint32_t local_now) const {
  return hub.SecondsLeft(info, local_now);
}

std::uint32_t Regatta::SecondsLeft() const {
  return SecondsLeft(hub.GetTime());
}

std::uint32_t Regatta::GetTimeAfterRoundStart() const {
  const std::uint32_t now = hub.GetTime();
  // The subtraction is unsigned, so a clock behind the join time must give 0: 95 - 100 would wrap
  // to 4294967291.
  return data.group_join_time == 0 || now < data.group_join_time ? 0 : now - data.group_join_time;
}

// Until the clock had caught up with a join time in the future, GetTimeAfterRoundStart would stay
// at 0.
void Regatta::FollowTheClockBack() {
  const std::uint32_t now = hub.GetTime();
  if (data.group_join_time <= now) return;
  data.group_join_time = now;
  ChangeData();
}

// Stages

const ConfRoyalRegattaStage& Regatta::GetFirstStage() const {
  return hub.props.stages().front();
}

const ConfRoyalRegattaStage& Regatta::GetLastStage() const {
  return hub.props.stages().back();
}

// GetCurrentStage returns the next stage for a player whose own has been removed, or else the last.
const ConfRoyalRegattaStage& Regatta::GetCurrentStage() const {
  const auto& stages = hub.props.stages();
  // The search needs stages sorted by ascending id. With ids 1, 2 and 4, a stage_id of 3 gives
  // stage 4, and 5 gives the last, again 4.
  const auto stage = std::ranges::lower_bound(stages, data.stage_id, {}, &ConfRoyalRegattaStage::id);
  return stage == stages.end() ? GetLastStage() : *stage;
}

const ConfRoyalRegattaStage* Regatta::GetStageById(std::uint32_t id) const {
  const auto& stages = hub.props.stages();
  const auto found = std::ranges::find(stages, id, &ConfRoyalRegattaStage::id);
  return found == stages.end() ? nullptr : &*found;
}

std::uint32_t Regatta::GetNextStageId(std::uint32_t id) const {
  const auto& stages = hub.props.stages();
  // Takes the first greater id, not id + 1, so gaps left by removed stages are skipped.
  const auto next = std::ranges::find_if(stages, [id](const ConfRoyalRegattaStage& stage) { return stage.id > id; });
  return next == stages.end() ? id : next->id;
}

SettledItems Regatta::GetRewardForStage(std::uint32_t id) const {
  const ConfRoyalRegattaStage* const stage = GetStageById(id);
  return stage ? Inventory::OpenBoosterBoxIfExists(stage->reward, *G::self->conf) : SettledItems();
}

// Counts levels across stages: if the first two stages require 3 and 5 points, a score of 2 in the
// third gives 2 + 3 + 5 = 10.
std::uint32_t Regatta::GetGlobalLevelNumber(std::uint32_t score, const ConfRoyalRegattaStage& stage) const {
  for (const ConfRoyalRegattaStage& before : hub.props.stages()) {
    if (before.id == stage.id) break;
    score += before.required_score;
  }
  return score;
}

// Rounds

bool Regatta::CanJoinRound() const {
  // Only the last stage has a limit, and 0 means none. With a limit of 2, a player there with
  // stage_wins at 2 cannot join again.
  const std::uint32_t most_wins = hub.props.final_stage_max_win_count();
  return GetCurrentStage().id != GetLastStage().id || most_wins == 0 || data.stage_wins < most_wins;
}

Task<RegattaJoinRoundStatus> Regatta::JoinRound() {
  using enum EnumRegattaJoinRoundStatus;
  if (!IsActive()) co_return RegattaJoinRoundStatus::Failure(NotActive);
  if (IsJoinedRound()) co_return RegattaJoinRoundStatus::Failure(AlreadyJoined);
  if (!CanJoinRound()) co_return RegattaJoinRoundStatus::Failure(NotActive);
  // Settles on a stage that exists before the row goes to the servers, in case the stored one has
  // been removed.
  data.stage_id = GetCurrentStage().id;
  RegattaJoinRoundStatus joined = co_await hub.JoinRound(data).ToItsEnd();
  if (!joined.success) co_return joined;
  // AlreadyJoined together with success comes from the hub and resumes that round; the check above
  // returns the same status as a failure.
  joined.status == AlreadyJoined ? ReturnToRound(joined.group) : EnterRound(joined.group);
  co_return joined;
}

// The group and the join time must be set before AddScoreHistory, which writes both into its row,
// and before SendStatsStart, which reports them. The first row gives the round a score of 0 at its
// beginning.
void Regatta::EnterRound(const RegattaGroup& group) {
  my_place = my_last_seen_place = 0;
  SetLastSeenScores({});
  data.group_id = group.group_id;
  data.group_join_time = hub.GetTime();
  data.group_leave_time = 0;
  data.score = data.last_score = 0;
  data.status = Active;
  ChangeData();
  AddScoreHistory(0);
  ResetStageRewardPresented();
  SendStatsStart();
}

// The servers had the player in a round that the game did not know of.
void Regatta::ReturnToRound(const RegattaGroup& group) {
  data.group_id = group.group_id;
  data.group_join_time = hub.GetTime();
  data.status = Active;
  ChangeData();
  UpdateRating();
}

bool Regatta::IsRewardOwed() {
  if (!IsJoinedRound() || !IsRequiredScoreCollected()) return false;
  if (rating.empty()) UpdateRating();  // no sync has come to its end since the start
  return GetMyPlace() == 1;
}

// Nobody waits for the result here; SurviveFailure takes care of a sync that fails.
void Regatta::SyncRound() const {
  if (IsJoinedRound()) SurviveFailure(hub.Sync(false)).Forget();
}

Task<RegattaLeaveRoundStatus> Regatta::LeaveRound() {
  using enum EnumRegattaLeaveRoundStatus;
  if (!IsJoinedRound()) co_return RegattaLeaveRoundStatus::Failure(NotJoined);
  auto left = RegattaLeaveRoundStatus::Success();
  if (info.status != EnumRegattaStatus::None) {  // or else the servers know nothing of it
    left = co_await hub.LeaveRound(data).ToItsEnd();
  }
  // After a failure the round stays Active, so leaving can be tried again.
  if (!left.success) co_return left;
  data.status = Finished;
  data.group_leave_time = hub.GetTime();
  ChangeData();
  // A round that is left once more after a restart may already be closed at the servers, and is
  // then not reported a second time.
  if (left.status != AlreadyLeft) SendStatsComplete();
  co_return left;
}

// Setting RewardClaimed at the end makes a second call return empty. A player who did not win
// stays in the same stage with one more attempt counted.
SettledItems Regatta::ClaimRoundReward() {
  if (!IsRoundFinished()) return {};
  if (rating.empty()) UpdateRating();  // no sync has come to its end since the start
  SettledItems reward;
  const std::int32_t place = GetMyPlace();
  // The score must be read before group_id is cleared below, because GetScore looks up the history
  // by group.
  data.score = GetScore();
  data.place = std::uint32_t(place);
  if (place == 1 && IsRequiredScoreCollected()) {
    reward = GetRewardForStage(GetCurrentStage().id);
    // Granting comes before AdvanceStage, since GrantStageReward takes the stage from
    // GetCurrentStage and would otherwise pay for the next one.
    GrantStageReward(reward);
    AdvanceStage();
  } else {
    ++data.stage_attempts;
  }
  data.group_id = data.group_join_time = 0;
  data.status = RewardClaimed;
  ChangeData();
  return reward;
}

// GrantStageReward also gives what a campaign adds, though the stage itself may have nothing for this player.
void Regatta::GrantStageReward(const SettledItems& reward) {
  const std::uint32_t stage = GetCurrentStage().id;
  if (reward.empty() && !hub.conditional_rewards->TryGetRegattaReward(stage)) return;
  auto event = GameAnalytics::MakeEvent<EventRegattaRoundWon>();
  event.regatta_id = info.id;
  event.stage_id = stage;
  event.place = 1;
  // The event stays open until the commit, so that both the stage's reward and the campaign's are
  // added within it.
  GameAnalytics::EventBegin(std::move(event));
  hub.inventory->Add(reward);
  hub.conditional_rewards->TryApplyRegattaReward(info.id, stage);
  GameAnalytics::EventCommit();
}

void Regatta::AdvanceStage() {
  const std::uint32_t won = GetCurrentStage().id, next = GetNextStageId(won);
  // GetNextStageId returns the same id only after the last stage, so wins add up there alone. With
  // stages 1 to 3, winning 2 leads to 3 with 0 wins, and winning 3 stays at 3 with one more.
  data.stage_wins = next == won ? data.stage_wins + 1 : 0;
  data.stage_attempts = 0;
  data.stage_id = next;
}

bool Regatta::IsStageRewardPresented() const {
  return hub.limits->IsMax({EnumLimit::regatta_stage_reward_presented, info.id});
}

void Regatta::SetStageRewardPresented() {
  hub.limits->IncIfNotMax({EnumLimit::regatta_stage_reward_presented, info.id}, hub.GetTime());
}

// Called on entering a round: the limit is kept per regatta, not per round, so an earlier round's
// mark would otherwise still count.
void Regatta::ResetStageRewardPresented() {
  hub.limits->Remove({EnumLimit::regatta_stage_reward_presented, info.id});
}

// Points

std::uint32_t Regatta::GetScore() const {
  const auto scores = hub.GetMyScores(info.id, data.group_id);
  return scores.empty() ? 0 : scores.back().score;
}

bool Regatta::HasScoreInHistory(std::uint32_t score) const {
  return std::ranges::count(hub.GetMyScores(info.id, data.group_id), score, &DataRegattaScore::score) > 0;
}

void Regatta::AddScoreHistory(std::uint32_t score) {
  DataRegattaScore row;
  row.player_id = hub.player_id_getter();
  row.regatta_id = info.id;
  row.group_id = data.group_id;
  row.time_passed = GetTimeAfterRoundStart();
  row.score = score;
  hub.AddScores(row);
  // The rating is renewed after the row has been added, so that it can take the new score into
  // account.
  UpdateRating();
}

void Regatta::ResetScore() {
  // Reported first, while GetScore still returns the points that are about to be lost.
  SendStatsLevelsRollback();
  data.score = data.last_score = 0;
  ChangeData();
  AddScoreHistory(0);
}

void Regatta::ResetScoreIfNecessary() {
  // The two differ only while a level with points at stake is unfinished. With last_score 4, a
  // level left in the middle leaves score at 0, and the points are lost; with last_score 0 there
  // is nothing to reset.
  if (data.score != data.last_score) ResetScore();
}

std::uint32_t Regatta::ClaimPendingDisplayedScore() {
  // Hands the value out once; further calls get 0 until another level is won.
  return std::exchange(pending_displayed_score_diff, 0);
}

// Levels

void Regatta::AttachToM3Meta(GameModeM3& meta) {
  m3_meta = &meta;
  on_meta_event = meta.events.OnEvent.Subscribe([this](const GameModeM3::EventData& event) {
    if (event.e == GameModeM3::Event::SessionStart) OnLevelStart();
    if (event.e == GameModeM3::Event::SessionEnd) OnLevelEnd(event.arg == GameModeM3::ARG_SESSION_WON);
  });
}

void Regatta::DetachFromM3Meta(GameModeM3&) {
  on_meta_event.Leave();
  m3_meta = nullptr;
}

bool Regatta::IsM3Trackable() const {
  // Once the required score is reached, further levels neither add points nor put them at risk.
  return IsActive() && IsJoinedRound() && IsApplicableLevelSequence() && !IsRequiredScoreCollected();
}

bool Regatta::IsApplicableLevelSequence() const {
  const M3GameSession* const game = m3_meta ? m3_meta->current_game : nullptr;
  // Only a level sequence can refuse; without a game or a sequence the level counts.
  return !game || !game->GetLevelSequence() || game->GetLevelSequence()->CanBeUsedInRegatta();
}

void Regatta::OnLevelStart() {
  // Cleared even if this level does not count, so the HUD cannot show the point of an earlier one.
  pending_displayed_score_diff = my_last_claimed_score = 0;
  if (!IsM3Trackable()) return;
  // last_score is left alone: it is what a win builds on, and what shows later that a level was
  // broken off.
  data.score = 0;
  ChangeData();
}

// A level counts neither as won nor as lost if the regatta has ended in the middle of it: it gives the points back.
void Regatta::OnLevelEnd(bool is_won) {
  // With last_score 4, a win makes both scores 5 and a loss makes both 0. If the level no longer
  // counts, the lines below put score back to 4.
  if (IsM3Trackable()) return is_won ? OnLevelComplete() : ResetScore();
  if (!IsJoinedRound()) return;
  data.score = data.last_score;
  ChangeData();
}

void Regatta::OnLevelComplete() {
  SendStatsLevelsComplete();
  data.score = ++data.last_score;
  ChangeData();
  AddScoreHistory(data.score);
  pending_displayed_score_diff = my_last_claimed_score = 1;
}

// Windows after a level

namespace {

// Waits for a sync that is under way: only then it is known whether the round is over.
class ShowWhenSynced final : public UIQueue::IAction {
 public:
  explicit ShowWhenSynced(Regatta& its_regatta) : regatta(its_regatta) {}

  void Run(UIQueue::Action next) override {
    UIQueue steps;
    // The callbacks hold the regatta and not this action, so they do not depend on how long the
    // action lives.
    steps.Add(WindowClass::Of<UIRegattaSyncSpinner>(), [this_regatta = &regatta, steps](UIWindowBase& window) {
      dynamic_cast<UIRegattaSyncSpinner&>(window).Init(*this_regatta, [this_regatta, steps] {
        UIQueue rest = steps;
        this_regatta->EnqueueMainUIIfRoundHasFinished(rest);
      });
    });
    // What was to come next follows the spinner, so it waits until the sync has been dealt with.
    steps.Add(std::move(next));
    steps.Run();
  }

 private:
  Regatta& regatta;
};

}  // namespace

void Regatta::EnqueueMainUIIfNecessary(UIQueue& queue) {
  // Without the regatta's downloaded content there is neither a spinner nor a table.
  if (!G::self->dlc_dependencies->CheckRegattaDependencies()) return;
  if (is_in_sync)
    queue.Add(std::make_unique<ShowWhenSynced>(*this));
  else
    EnqueueMainUIIfRoundHasFinished(queue);
}

void Regatta::EnqueueMainUIIfRoundHasFinished(UIQueue& queue) {
  if (!IsJoinedRound() || !UIRegattaHelper::SomeoneTookFirstPlace(*this)) return;
  // Unshift puts the table ahead of the windows already queued. The rating is read when the table
  // opens, not now, so the regatta must still exist then.
  queue.Unshift(WindowClass::Of<UIRegatta>(), [this](UIWindowBase& opened) {
    auto& window = dynamic_cast<UIRegatta&>(opened);
    window.regatta = this;
    window.preloaded_rating = rating;
  });
}

// Reports

template <class T>
T Regatta::MakeStatsEvent() const {
  auto event = GameAnalytics::MakeEvent<T>();
  event.regatta_id = info.id;
  event.group_id = data.group_id;
  event.stage_id = GetCurrentStage().id;
  event.stime = data.group_join_time;
  event.rfm = StatsUtil::GetRFMCategory();
  return event;
}

void Regatta::SendStatsStart() const {
  GameAnalytics::Event(MakeStatsEvent<EventRegattaRoundStart>());
}

void Regatta::SendStatsComplete() const {
  auto event = MakeStatsEvent<EventRegattaRoundComplete>();
  event.ftime = hub.GetTime();
  event.score = GetScore();
  event.place = std::uint32_t(GetMyPlace());
  event.required_score = GetCurrentStage().required_score;
  event.won = event.place == 1;
  // stage_attempts counts the rounds lost earlier in this stage, so the current one is one more:
  // after two lost rounds this reports 3.
  event.stage_attempts = data.stage_attempts + 1;
  GameAnalytics::Event(std::move(event));
}

// SendStatsLevelsComplete reports the level that is being won; the points are still those before it.
void Regatta::SendStatsLevelsComplete() const {
  const std::uint32_t score = GetScore();
  auto event = MakeStatsEvent<EventRegattaLevelsComplete>();
  event.stage_attempts = data.stage_attempts + 1;
  event.action = 1;
  event.level = GetGlobalLevelNumber(score, GetCurrentStage());
  event.status = !HasScoreInHistory(score);
  GameAnalytics::Event(std::move(event));
}

void Regatta::SendStatsLevelsRollback() const {
  auto event = MakeStatsEvent<EventRegattaLevelsComplete>();
  event.stage_attempts = data.stage_attempts + 1;
  // The score before the reset, which is why ResetScore calls this before it adds the row with 0.
  event.rollback_previous_level = GetScore();
  event.status = 1;
  GameAnalytics::Event(std::move(event));
}

}  // namespace game
