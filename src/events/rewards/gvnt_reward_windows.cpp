/*
 * Shows the player a reward won in a live event and leads on from there. The static Open methods
 * open a window asynchronously and fill its fields in an init callback; Start then reads those
 * fields to write texts and draw icons. What must happen on leaving is tied to the closing: the
 * caller's callback, the seen mark of a dress, or the flight of a piece of clothing to its place.
 */
#include "events/rewards/gvnt_reward_windows.h"

#include <memory>

#include "account/profile/player_profile.h"
#include "common/g.h"
#include "common/l.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/ui/gvnt_helper.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/tween.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/flight_animation.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"
#include "world/characters/avatars/avatars.h"

namespace game {
namespace {

constexpr const char* CONTINUE_BUTTON = "continue_btn_anchor/continue_btn_anim/continue_btn";

void SetupWayOut(UIWindowBase& window) {
  MakeContinueButton(window.Part(CONTINUE_BUTTON), [&window] { window.CloseSelf(); });
}

}  // namespace

void UIGvntAvatarReward::Open(const ItemAmount& avatar_reward, std::function<void()> on_close) {
  // Opening is asynchronous, so [=] copies the reward and the callback; references to the caller's
  // arguments could dangle by the time init runs.
  UI::OpenAsync<UIGvntAvatarReward>({.init = [=](UIGvntAvatarReward& window) {
    window.reward = avatar_reward;
    if (on_close) window.AddCloseCb(on_close);
  }}).Forget();
}

void UIGvntAvatarReward::Start() {
  Part("top_panel_anim/title/text").Write(L::T("Ваша награда!"));
  Part("bottom_text").Write(L::T("У вас новый аватар! Установить его?"));
  Part("btn_container/green_btn/image/text").Write(L::T("Установить"));
  Part("top_panel_anim/close_btn").OnPress([this] { CloseSelf(); });
  Part("btn_container/green_btn").OnPress([this] { SetNewAvatar(); });
  // An unknown id leaves the picture as the prefab has it. A new_icon that is not empty wins over
  // icon.
  if (const auto* const avatar = G::self->conf->Find<ProtoGvntPlayerAvatar>(reward.proto_id))
    Part("reward_icons/reward_avatar")
        .Draw(avatar->new_icon.empty() ? avatar->icon : avatar->new_icon, SpriteFit::PreserveHeight);
}

void UIGvntAvatarReward::SetNewAvatar() {
  const auto* const avatar = G::self->conf->Find<ProtoGvntPlayerAvatar>(reward.proto_id);
  if (!avatar) return;
  // The reward's id finds the record, but the profile is given the id of the avatar inside that
  // record.
  G::self->player_profile->SelectAvatar(avatar->avatar.id);
  UIExtensions::FlowInto(*this, WindowClass::Named("UIEditPlayerProfile"));
}

void UIGvntClothesReward::Open(const ProtoDress& dress_proto, GvntBase& gvnt, std::function<void()> on_close) {
  // Of the arguments only on_close is copied; the dress and the event are kept as pointers and
  // must outlive the window.
  const auto init = [=, dress = &dress_proto, gvnt = &gvnt](UIGvntClothesReward& window) {
    window.dress_proto = dress;
    window.gvnt = gvnt;
    if (on_close) window.AddCloseCb(on_close);
  };
  UI::OpenAsync<UIGvntClothesReward>({.init = init}).Forget();
}

void UIGvntClothesReward::OnClose() {
  // The cast is to a reference, so an event that is not an IGvntDecorateMansion throws
  // std::bad_cast.
  const std::int32_t index = GvntExtensions::PlaceOfSeenMark(dynamic_cast<const IGvntDecorateMansion&>(*gvnt),
                                                             *gvnt->hub.configs, dress_proto->id);
  GvntProgress& progress = gvnt->progress();
  // The mark is tested before it is set, so that a dress shown again is not reported a second
  // time.
  if (!progress.IsItemSeen(index)) {
    gvnt->TrackAppliedReward(dress_proto->id);
    progress.SetItemSeen(index, true);
  }
  UIClothesReward::OnClose();
}

Task<void> UIGvntClothesItemReward::Open(const ProtoClothesItem& item_proto, SceneObject* destination_tfm) {
  const auto init = [item = &item_proto, to = Ref<SceneObject>(destination_tfm)](UIGvntClothesItemReward& window) {
    window.item_proto = item;
    window.destination_tfm = to;
  };
  return UI::OpenAsync<UIGvntClothesItemReward>({.init = init});
}

void UIGvntClothesItemReward::Start() {
  // Kept in a member and not released by hand, so the flag is held as long as the window object
  // lives.
  others_wait.emplace(UIGvntHelper::hold_check_fullscreen_dialog);
  Part("title/title_blue").Write(L::T("Поздравляем!"));
  Part("bottom_text").Write(L::T("Ваша награда - {0}", {item_proto->name()}));
  // Two prefab layouts are served: with a curve node the card lies deeper, under the box that
  // flies in; without one it is at the root.
  const bool flies_in = FindPart("curve") != nullptr;
  item_icon = Part(flies_in ? "curve/fly_lockbox/card/reward" : "card/reward");
  item_icon.Draw(item_proto->icon, SpriteFit::FitInto);
  SetupWayOut(*this);
  if (flies_in) StartRoutine(Part("curve").As<FlightAnimation>().DoFlight());

  UIAnimHelper::Clip fade(UIAppearAnimations::StateClose);
  fade.fire_and_forget = true;
  UIAnimHelper::Clip flight;
  flight.routine = [window = Ref<UIGvntClothesItemReward>(this)] { return FlyToDummy(window); };
  anims->AnimationClose = UIAnimHelper::Playback::Seq({fade, flight});
}

// A copy flies, and takes the size of its place.
Task<void> UIGvntClothesItemReward::FlyToDummy(Ref<UIGvntClothesItemReward> window) {
  if (!window->destination_tfm) co_return;
  const SceneObject& place = *window->destination_tfm;
  const Vec2 from = window->item_icon->Get<RectTransform>()->Size(), to = place.Get<RectTransform>()->Size();
  // One factor for both axes: the ratio of widths if the place is narrower, else that of heights.
  // From 200x200 to 100x120 it is 0.5; from 100x100 to 150x150 it is 1.5, so the copy can grow
  // too.
  const float scale = to.x < from.x ? to.x / from.x : to.y / from.y;
  const Ref<SceneObject> flying = &CloneTpl(*window->item_icon);
  // The copy moves out of the window to the flight layer, and the original is hidden so that the
  // icon is not seen twice.
  flying->SetParent(UI::flight_reward.Get());
  window->item_icon->SetActive(false);
  const auto is_there = std::make_shared<bool>(false);
  const auto arrive = [is_there](Ref<SceneObject>) { *is_there = true; };
  Tween::CollectItem(flying, place.transform.Position(), 0.75f, {scale, scale, 1}, arrive);
  // The wait also ends if the copy is destroyed on its way, since the arrival callback might then
  // never come.
  const auto has_arrived = [is_there, flying] { return *is_there || !flying; };
  co_await Until(has_arrived);
  if (flying) flying->Destroy();
}

bool UIGvntClothesItemReward::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIGvntFinalDecorReward::SafeStart() {
  Part("title").Write(L::T("Потрясающе!"));
  // This text comes from the event, while the window below has fixed texts throughout.
  Part("bottom_text").Write(base_gvnt->texts.final_decor_bottom_text());
  SetupWayOut(*this);
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
}

void UIGvntFinalRewardDressWithAvatar::SafeStart() {
  Part("title").Write(L::T("Финальная награда!"));
  Part("icon/text_01").Write(L::T("Уникальный аватар"));
  Part("icon/text_02").Write(L::T("Особенный наряд"));
  Part("booster_name").Write(L::T("Теперь все готово к празднику!"));
  SetupWayOut(*this);
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
}

}  // namespace game
