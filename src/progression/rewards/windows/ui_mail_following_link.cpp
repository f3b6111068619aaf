/*
 * Shows a letter with one button to accept and one to refuse, and reports to analytics the opening
 * and the button pressed. Open hands the letter to the window before Start, which reads it without
 * a check. Join and Refuse report first and then close, and OnClose marks the letter as read.
 */
#include "progression/rewards/windows/ui_mail_following_link.h"

#include <utility>

#include "analytics/game_analytics.h"
#include "common/l.h"
#include "progression/mail/letter.h"
#include "services/browser.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {

void UIMailFollowingLink::Open(std::shared_ptr<ILetter> letter, std::function<void()> on_close) {
  const auto init = [letter = std::move(letter)](UIMailFollowingLink& window) { window.letter = letter; };
  UI::OpenAsync<UIMailFollowingLink>({.init = init, .and_then = std::move(on_close)}).Forget();
}

void UIMailFollowingLink::Start() {
  const Place sheet = Part("club_invite_friends_anchor/club_invite_friends_anim");
  sheet["invitation_title_txt"].Write(letter->GetTitle());
  sheet["invitation_message_txt"].Write(letter->GetText());
  sheet["signature_top_txt"].Write(letter->GetSignature());
  sheet["accept_btn/image/txt"].Write(L::T("Вступить"));
  sheet["refuse_btn/image/txt"].Write(L::T("Отказаться"));
  sheet["accept_btn"].OnPress([this] { Join(); });
  sheet["refuse_btn"].OnPress([this] { Refuse(); });
  Report("open");
}

void UIMailFollowingLink::Join() {
  // A letter without a link, or with an empty one, opens no browser, but the answer is still
  // reported and the window closes.
  if (const std::string link = letter->GetLink().value_or(""); !link.empty()) Browser::Open(link);
  Report("accept");
  CloseSelf();
}

void UIMailFollowingLink::Refuse() {
  Report("refuse");
  CloseSelf();
}

void UIMailFollowingLink::Report(std::string action) const {
  auto event = GameAnalytics::MakeEvent<EventMailAnalytics>();
  event.identifier = letter->GetStatsIdentifier();
  event.action = std::move(action);
  GameAnalytics::Event(event);
}

bool UIMailFollowingLink::OnAndroidBack() {
  // Leaving this way sends neither "accept" nor "refuse", so only "open" is reported.
  CloseSelf();
  return true;
}

void UIMailFollowingLink::OnClose() {
  UIWindowBase::OnClose();
  if (letter) letter->OnRead();  // none when it is closed while it loads
}

}  // namespace game
