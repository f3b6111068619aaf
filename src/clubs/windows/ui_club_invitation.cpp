/*
 * Shows a club invitation as a letter from its sender and lets the player accept or refuse it.
 * Open copies the invite into the window, and Start writes the letter and loads the sender's
 * picture in the background. Accepting leads to the clubs window with the invited club's id;
 * joining is not done here.
 */
#include "clubs/windows/ui_club_invitation.h"

#include <optional>

#include "account/social/social_player_manager.h"
#include "analytics/game_analytics.h"
#include "clubs/windows/member_pictures.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "common/l.h"
#include "engine/canvas/label.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {
namespace {

const std::string INVITATION = "club_invite_friends_anchor/club_invite_friends_anim/";

}  // namespace

void UIClubInvitation::Open(const DataClubInvite& invite, std::function<void()> on_close) {
  UI::OpenAsync<UIClubInvitation>({.init = [invite, on_close](UIClubInvitation& window) {
    window.invite = invite;
    // Accepting and refusing both end in CloseSelf, so the callback doesn't tell which was chosen.
    window.AddCloseCb(on_close);
  }}).Forget();
}

void UIClubInvitation::Start() {
  Part(INVITATION + "invitation_title_txt").Write(L::T("Приглашение в клуб"));
  Part(INVITATION + "invitation_message_txt")
      .Write(L::T("Дорогой друг! Приглашаю присоединиться к клубу \"{0}\". Жду тебя.",
                  {Label::Literal(invite.club_name)}));
  Part(INVITATION + "signature_top_txt").Write(L::T("С уважением, искренне твой"));
  Part(INVITATION + "signature_bottom_txt").Write(UIClubsHelper::MemberName(invite.sender_name));
  Part(INVITATION + "accept_btn/image/txt").Write(L::T("Принять"));
  Part(INVITATION + "accept_btn").OnPress([this] { OnAccept(); });
  Part(INVITATION + "refuse_btn/image/txt").Write(L::T("Отказаться"));
  Part(INVITATION + "refuse_btn").OnPress([this] { CloseSelf(); });
  DrawSenderAvatar().Forget();
}

void UIClubInvitation::OnAccept() {
  GameAnalytics::Event<EventFriendAcceptInvite>();
  UIClubsHub::Open({}, invite.club_id);
  CloseSelf();
}

Task<void> UIClubInvitation::DrawSenderAvatar() {
  const Ref self(this);
  const std::optional<SocialPlayer> sender = co_await SocialPlayerManager::GetSocialPlayer(invite.sender_id);
  // The player may have closed the letter during the wait, and Part must not be used on a window
  // that has gone.
  if (!self) co_return;
  const Place element = Part(INVITATION + "avatar_container");
  // Without a profile the picture is drawn from sender_id alone.
  if (sender)
    MemberPictures::Of(*this).DrawMember(*sender, element, false);
  else
    MemberPictures::Of(*this).DrawStranger(invite.sender_id, element);
}

}  // namespace game
