#include "clubs/windows/ui_club_invitation.h"

#include <optional>

#include "account/social/social_player_manager.h"
#include "analytics/game_analytics.h"
#include "clubs/windows/member_pictures.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "common/l.h"
#include "engine/canvas/label.h"
#include "ui/ui.h"

namespace game {
namespace {

const std::string kInvitation = "club_invite_friends_anchor/club_invite_friends_anim/";

}  // namespace

void UIClubInvitation::Open(const DataClubInvite& invite, std::function<void()> on_close) {
  UI::OpenAsync<UIClubInvitation>([invite, on_close](UIClubInvitation& window) {
    window.invite = invite;
    window.AddCloseCb(on_close);
  }).Forget();
}

void UIClubInvitation::Start() {
  ChildText(kInvitation + "invitation_title_txt", L::T("Приглашение в клуб"));
  ChildText(
      kInvitation + "invitation_message_txt",
      L::T("Дорогой друг! Приглашаю присоединиться к клубу \"{0}\". Жду тебя.", {Label::Literal(invite.club_name)}));
  ChildText(kInvitation + "signature_top_txt", L::T("С уважением, искренне твой"));
  ChildText(kInvitation + "signature_bottom_txt", Label::Literal(invite.sender_name));
  ChildText(kInvitation + "accept_btn/image/txt", L::T("Принять"));
  MakeButton(kInvitation + "accept_btn", [this] { OnAccept(); });
  ChildText(kInvitation + "refuse_btn/image/txt", L::T("Отказаться"));
  MakeButton(kInvitation + "refuse_btn", [this] { CloseSelf(); });
  DrawSenderAvatar().Forget();
}

void UIClubInvitation::OnAccept() {
  GameAnalytics::Event<EventFriendAcceptInvite>();
  UIClubsHub::Open(invite.club_id, nullptr, true);
  CloseSelf();
}

Task<void> UIClubInvitation::DrawSenderAvatar() {
  const Ref self(this);
  const std::optional<SocialPlayer> sender = co_await SocialPlayerManager::GetSocialPlayer(invite.sender_id);
  if (!self) co_return;
  SceneObject& element = GetChild(kInvitation + "avatar_container");
  if (sender)
    MemberPictures::Of(*this).DrawMember(*sender, element, false);
  else
    MemberPictures::Of(*this).DrawStranger(invite.sender_id, element);
}

}  // namespace game
