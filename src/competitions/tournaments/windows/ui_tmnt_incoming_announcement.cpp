#include "competitions/tournaments/windows/ui_tmnt_incoming_announcement.h"

#include "clubs/club_windows.h"
#include "common/g.h"
#include "common/l.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "ui/players/ui_helper.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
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
  UI::OpenAsync<UITmntIncomingAnnouncement>([tmnt_info](UITmntIncomingAnnouncement& window) {
    window.tmnt_info = tmnt_info;
  }).Forget();
}

void UITmntIncomingAnnouncement::Start() {
  SceneObject& panel = GetChild(PANEL);
  MakeButton(game::GetChild(panel, "close_btn"), [this] { CloseSelf(); });
  UIExtensions::ChildText(panel, "title/text", UITmntHelper::GetHumanName(tmnt_info));
  UIExtensions::ChildText(panel, "message_text",
                          L::T("Конкурс скоро начнется. Не упусти возможность получить отличные призы."));
  UIExtensions::ChildText(panel, "green_btn/image/image/text", L::T("Вступить"));
  MakeButton(game::GetChild(panel, "green_btn"), [this] { OnJoin(); });
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(game::GetChild(panel, "time_counter/text"));
  timer.Init([info = tmnt_info] { return G::self->tmnt_hub->SecondsToStart(info, G::time_stamp()); });
  timer.on_time_run_out = [&timer] {
    timer.SetEnabled(false);
    UIExtensions::SetText(&timer.Owner(), "");
  };
  for (const Picture& picture : PICTURES) {
    SceneObject& illustration = game::GetChild(panel, picture.name);
    UIExtensions::ChildText(illustration, "panel_txt/panel/text", L::T("Вступайте в клуб, чтобы участвовать!"));
    illustration.SetActive(picture.type == tmnt_info.type);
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
