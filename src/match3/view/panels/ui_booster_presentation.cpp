/*
 * Shows one booster with its name, description and amount until the player claims it. Init() must
 * come before Start(), which reads conf without a check. The button, a tap, the background and the
 * back key all end in Claim(), which queues the flight of the icon and closes the window.
 */
#include "match3/view/panels/ui_booster_presentation.h"

#include "common/g.h"
#include "common/l.h"
#include "progression/inventory/inventory.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/widgets/continue_button.h"

namespace game {

void UIBoosterPresentation::Init(const M3ConfBooster& booster, std::uint32_t booster_amount, bool present) {
  conf = &booster;
  amount = booster_amount;
  is_present = present;
}

void UIBoosterPresentation::Start() {
  is_claimed = false;
  Part("title").Write(is_present ? L::T("Подарок") : L::T("Новый бустер!"));
  // An amount of 0 leaves the counter blank instead of showing "x0".
  Part("booster_counter").Write(amount > 0 ? L::T("x{0}", {amount}) : "");
  Part("booster_name").Write(conf->name());
  Part("booster_description/booster_description").Write(conf->description());
  Part("booster_icon").Draw(conf->big_icon, SpriteFit::PreserveHeight);
  const Place button = Part("continue_btn_anchor/continue_btn_anim/continue_btn");
  MakeContinueButton(button, [this] { Claim(); });
}

void UIBoosterPresentation::Claim() {
  if (std::exchange(is_claimed, true)) return;  // a tap on the button is one on the window, too
  if (anims) anims->BlockOtherUIs(false);
  const SettledItem reward = IInventory::MakeItem(conf->id, amount);
  // The flight is queued with the global tasks and not with this window, which closes right after.
  if (G::self->script_tasks)
    G::self->script_tasks->Add(
        Script::Seq(UIRewardUtils::BuildRewardsFlightScript({Part("booster_icon")}, {reward}, {})));
  CloseSelf();
}

bool UIBoosterPresentation::OnAndroidBack() {
  Claim();
  return true;
}

}  // namespace game
