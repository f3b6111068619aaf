/*
 * Enables as many of the scene's heart images as granted_lives says, disables the rest, and closes
 * the window after CLOSE_DELAY_SEC.
 */
#include "progression/lives/ui_lives_reward.h"

#include "engine/canvas/image.h"

namespace game {

void UILivesReward::Start() {
  const SceneObject& hearts = Part("star_icon_anchor/star_icon_anim");
  for (int i = 0; i < hearts.ChildCount(); ++i) AsComponent<Image>(hearts.Child(i)).SetEnabled(i < granted_lives);
  StartRoutine(CloseLater());
}

Task<void> UILivesReward::CloseLater() {
  co_await Seconds{CLOSE_DELAY_SEC};
  CloseSelf();
}

}  // namespace game
