/*
 * Shows the player's own club and lets them change or leave it. Start fills the page from the club
 * that ui_hub holds; OnChange passes that hub to UIClubEdit, while OnLeave asks it what leaving
 * would mean and has UIClubExit put the question. Both handlers test ui_hub first, as the clubs
 * window may have gone since.
 */
#include "clubs/windows/ui_club_about_mine.h"

#include "clubs/clubs_hub.h"
#include "clubs/windows/ui_club_edit.h"
#include "clubs/windows/ui_club_exit.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "common/l.h"
#include "ui/ui.h"

namespace game {
namespace {

const std::string MY_PAGE = "club_about_pivot/club_about_anim/";

}  // namespace

void UIClubAboutMine::Open(UIClubsHub& hub) {
  // Without a club in the hub nothing opens.
  if (hub.my_club) UI::OpenSync<UIClubAboutMine>().ui_hub = &hub;
}

void UIClubAboutMine::Start() {
  if (!ui_hub || !ui_hub->my_club) return CloseSelf();  // expelled meanwhile
  const ClubInfo& club = *ui_hub->my_club;
  Part(MY_PAGE + "close_btn").OnPress([this] { CloseSelf(); });
  Part(MY_PAGE + "title/text").Write(L::T("О клубе"));
  UIClubsHelper::FillFacts(
      Part("club_about_pivot/club_about_anim"), ui_hub->conf(), club,
      {.level = "level/total_score", .total = "total_score/total_score", .help = "help/total_score"});
  Part(MY_PAGE + "btn_container/green_btn/image/text").Write(L::T("Изменить"));
  Part(MY_PAGE + "btn_container/green_btn").OnPress([this] { OnChange(); });
  Part(MY_PAGE + "btn_container/green_btn").Show(ui_hub->is_owner());
  Part(MY_PAGE + "btn_container/red_btn/image/text").Write(L::T("Покинуть"));
  Part(MY_PAGE + "btn_container/red_btn").OnPress([this] { OnLeave().Forget(); });
}

bool UIClubAboutMine::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIClubAboutMine::OnChange() {
  if (ui_hub) UIClubEdit::Open(*ui_hub);
  CloseSelf();
}

Task<void> UIClubAboutMine::OnLeave() {
  const Ref self(this);
  if (!ui_hub) co_return;
  const Poly<ClubLeaveConfirm> confirm = co_await ui_hub->TryLeaveCurrentClub();
  // The page or the hub may have gone during the wait; an empty confirm ends it with no question.
  if (!confirm || !self || !ui_hub) co_return;
  // Copies the refs and confirm, because the answer comes after this coroutine has ended. The hub
  // is told to leave even if this page has closed by then.
  const auto leave = [self, hub = ui_hub, confirm] {
    if (hub) hub->LeaveCurrentClubConfirm(confirm).Forget();
    if (self) self->CloseSelf();
  };
  UIClubExit::Show(QuestionBeforeLeaving(*confirm), leave, nullptr);
}

// A change of owner or the closing of the club puts its warning before the question; any other
// kind of confirm adds none.
std::string UIClubAboutMine::QuestionBeforeLeaving(const ClubLeaveConfirm& confirm) {
  std::string prefix;
  if (const auto* transfer = dynamic_cast<const ClubLeaveConfirm_TransferOwnership*>(&confirm))
    prefix = L::T("Владение клубом перейдет участнику <color=#628104>\"{0}\"</color>.",
                  {UIClubsHelper::MemberName(transfer->next_name)});
  if (dynamic_cast<const ClubLeaveConfirm_WillClose*>(&confirm))
    prefix += L::T("Вы единственный член клуба и если вы покинете клуб, он будет удален.");
  return prefix + " " + L::T("Вы действительно желаете покинуть клуб?");
}

}  // namespace game
