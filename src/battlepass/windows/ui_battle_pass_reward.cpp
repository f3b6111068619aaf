/*
 * Fills two windows for something won: one shows an item beside the avatar and has a button that
 * just closes it, the other offers to put on a new avatar. Accepting selects the avatar in the
 * profile, hides this window and opens the profile editor, whose init callback then closes the
 * hidden window.
 */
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
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {

namespace {

constexpr const char* CONTINUE = "continue_btn_anchor/continue_btn_anim/continue_btn";

void ShowReward(UIWindowBase& window, const ItemAmount& reward) {
  const std::string name = UIRewardUtils::GetRewardName(reward, true);
  // A name that is just "1" is left out, so a single item shows no number, while "5" would be
  // written.
  window.Part("text_counter").Write(name == "1" ? "" : name);
  window.Part("reward_icons/icon").Draw(UIRewardUtils::GetIcon(reward, true), SpriteFit::PreserveHeight);
}

void SetupContinueButton(UIWindowBase& window, std::function<void()> on_press) {
  const Place button = window.Part(CONTINUE);
  UIExtensions::SetupContinueButton(button);
  button.OnQuietPress(std::move(on_press));
}

}  // namespace

void UIBattlePassReward::Start() {
  Part("title").Write(L::T(title_text));
  Part("bottom_text").Write(L::T(bottom_text));
  ShowReward(*this, reward);
  SetupContinueButton(*this, [this] { CloseSelf(); });
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
}

bool UIBattlePassReward::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIBattlePassAvatarReward::Start() {
  Part("top_panel_anim/title/text").Write(L::T("Ваша награда!"));
  Part("bottom_text").Write(L::T("У вас новый аватар! Установить его?"));
  Part("btn_container/green_btn/image/text").Write(L::T("Установить"));
  Part("top_panel_anim/close_btn").OnPress([this] { CloseSelf(); });
  Part("btn_container/green_btn").OnPress([this] { SetNewAvatar(); });
  // This record is only for the picture. SetNewAvatar looks up another type of record by the same
  // id to learn which avatar to select.
  if (const auto* avatar = G::self->conf->Find<ProtoGvntPlayerAvatar>(reward.proto_id))
    SetPlayerAvatarImage(Part("reward_icons/reward_avatar"), *avatar, PlayerAvatarVariant::BigIcon,
                         SpriteFit::SyncImage);
}

bool UIBattlePassAvatarReward::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIBattlePassAvatarReward::SetNewAvatar() {
  const auto* avatar = G::self->conf->Find<ProtoBattlePassPlayerAvatar>(reward.proto_id);
  // Without a record the press changes nothing and the window stays open.
  if (!avatar) return;
  G::self->player_profile->SelectAvatar(EnumPlayerAvatar(avatar->avatar.id));
  anims->HideUI();
  const auto close = [window = Ref(this)](UIWindowBase&) {
    if (window) window->CloseSelfImmediately();  // hidden, it could not play its closing
  };
  // This window is still there, though hidden, and closes only in the editor's init, so the
  // opening must not wait for other windows.
  UI::OpenAsync(WindowClass::Named("UIEditPlayerProfile"), {.init = close, .wait_other_ui = false}).Forget();
}

}  // namespace game
