/*
 * Counts levels won in a row and picks the reward for that streak from rewards.conf. The streak
 * lives twice: win_streak_progress is the saved one, current_progress the one in use during a
 * level. OnLevelStart moves it from the first to the second, OnLevelFinished pays by it and writes
 * it back raised by one, and a loss clears both. EnqueueUIM3Victory then shows the step from
 * last_progress to current_progress.
 */
#include "events/families/gvnt_win_streaks_rewards.h"

#include <algorithm>

#include "events/gvnt_hub.h"
#include "events/windows/role_windows.h"
#include "match3/session/game_session.h"
#include "progression/inventory/available_items.h"
#include "records/match3/levels.h"
#include "ui/rewards/item_pictures.h"
#include "ui/windows/ui_queue.h"

namespace game {
namespace {

using Entry = ConfGvntM3ExtraRewardEntry;

// An entry may leave its lower bound out.
std::uint32_t GetFirstStreak(const Entry& entry) {
  // The cast needs the clamp: -1 would become 4294967295.
  return std::uint32_t(std::max(entry.min_win_streaks, 0));
}

// Takes the highest lower bound over the entries of all difficulties, and 0 for an empty list.
std::uint32_t GetMaxStreak(const ConfGvntM3ExtraReward& conf) {
  const auto best = std::ranges::max_element(conf.rewards, {}, &Entry::min_win_streaks);
  return best == conf.rewards.end() ? 0 : GetFirstStreak(*best);
}

// A negative upper bound means no limit: an entry from 3 to -1 fits a streak of 5, one from 0 to 2
// doesn't. The streak is a signed 64-bit number so that comparing it with a negative bound works
// as written.
bool Fits(const Entry& entry, M3LevelOfDifficulty difficulty, std::int64_t streak) {
  return entry.difficulty == difficulty && entry.min_win_streaks <= streak &&
         (entry.max_win_streaks < 0 || entry.max_win_streaks >= streak);
}

}  // namespace

// current_progress starts from win_streak_progress, so the adapter must stay declared before it in
// the class. The limit includes info.id, which gives each event a streak of its own.
GvntWinStreaksRewards::GvntWinStreaksRewards(GvntHub& hub, const GvntInfo& info, const ConfGvntBase& base_config,
                                             std::uint32_t m3_rewards)
    : GvntWithLevelRewards(hub, info, base_config, m3_rewards),
      win_streak_progress(*hub.limits, {WIN_STREAKS_PROGRESS_LIMIT, info.id}, hub.GetTime),
      current_progress(win_streak_progress.GetAmount()),
      max_progress(GetMaxStreak(rewards.conf)) {}

void GvntWinStreaksRewards::ResetWinStreaksProgress() {
  win_streak_progress.Reset();
  current_progress = 0;
}

// Rewards

const Entry* GvntWinStreaksRewards::FindRewardSpec(M3LevelOfDifficulty difficulty, std::uint32_t streak) const {
  const auto& entries = rewards.conf.rewards;
  const auto found = std::ranges::find_if(entries, [=](const Entry& entry) { return Fits(entry, difficulty, streak); });
  return found == entries.end() ? nullptr : &*found;
}

const std::vector<ItemAmount>& GvntWinStreaksRewards::PickLevelReward(M3LevelOfDifficulty difficulty,
                                                                      std::uint32_t streak) const {
  // Static because the method returns a reference, which must outlive the call.
  static const std::vector<ItemAmount> nothing;
  if (rewards.conf.rewards.empty()) return nothing;
  const Entry* const entry = FindRewardSpec(difficulty, streak);
  // When no entry fits, the first of the list pays, whatever its difficulty. Callers that must
  // know whether one fits ask FindRewardSpec.
  return entry ? entry->reward : rewards.conf.rewards.front().reward;
}

ItemAmount GvntWinStreaksRewards::PickMainReward(M3LevelOfDifficulty difficulty, std::uint32_t streak) const {
  return GetAvailableItem(PickLevelReward(difficulty, streak));
}

std::optional<std::uint32_t> GvntWinStreaksRewards::FindStreakFor(std::int64_t amount, const ItemAmount& now,
                                                                  std::uint32_t streak) const {
  for (const Entry& entry : rewards.conf.rewards) {
    const ItemAmount main = GetAvailableItem(entry.reward);
    // The last condition ties the entry to the level's difficulty. If hard levels pay 5 coins at
    // streak 1 and 10 from streak 3, then amount 10 with 5 coins as `now` at streak 1 gives 3. An
    // entry of 10 coins for a difficulty that pays 2 at streak 1 is passed over.
    if (main.proto_id == now.proto_id && main.amount == amount && PickMainReward(entry.difficulty, streak) == now)
      return GetFirstStreak(entry);
  }
  return std::nullopt;
}

// Asks whether the event has any reward to give, not whether the present level brings one.
bool GvntWinStreaksRewards::IsReadyToReward() const {
  const auto& entries = rewards.conf.rewards;
  return GvntExtensions::IsReadyForM3(*this) && IsOfUse() &&
         std::ranges::any_of(entries, [](const Entry& entry) { return !entry.reward.empty(); });
}

bool GvntWinStreaksRewards::IsInSequence() const {
  return m3_meta && m3_meta->current_game && m3_meta->current_game->GetLevelSequence();
}

GvntWinStreaksRewards::Items GvntWinStreaksRewards::PickCurrentLevelReward(std::uint32_t streak) const {
  if (!IsInSequence()) return {};
  return SeparateAvailableItems(PickLevelReward(m3_meta->current_game->GetDifficulty(), streak));
}

std::uint32_t GvntWinStreaksRewards::GetRewardProgress(M3LevelOfDifficulty difficulty, std::uint32_t streak) const {
  const Entry* const entry = FindRewardSpec(difficulty, streak);
  return entry ? GetFirstStreak(*entry) : 0;
}

// The last one has no next: it stays at its own. The list may begin with the best reward.
std::uint32_t GvntWinStreaksRewards::GetNextRewardProgress(M3LevelOfDifficulty difficulty, std::uint32_t streak) const {
  const std::uint32_t own = GetRewardProgress(difficulty, streak);
  if (!FindRewardSpec(difficulty, streak)) return own;
  // UINT32_MAX stands for "none found". With bounds 1, 3 and 5, a streak of 3 gives 5, and a
  // streak of 5 stays at 5.
  std::uint32_t next = UINT32_MAX;
  for (const Entry& entry : rewards.conf.rewards)
    if (entry.difficulty == difficulty && GetFirstStreak(entry) > own) next = std::min(next, GetFirstStreak(entry));
  return next == UINT32_MAX ? own : next;
}

std::string GvntWinStreaksRewards::GetM3LosableRewardIcon() const {
  const Items reward = PickCurrentReward();
  if (reward.empty()) return {};
  return GetRewardIcon(*hub.configs, reward.front());
}

// The pointer leads into last_granted_reward and holds until that list changes.
const ItemAmount* GvntWinStreaksRewards::RewardPopupGet() const {
  return rewards.last_granted_reward.empty() ? nullptr : &rewards.last_granted_reward.back();
}

// Levels

void GvntWinStreaksRewards::OnLevelStart() {
  // Read before Reset, which empties the saved streak. If the game is closed during the level, the
  // save already says 0.
  current_progress = win_streak_progress.GetAmount();
  win_streak_progress.Reset();
  GvntWithLevelRewards::OnLevelStart();
}

// A win that gives nothing counts for the streak all the same.
void GvntWinStreaksRewards::OnLevelFinished() {
  if (!IsInSequence()) return;
  // Pays by the streak before this win, so it has to come before the increment.
  GiveReward(PickCurrentReward());
  last_progress = current_progress++;
  // Adds the whole streak, not 1, because OnLevelStart has set the saved one to 0. From a saved 4,
  // the win pays for 4, last_progress is 4 and current_progress 5, and 0 + 5 is saved.
  win_streak_progress.Inc(std::int32_t(current_progress));
}

// Nothing was granted when the event has ended meanwhile.
void GvntWinStreaksRewards::EnqueueUIM3Victory(UIQueue& queue, M3GameSession& session) {
  if (!ui_actions.Has(ui_actions_conf.win_streaks_reward) || !IsReadyToReward() || !session.GetLevelSequence() ||
      applied_reward.empty() || !IsApplicableLevelSequence(session.GetLevelSequence()))
    return;
  const M3LevelOfDifficulty difficulty = session.GetDifficulty();
  // For a streak of 4 with bounds 3 and 5 this gives 4, 3 and 5, and the main reward at 5.
  const auto progress_at = [&](std::uint32_t streak) {
    const std::uint32_t next = GetNextRewardProgress(difficulty, streak);
    return UIGvntWinStreaksReward::Progress{streak, GetRewardProgress(difficulty, streak), next,
                                            PickMainReward(difficulty, next)};
  };
  // Progress and rewards are worked out now and copied into the function, so they stay those of
  // this win even if the streak changes before the window is filled. The applied rewards are read
  // through `this` when it is filled.
  const auto fill = [this, from = progress_at(last_progress), to = progress_at(current_progress),
                     now = PickMainReward(difficulty, last_progress),
                     next = PickMainReward(difficulty, current_progress),
                     best = PickMainReward(difficulty, max_progress)](UIWindowBase& window) {
    // The cast is to a reference, so a window of another type throws std::bad_cast.
    auto& shown = dynamic_cast<UIGvntWinStreaksReward&>(window);
    shown.base_gvnt = this;
    shown.applied_reward = applied_reward;
    shown.applied_bonus_reward = applied_bonus_reward;
    shown.current_progress = from;
    shown.new_progress = to;
    shown.max_progress = max_progress;
    shown.current_reward = now;
    shown.new_reward = next;
    shown.max_reward = best;
  };
  queue.Add(ui_actions_conf.win_streaks_reward, fill);
}

}  // namespace game
