/*
 * Picks the reward for winning a level from its difficulty and the number of the attempt, and
 * queues the window that shows it after a victory. The public pickers lead through PickRewardIn to
 * PickLevelReward, which searches the configuration; an offset of 0 asks about the running attempt
 * and 1 about the next.
 */
#include "events/families/gvnt_attempts_rewards.h"

#include <algorithm>

#include "events/gvnt_hub.h"
#include "events/windows/role_windows.h"
#include "match3/session/game_session.h"
#include "match3/session/quest_progress.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/item_lists.h"
#include "records/match3/levels.h"
#include "ui/windows/ui_queue.h"

namespace game {

// Without m3_meta or a current game the list is empty, so HasReward can be asked outside a level.
GvntAttemptsRewards::Items GvntAttemptsRewards::PickCurrentLevelReward(std::int32_t attempt_offset) const {
  const M3GameSession* const session = m3_meta ? m3_meta->current_game : nullptr;
  return session ? PickRewardIn(*session, attempt_offset) : Items();
}

GvntAttemptsRewards::Items GvntAttemptsRewards::PickRewardIn(const M3GameSession& session, std::int32_t offset) const {
  if (!session.GetLevelSequence()) return {};
  return SeparateAvailableItems(
      PickLevelReward(rewards.conf, session.GetDifficulty(), std::int32_t(M3Extensions::GetAttempt(session)) + offset));
}

// Entries are tried in their order, and max_attempt is inclusive, with a negative value for no
// limit. If one difficulty has the limits 1, 3 and -1, attempt 2 takes the second entry and
// attempt 4 the third. When nothing matches, the first entry of the whole list is used, whatever
// its difficulty. The result refers into conf, or to a static empty list, so it must not outlive
// conf.
const std::vector<ItemAmount>& GvntAttemptsRewards::PickLevelReward(const ConfGvntM3ExtraReward& conf,
                                                                    M3LevelOfDifficulty difficulty,
                                                                    std::int32_t attempt) {
  static const std::vector<ItemAmount> nothing;
  if (conf.rewards.empty()) return nothing;
  const auto found = std::ranges::find_if(conf.rewards, [=](const ConfGvntM3ExtraRewardEntry& entry) {
    return entry.difficulty == difficulty && (entry.max_attempt < 0 || entry.max_attempt >= attempt);
  });
  return found == conf.rewards.end() ? conf.rewards.front().reward : found->reward;
}

// Compares the lists after SeparateAvailableItems has processed them, not the raw entries.
// PickNextAttemptReward is virtual, so a derived event can change the outcome.
bool GvntAttemptsRewards::RewardWillChangeOnNextAttempt() const {
  return !AreEqual(PickCurrentReward(), PickNextAttemptReward());
}

// The pointer leads into last_granted_reward and is valid only until that list changes.
const ItemAmount* GvntAttemptsRewards::RewardPopupGet() const {
  return rewards.last_granted_reward.empty() ? nullptr : &rewards.last_granted_reward.front();
}

// Nothing was granted when the event has ended meanwhile.
void GvntAttemptsRewards::EnqueueUIM3Victory(UIQueue& queue, M3GameSession& session) {
  if (!ui_actions.Has(ui_actions_conf.attempts_reward) || !GvntExtensions::IsReadyForM3(*this) || !IsOfUse() ||
      !IsApplicableLevelSequence(session.GetLevelSequence()))
    return;
  const Items reward = PickRewardIn(session, 0);
  if (reward.empty() || applied_reward.empty()) return;
  // The item is copied because reward is gone when this method returns, while the event itself is
  // captured by pointer and must still exist when the callback runs. Only the first item of the
  // reward is shown. The cast to a reference throws if the window is of another type.
  queue.Add(ui_actions_conf.attempts_reward, [this, item = reward.front()](UIWindowBase& window) {
    auto& shown = dynamic_cast<UIGvntAttemptsReward&>(window);
    shown.base_gvnt = this;
    shown.reward = item;
  });
}

}  // namespace game
