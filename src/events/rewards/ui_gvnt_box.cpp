/*
 * Runs the window of an event's box from tap to tap. SafeStart sets the scene and starts the
 * flight, ShowRewards keeps the slots that the closing needs, and TryContinue picks the next step
 * from the animator's state. The last step is the derived class's Collect, which ends in Close,
 * where the closing sequence is built and the window shut.
 */
#include "events/rewards/ui_gvnt_box.h"

#include <algorithm>
#include <utility>

#include "common/l.h"
#include "records/progression/stock_enums.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/cards_apart.h"
#include "ui/rewards/flight_animation.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"
#include "world/characters/avatars/avatars.h"

namespace game {
namespace {

constexpr const char* CONTINUE = "continue_btn_anchor/continue_btn";

}  // namespace

bool IsCollectionCard(const ItemAmount& item) {
  return item.proto_id == std::uint32_t(EnumStock::COLLECTION_CARD);
}

void UIGvntBox::SafeStart() {
  animator = &EnsureComponent<Animator>();
  anims->helper->block_input = false;
  Part("ui_safe_area/title_txt").Write(L::T("Поздравляем!"));
  MakeContinueButton(Part(CONTINUE), [this] { TryContinue(); });
  // A layout may lack the pivot, and then the window has no avatar.
  if (const Place pivot = FindPart("texture_render/pivot")) UIExtensions::SetAvatar(pivot, GetAvatarSpec());
  // The layout holds the box twice: this one stays hidden while its twin flies, and ShowBoxAtRest
  // swaps them.
  Part("curve/lockbox").Hide();
  play_reward_animation = StartRoutine(PlayRewardAnimation());
}

Task<void> UIGvntBox::PlayRewardAnimation() {
  Part("curve/fly_lockbox/lockbox").As<Animator>().SetTrigger("spawn");
  co_await Part("curve").As<FlightAnimation>().DoFlight();
  ShowBoxAtRest();
}

void UIGvntBox::ShowBoxAtRest() {
  Part("curve/lockbox").Show();
  Part("curve/fly_lockbox").Hide();
}

// The routine is stopped before the swap. If the flight is over already, the swap changes nothing.
void UIGvntBox::StopFlight() {
  play_reward_animation.Stop();
  ShowBoxAtRest();
}

void UIGvntBox::SetMessage(const std::string& text) {
  if (const Place message = FindPart("message_text")) message.Write(text);
}

// Both boxes get the look, or the box would change as it lands.
void UIGvntBox::SelectBox(int look) {
  for (const char* path : {"curve/fly_lockbox/lockbox", "curve/lockbox"})
    UIExtensions::SelectBoxLayout(Part(path), look);
}

void UIGvntBox::ShowRewards(const Items& rewards) {
  slots = RewardSlots::Show(Part("curve/reward_layouts"), rewards, FindPart("texture_render"));
}

// Taps in other states, such as while the lid opens, do nothing. is_collected is set before
// Collect, so a second tap can't start the closing again.
void UIGvntBox::TryContinue() {
  if (!animator || is_collected) return;
  if (animator->IsIn(UIAppearAnimations::StateOpen)) {
    Arrive();
  } else if (animator->IsIn(UIAppearAnimations::StateOpened)) {
    OpenBox();
  } else if (animator->IsIn(opened_reward_state)) {
    is_collected = true;
    Collect();
  }
}

// A tap in flight counts for the closed box too, so it saves the player one tap.
void UIGvntBox::Arrive() {
  StopFlight();
  OpenBox();
}

void UIGvntBox::OpenBox() {
  Sound::PlayOnceAt("sound/ui/getting_extra_moves");
  animator->SetTrigger(open_reward_trigger);
}

bool UIGvntBox::OnAndroidBack() {
  TryContinue();
  return true;
}

void UIGvntBox::CloseWithFlight(const Items& rewards, NameHash closing_state, Action then) {
  Close(slots, rewards, closing_state, std::move(then));
}

// CardsApart takes the slots, rewards and follow-up, and the closing must use its versions of the
// three.
void UIGvntBox::CloseWithFlightAndCards(const Items& rewards, NameHash closing_state, Action then) {
  const CardsApart flight(slots, rewards, std::move(then));
  Close(flight.slots, flight.rewards, closing_state, flight.then);
}

void UIGvntBox::Close(const std::vector<SceneObject*>& flying, const Items& items, NameHash closing_state,
                      Action then) {
  Part(CONTINUE).Hide();
  UIAnimHelper::Clip fade(closing_state);
  // The sequence doesn't wait for the fade, so the flight runs beside it.
  fade.fire_and_forget = fade.returns_tint = true;
  const auto hold = [] { UI::SetUserInteractionRequiredFlag(true); };
  const auto release = [] { UI::SetUserInteractionRequiredFlag(false); };
  const RunnableNode flight(Script::Seq(MakeNode<SysScript::DelegateGuard>(hold, release),
                                        UIRewardUtils::BuildRewardsFlightScript(flying, items, {})));
  const RunnableNode afterwards(MakeNode<SysScript::DelegateExecOnce>(std::move(then)));
  // The sequence must be in place before CloseSelf starts the closing.
  anims->AnimationClose = UIAnimHelper::Playback::Seq({fade, flight, afterwards});
  CloseSelf();
}

}  // namespace game
