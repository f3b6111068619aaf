/*
 * Makes the cutscene wait for the casket: Proceed hangs on the window's close or, with a farewell,
 * on the closing clip that follows it.
 */
#include "world/cutscenes/windows/ui_cutscene_casket.h"

#include <utility>

#include "ui/motion/ui_appear_animations.h"

namespace game {

void UICutsceneCasket::Start() {
  UICutscenePagedNote::Start();
  SetupContinueButtons(Part("casket_anchor/casket_anim"));
  if (row->farewell.empty()) return AddCloseCb([this] { Proceed(); });
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = 6;
  UIAnimHelper::Clip close(UIAppearAnimations::StateClose);
  close.prepare_action = [this] { Proceed(); };
  anims->AnimationClose = UIAnimHelper::Playback::Seq({NameHash(row->farewell), close});
}

void UICutsceneCasket::Proceed() {
  // OnProceed is emptied before the call, so OnRelease can't run it again.
  if (const auto proceed = std::exchange(OnProceed, nullptr)) proceed();
}

}  // namespace game
