/*
 * Opens the box window without waiting for other windows. The source's position is read at once,
 * since init may run later, when that object could be gone; without a source there is no start
 * point.
 */
#include "progression/daily_quests/windows/ui_daily_quest_reward.h"

#include "ui/ui.h"

namespace game {

void UIDailyQuestReward::Show(int lockbox_index, SettledItems rewards, std::function<void()> collect_reward,
                              const SceneObject* src_tfm, std::function<void()> and_then) {
  const auto start = src_tfm ? std::optional(src_tfm->transform.Position()) : std::nullopt;
  const auto init = [=](UIDailyQuestReward& window) {
    window.Fill(lockbox_index, rewards, start, and_then);
    window.on_collect = collect_reward;
  };
  UI::OpenAsync<UIDailyQuestReward>({.init = init, .wait_other_ui = false}).Forget();
}

}  // namespace game
