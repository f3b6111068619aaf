#include "clubs/windows/ui_club_edit.h"

#include <utility>

#include "clubs/windows/club_settings_panel.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/canvas/label.h"
#include "ui/ui.h"

namespace game {
namespace {

const std::string kEditPanel = "club_transform_pivot/club_transform_anim/";

}  // namespace

void UIClubEdit::Open(UIClubsHub& hub) {
  UI::OpenAsync<UIClubEdit>([hub = Ref(&hub)](UIClubEdit& window) { window.hub = hub; }).Forget();
}

void UIClubEdit::Start() {
  MakeButton(kEditPanel + "close_btn", [this] { CloseSelf(); });
  ChildText(kEditPanel + "title/text", L::T("Изменить /note the club's settings"));
  GetChild(kEditPanel + "club_dialog_pivot").SetActive(false);
  ChildText(kEditPanel + "create_club/title_text", L::T("Название:"));
  if (!hub || !hub->my_club) return CloseSelf();  // expelled meanwhile
  ChildText(kEditPanel + "create_club/club_name_text", Label::Literal(hub->my_club->name));
  GetChild(kEditPanel + "create_club").GetOrAdd<ClubSettingsPanel>().Setup(*hub->my_club, [this](std::string message) {
    ShowFloater(std::move(message));
  });
  ChildText(kEditPanel + "save_btn/image/txt1", L::T("Сохранить"));
  MakeButton(kEditPanel + "save_btn", [this] { OnSave().Forget(); });
}

bool UIClubEdit::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIClubEdit::ShowFloater(std::string text) {
  UIClubsHelper::ShowFloatingMessage(Owner(), kEditPanel + "club_dialog_pivot", std::move(text));
}

Task<void> UIClubEdit::OnSave() {
  const Ref self(this);
  if (!hub || !hub->my_club) co_return CloseSelf();
  const ClubInfo club = game::GetChild<ClubSettingsPanel>(Owner(), kEditPanel + "create_club").club;
  const bool is_saved = co_await hub->ChangeCurrentClubInfo(club);
  if (is_saved && self) CloseSelf();
}

}  // namespace game
