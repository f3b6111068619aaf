/*
 * Sets up the bee's window for the streak's present step. Start chooses the animations first, then
 * fills in the shared texts and buttons, marks the rewards already reached and starts the
 * countdown.
 */
#include "competitions/win_streak/windows/ui_win_streak_bee.h"

#include <algorithm>

#include "common/object_tree.h"
#include "competitions/win_streak/win_streak.h"
#include "core/text/format.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {

void UIWinStreakBee::Start() {
  const std::uint32_t step = win_streak->GetCurStep();
  InitAnims(step);
  ShowTitleAndButtons("Пчёлка-сладкоежка");
  const std::string panel(PANEL);
  // At step 2 the marks of rewards 1 and 2 are shown and that of reward 3 is hidden.
  for (std::uint32_t i = 1; i <= 3; ++i) Part(panel + Format("reward_{0:00}/mark_complete", {i})).Show(i <= step);
  ShowTimer();
}

// Each step has a way in and out of its own.
void UIWinStreakBee::InitAnims(std::uint32_t cur_step) {
  static constexpr NameHash OPEN[] = {UIAppearAnimations::StateOpen, NameHash("open_01"), NameHash("open_02"),
                                      NameHash("open_03")},
                            CLOSE[] = {UIAppearAnimations::StateClose, NameHash("close_01"), NameHash("close_02"),
                                       NameHash("close_03")};
  // Both tables end at index 3, so a higher step uses the last pair instead of reading past them.
  const std::uint32_t step = std::min(cur_step, 3u);
  anims->AnimationOpen = OPEN[step];
  anims->AnimationClose = CLOSE[step];
}

}  // namespace game
