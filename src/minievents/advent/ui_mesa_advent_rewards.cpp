/*
 * Shows what the calendar gives in three windows: a single gift that flies off to its place, an
 * avatar, and the finished dress. Each Open copies its data or pointers into the window through
 * init, before the window needs them, and passes the caller's callback on as and_then. The gift
 * window draws its card in Start and there also replaces its closing animation with a sequence
 * that ends in FlyReward.
 */
#include "minievents/advent/ui_mesa_advent_rewards.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/rect_transform.h"
#include "engine/drawing/camera.h"
#include "events/gvnt_hub.h"
#include "events/ui/gvnt_helper.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "records/events/base.h"
#include "save/configs.h"
#include "ui/motion/tween.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/rewards/flight_animation.h"
#include "ui/rewards/item_pictures.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/widgets/continue_button.h"
#include "ui/windows/input_lock.h"

namespace game {
namespace {

constexpr float FLIGHT_DURATION = 0.5f, BOOSTER_SCALE = 0.8f;
constexpr const char* CONTINUE = "continue_btn_anchor/continue_btn_anim/continue_btn";

}  // namespace

// The target is kept as a bare pointer and is used until the flight has landed, so it must live
// that long.
void UIMesaAdventReward::Open(const ItemAmount& reward, IRewardsFlightTarget* flight_target,
                              std::function<void()> on_flight) {
  const auto init = [reward, flight_target](auto& window) {
    window.item_amount = reward;
    window.flight_target = flight_target;
  };
  UI::OpenAsync<UIMesaAdventReward>({.init = init, .and_then = std::move(on_flight)}).Forget();
}

void UIMesaAdventReward::Start() {
  // Held in a member and not in a local, so that the hold lasts beyond Start.
  others_wait.emplace(UIGvntHelper::hold_check_fullscreen_dialog);
  Part("title/title_blue").Write(L::T("Поздравляем!"));
  Part("vfx_anchor/vfx_anim/blue_shining_vfx").Hide();
  Part("vfx_anchor/vfx_anim/blue_shining_advent_vfx").Show();
  // The layout may have the card on a curve or standing alone. The icon's path depends on it, and
  // so does the flight started at the end.
  const Place curve = FindPart("curve");
  item_icon = Part(curve ? "curve/fly_lockbox/card/reward" : "card/reward");
  SetRewardIconAndTitle();
  MakeContinueButton(Part(CONTINUE), [this] { CloseSelf(); });
  if (anims) {
    UIAnimHelper::Clip close(UIAppearAnimations::StateClose), flight;
    close.fire_and_forget = true;  // the reward flies meanwhile
    // Uses a Ref because the clip is kept in anims and runs long after Start has returned.
    flight.routine = [window = Ref(this)] { return window->FlyReward(); };
    anims->AnimationClose = UIAnimHelper::Playback::Seq({close, flight});
  }
  if (curve) curve.As<FlightAnimation>().Flight();
}

void UIMesaAdventReward::SetRewardIconAndTitle() {
  const ConfBase* const conf = UIRewardUtils::GetConf(item_amount);
  const auto* const clothes = dynamic_cast<const ProtoClothesItem*>(conf);
  const Place text = Part("bottom_text"), amount = Part("card/counter_text");
  text.Show(clothes != nullptr);
  amount.Show(!clothes);
  if (clothes) {
    // The picture and the name of clothes depend on how many the player has, so both are asked for
    // with the same total.
    const std::int64_t total = G::self->player_inventory->GetTotalAmount(item_amount.proto_id);
    item_icon.Draw(GetClothesItemIcon(*clothes, total), SpriteFit::FitInto);
    text.Write(Format(L::T("Ваша награда - {0}"), {GetClothesItemName(*clothes, total)}));
  } else {
    item_icon.Draw(UIRewardUtils::GetIcon(item_amount, true), SpriteFit::FitInto);
    amount.Write(UIRewardUtils::GetRewardName(item_amount, true));
  }
}

bool UIMesaAdventReward::OnAndroidBack() {
  CloseSelf();
  return true;
}

// Gives one factor for both axes, so the icon keeps its shape. A booster has a fixed factor, and a
// target without a rectangle leaves the size as it is. A narrower target sets it by width, so
// 200x200 to 50x60 gives 0.25. Otherwise height decides, so 200x200 to 300x100 gives 0.5.
float UIMesaAdventReward::FlightScale() const {
  if (IsBooster(item_amount, *G::self->conf)) return BOOSTER_SCALE;
  const auto* const place = flight_target ? flight_target->GetRewardTransform()->Get<RectTransform>() : nullptr;
  if (!place) return 1;
  const Vec2 to = place->Size(), from = item_icon.As<RectTransform>().Size();
  return to.x < from.x ? to.x / from.x : to.y / from.y;
}

// Flies a copy of the icon, so that the window can close at the same time without taking the
// reward with it.
Task<void> UIMesaAdventReward::FlyReward() {
  SceneObject& flying = CloneTpl(*item_icon);
  const float scale = FlightScale();
  // Without a target the reward flies to a default point, given in viewport coordinates and turned
  // into world ones.
  const Vec3 to = flight_target ? flight_target->GetRewardTransform()->transform.Position()
                                : UI::camera->ViewportToWorld(UIRewardUtils::GetDefaultPosition(item_amount));
  const Vec3 from = item_icon->transform.Position();
  flying.SetParent(UI::flight_reward.Get());
  // The copy gets the icon's place back after its change of parent, and the icon is hidden so that
  // the reward isn't seen twice.
  flying.transform.SetPosition(from);
  item_icon.Hide();
  flying.SetActive(true);
  const InputLock lock;
  // The target hears of the start here and of the landing after the wait, with the same item both
  // times.
  if (flight_target) flight_target->OnRewardFlightStart(item_amount);
  // The callback may outlive this coroutine, so both share the flag.
  const auto has_landed = std::make_shared<bool>();
  Tween::CollectItem(&flying, to, FLIGHT_DURATION, {scale, scale, 1}, [has_landed](Ref<SceneObject> icon) {
    if (icon) icon->Destroy();
    *has_landed = true;
  });
  while (!*has_landed) co_await NextFrame{};
  if (flight_target) flight_target->OnRewardFlightComplete(item_amount);
}

void UIMesaAdventAvatarReward::Open(const SettledItems& rewards, std::function<void()> and_then) {
  // Shows the first avatar, so the list must not be empty. It is copied because the window opens
  // later, when the caller's list may be gone.
  UI::OpenAsync<UIMesaAdventAvatarReward>(
      {.init = [reward = rewards.front()](auto& window) { window.reward = reward; }, .and_then = std::move(and_then)})
      .Forget();
}

void UIMesaAdventAvatarReward::Init() {
  Part("vfx_anchor/vfx_anim/booster_presentation_window_loop_vfx").Hide();
  Part("vfx_anchor/vfx_anim/blue_shining_advent_vfx").Show();
}

void UIMesaAdventClothesReward::Open(const ProtoDress& dress, std::function<void()> on_close) {
  // The window keeps the address of the dress, so the dress must outlive it.
  UI::OpenAsync<UIMesaAdventClothesReward>(
      {.init = [&dress](auto& window) { window.dress_proto = &dress; }, .and_then = std::move(on_close)})
      .Forget();
}

}  // namespace game
