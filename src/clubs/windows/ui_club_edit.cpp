/*
 * Edits the settings of the club that hub holds. Start gives that club to a ClubSettingsPanel,
 * whose club field gathers the changes; OnSave reads it back, sends it through the hub and closes
 * the window on success. Closing in any other way sends nothing.
 */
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

const std::string EDIT_PANEL = "club_transform_pivot/club_transform_anim/";

}  // namespace

void UIClubEdit::Open(UIClubsHub& hub) {
  // The window opens later, so the hub is kept as a Ref, which Start tests before use.
  UI::OpenAsync<UIClubEdit>({.init = [hub = Ref(&hub)](UIClubEdit& window) { window.hub = hub; }}).Forget();
}

void UIClubEdit::Start() {
  Part(EDIT_PANEL + "close_btn").OnPress([this] { CloseSelf(); });
  Part(EDIT_PANEL + "title/text").Write(L::T("Изменить /note the club's settings"));
  Part(EDIT_PANEL + "club_dialog_pivot").Hide();
  Part(EDIT_PANEL + "create_club/title_text").Write(L::T("Название:"));
  if (!hub || !hub->my_club) return CloseSelf();  // expelled meanwhile
  Part(EDIT_PANEL + "create_club/club_name_text").Write(Label::Literal(hub->my_club->name));
  Part(EDIT_PANEL + "create_club")->GetOrAdd<ClubSettingsPanel>().Setup(*hub->my_club, [this](std::string message) {
    ShowFloater(std::move(message));
  });
  Part(EDIT_PANEL + "save_btn/image/txt1").Write(L::T("Сохранить"));
  Part(EDIT_PANEL + "save_btn").OnPress([this] { OnSave().Forget(); });
}

bool UIClubEdit::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIClubEdit::ShowFloater(std::string text) {
  UIClubsHelper::ShowFloatingMessage(Owner(), EDIT_PANEL + "club_dialog_pivot", std::move(text));
}

Task<void> UIClubEdit::OnSave() {
  const Ref self(this);
  if (!hub || !hub->my_club) co_return CloseSelf();
  // Takes a copy, so that further edits in the panel can't alter what is being sent during the
  // wait.
  const ClubInfo club = Part(EDIT_PANEL + "create_club").As<ClubSettingsPanel>().club;
  const bool is_saved = co_await hub->ChangeCurrentClubInfo(club);
  // A failed save leaves the window open, so the player can try again.
  if (is_saved && self) CloseSelf();
}

}  // namespace game
