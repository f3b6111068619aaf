/*
 * Builds the window that announces a tournament ahead of its start. Open passes a copy of the info
 * through the init callback, and Start reads it for the title, the countdown and the picture. The
 * join button closes the window and opens the clubs.
 */
#include "competitions/tournaments/windows/ui_tmnt_incoming_announcement.h"

#include "clubs/club_windows.h"
#include "common/g.h"
#include "common/l.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "ui/place.h"
#include "ui/players/ui_helper.h"
#include "ui/ui.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

constexpr const char* PANEL = "object_pivot/object_anim";

struct Picture {
  EnumTmntType type;
  const char* name;
};
constexpr Picture PICTURES[] = {{EnumTmntType::Chest, "illustration_club_cache"},
                                {EnumTmntType::Clubs, "illustration"},
                                {EnumTmntType::BakeryMarathon, "illustration_bakery_marathon"}};

}  // namespace

void UITmntIncomingAnnouncement::Open(const TmntInfo& tmnt_info) {
  // The window opens asynchronously, so the info is captured by value: the caller's object may be
  // gone when the callback runs.
  UI::OpenAsync<UITmntIncomingAnnouncement>({.init = [tmnt_info](UITmntIncomingAnnouncement& window) {
    window.tmnt_info = tmnt_info;
  }}).Forget();
}

void UITmntIncomingAnnouncement::Start() {
  const Place panel = Part(PANEL);
  panel["close_btn"].OnPress([this] { CloseSelf(); });
  panel["title/text"].Write(UITmntHelper::GetHumanName(tmnt_info));
  panel["message_text"].Write(L::T("Конкурс скоро начнется. Не упусти возможность получить отличные призы."));
  panel["green_btn/image/image/text"].Write(L::T("Вступить"));
  panel["green_btn"].OnPress([this] { OnJoin(); });
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(panel["time_counter/text"]);
  timer.Init([info = tmnt_info] { return G::self->tmnt_hub->SecondsToStart(info, G::time_stamp()); });
  // The timer is disabled before its text is emptied, so that it doesn't write a new time over the
  // blank.
  timer.on_time_run_out = [&timer] {
    timer.SetEnabled(false);
    Place(timer.Owner()).Write("");
  };
  for (const Picture& picture : PICTURES) {
    const Place illustration = panel[picture.name];
    illustration["panel_txt/panel/text"].Write(L::T("Вступайте в клуб, чтобы участвовать!"));
    // The types in PICTURES differ, so at most one picture shows; for a type that isn't listed all
    // of them are hidden.
    illustration.Show(picture.type == tmnt_info.type);
  }
}

void UITmntIncomingAnnouncement::OnJoin() {
  CloseSelf();
  OpenClubs(true);
}

bool UITmntIncomingAnnouncement::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
