/*
 * Runs two windows about an avatar reward: one offers to put the avatar on at once, the other
 * shows it and, as it closes, sends its picture to a target found by the caller's function. Open
 * hands over the reward in its init callback, and Start looks the avatar up by the reward's
 * proto_id. If the configuration has no such avatar, the window keeps its button to close or
 * continue and shows no picture.
 */
#include "minievents/windows/ui_mesa_avatar_reward.h"

#include "account/profile/player_profile.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "records/events/base.h"
#include "records/shared/player_avatars.h"
#include "save/configs.h"
#include "ui/motion/tween.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/item_pictures.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"

namespace game {
namespace {

constexpr const char* PICTURE = "reward_icons/reward_avatar";

}  // namespace

void UIMesaAvatarRewardBase::Start() {
  Part("top_panel_anim/title/text").Write(L::T("Ваша награда!"));
  Part("bottom_text").Write(L::T("У вас новый аватар! Установить его?"));
  Part("top_panel_anim/close_btn").OnPress([this] { CloseSelf(); });
  Part("btn_container/green_btn").OnPress([this] { SetAvatar(); });
  Part("btn_container/green_btn/image/text").Write(L::T("Установить"));
  const auto* const avatar = G::self->conf->Find<ProtoMesaPlayerAvatar>(reward.proto_id);
  // The texts and buttons are set by now, so a window without a known avatar can still be closed.
  // Init is not reached then.
  if (!avatar) return;
  SetPlayerAvatarImage(Part(PICTURE), *avatar, PlayerAvatarVariant::BigIcon, SpriteFit::FitInto, lent_layouts.Adder());
  Init();
}

void UIMesaAvatarRewardBase::OnRelease() {
  lent_layouts.GiveBack();
  UIWindowBase::OnRelease();
}

// The player sees it in the profile, and comes back from there.
void UIMesaAvatarRewardBase::SetAvatar() {
  const auto* const avatar = G::self->conf->Find<ProtoMesaPlayerAvatar>(reward.proto_id);
  if (!avatar) return;
  G::self->player_profile->SelectAvatar(avatar->avatar.id);
  if (anims) anims->HideUI();
  // The window is held by a Ref and tested, since it may have gone by the time the callback runs.
  const auto close = [window = Ref(this)] {
    if (window) window->CloseSelfImmediately();  // hidden, it could not play its closing
  };
  UI::OpenAsync(WindowClass::Named("UIEditPlayerProfile"), {.and_then = close, .wait_other_ui = false}).Forget();
}

void UIMesaAvatarReward::Open(const SettledItems& rewards, std::function<void()> and_then) {
  // Takes a copy of the first reward, because the window opens later and the caller's list may be
  // gone by then. The list must not be empty.
  UI::OpenAsync<UIMesaAvatarReward>(
      {.init = [reward = rewards.front()](auto& window) { window.reward = reward; }, .and_then = std::move(and_then)})
      .Forget();
}

void UIMesaAvatarPreview::Open(const ItemAmount& reward, FindTarget find_target) {
  UI::OpenAsync<UIMesaAvatarPreview>({.init = [reward, find_target = std::move(find_target)](auto& window) {
    window.reward = reward;
    window.find_target = find_target;
  }}).Forget();
}

void UIMesaAvatarPreview::Start() {
  MakeContinueButton(Part("continue_btn"), [this] { CloseSelf(); });
  const auto* const avatar = G::self->conf->Find<ProtoMesaPlayerAvatar>(reward.proto_id);
  if (!avatar) return;
  icon = &Part(PICTURE).As<Image>();
  UIExtensions::SetImage(*icon, avatar->new_icon.empty() ? avatar->icon : avatar->new_icon, SpriteFit::PreserveHeight);
  // Without animations there is no closing to join, and the picture does not fly.
  if (!anims) return;
  UIAnimHelper::Clip close(UIAppearAnimations::StateClose), flight;
  close.fire_and_forget = true;  // the avatar flies meanwhile
  flight.routine = [window = Ref(this)] { return window->FlyReward(); };
  anims->AnimationClose = UIAnimHelper::Playback::Seq({close, flight});
}

// A copy of the picture flies under the shared flight layer, so it doesn't hang on this window's
// objects. The target is asked for anew after the flight, as it may vanish in any frame between.
Task<void> UIMesaAvatarPreview::FlyReward() {
  IRewardsFlightTarget* target = find_target();
  if (!target) co_return;
  const Vec3 destination = target->GetRewardTransform()->transform.Position();
  const Ref flying = &CloneTpl(icon->Owner());
  icon->Owner().SetActive(false);
  flying->SetActive(true);
  // Read before the copy changes its parent and set again after, so that the flight begins where
  // the picture stood.
  const Vec3 from = icon->Owner().transform.Position();
  flying->SetParent(UI::flight_reward.Get());
  flying->transform.SetPosition(from);
  target->OnRewardFlightStart(reward);
  co_await Seconds{0.1f};
  // Shared flags, so that a callback that comes after this coroutine has ended still has something
  // to write to.
  const auto has_landed = std::make_shared<bool>(), is_done = std::make_shared<bool>();
  Tween::PickupReward(*flying, destination, 2, 1, 0.5f, [has_landed](Ref<SceneObject>) { *has_landed = true; });
  while (!*has_landed) co_await NextFrame{};
  const auto remove = [flying] {
    if (flying) flying->Destroy();
  };
  target = find_target();
  if (!target) co_return remove();
  target->OnRewardFlightComplete(reward, flying.Get(), [is_done, remove] {
    remove();
    *is_done = true;
  });
  while (!*is_done && find_target()) co_await NextFrame{};
}

}  // namespace game
