#include "battlepass/windows/ui_battle_pass_reward.h"

#include "account/profile/player_profile.h"
#include "common/g.h"
#include "common/l.h"
#include "records/battlepass/battle_pass.h"
#include "save/configs.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/item_pictures.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "world/characters/avatars/avatars.h"

namespace game {

using UIExtensions::SpriteFit;

namespace {

constexpr const char* CONTINUE = "continue_btn_anchor/continue_btn_anim/continue_btn";

void ShowReward(UIWindowBase& window, const ItemAmount& reward) {
  const std::string name = UIRewardUtils::GetRewardName(reward, true);
  window.ChildText("text_counter", name == "1" ? "" : name);
  UIExtensions::SetImage(window.GetChild("reward_icons/icon"), UIRewardUtils::GetIcon(reward, true),
                         SpriteFit::PreserveHeight);
}

void SetupContinueButton(UIWindowBase& window, std::function<void()> on_press) {
  SceneObject& button = window.GetChild(CONTINUE);
  UIExtensions::SetupContinueButton(button);
  window.MakeButton(button, std::move(on_press), false);
}

}  // namespace

void UIBattlePassReward::Start() {
  ChildText("title", L::T(title_text));
  ChildText("bottom_text", L::T(bottom_text));
  ShowReward(*this, reward);
  SetupContinueButton(*this, [this] { CloseSelf(); });
  UIExtensions::SetAvatar(GetChild("texture_render/pivot"), GetAvatarSpec());
}

bool UIBattlePassReward::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIBattlePassAvatarReward::Start() {
  ChildText("top_panel_anim/title/text", L::T("Ваша награда!"));
  ChildText("bottom_text", L::T("У вас новый аватар! Установить его?"));
  ChildText("btn_container/green_btn/image/text", L::T("Установить"));
  MakeButton("top_panel_anim/close_btn", [this] { CloseSelf(); });
  MakeButton("btn_container/green_btn", [this] { SetNewAvatar(); });
  if (const auto* avatar = G::self->conf->Find<ProtoGvntPlayerAvatar>(reward.proto_id))
    SetPlayerAvatarImage(GetChild("reward_icons/reward_avatar"), *avatar, PlayerAvatarVariant::BigIcon,
                         SpriteFit::SyncImage);
}

bool UIBattlePassAvatarReward::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIBattlePassAvatarReward::SetNewAvatar() {
  const auto* avatar = G::self->conf->Find<ProtoBattlePassPlayerAvatar>(reward.proto_id);
  if (!avatar) return;
  G::self->player_profile->SelectAvatar(EnumPlayerAvatar(avatar->avatar.id));
  anims->HideUI();
  const auto close = [window = Ref(this)](UIWindowBase&) {
    if (window) window->CloseSelfImmediately();  // hidden, it could not play its closing
  };
  UI::OpenAsync(WindowClass::Named("UIEditPlayerProfile"), close, {}, {}, {}, false).Forget();
}

}  // namespace game
