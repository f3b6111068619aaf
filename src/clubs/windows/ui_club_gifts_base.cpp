/*
 * Sets up the panel that the derived windows share and leads the player to the clubs. Start
 * subscribes to the clubs' API, fills the common texts and then calls AfterStart, where a derived
 * window does its own setup; OnRelease undoes the subscription. Paths given to PanelPart and Text
 * are relative to the panel.
 */
#include "clubs/windows/ui_club_gifts_base.h"

#include <utility>

#include "clubs/clubs_hub.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "records/clubs/settings.h"
#include "ui/place.h"

namespace game {
namespace {

struct Perk {
  const char *container, *text;
};
constexpr Perk PERKS[] = {{"live_container", "Получай жизни"},
                          {"chat_container", "Участвуй в событиях"},
                          {"coin_container", "Бесплатные монеты"}};

}  // namespace

void UIClubGiftsBase::Start() {
  clubs_api = &clubs_hub().api;
  UIClubsHelper::SubscribeUI(*clubs_api);
  PanelPart("close_btn").OnPress([this] { CloseSelf(); });
  for (const char* hidden : {"club_dialog_pivot", "gifts_message", "gifts_message_down"}) PanelPart(hidden).Hide();
  Text("club_join/plate_anchor/plate/text_01", L::T("Вступайте в клуб!"));
  // Find lets a layout leave out a perk's container.
  for (const Perk& perk : PERKS)
    if (const Place container = PanelPart("club_join/plate_anchor/plate").Find(perk.container))
      container["text"].Write(L::T(perk.text));
  // Runs last, so that the derived window finds clubs_api set and the common parts ready.
  AfterStart();
}

void UIClubGiftsBase::OnRelease() {
  // clubs_api points into the hub, so it can't be used once the hub has gone; it is null if Start
  // has not run.
  if (clubs_api && G::self->clubs_hub) UIClubsHelper::UnsubscribeUI(*clubs_api);
  clubs_api = nullptr;
}

bool UIClubGiftsBase::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIClubGiftsBase::JoinClub(std::function<void()> on_close) {
  UIClubsHub::Open({.on_close = std::move(on_close)});
  CloseSelf();
}

void UIClubGiftsBase::ShowRestriction(bool show, std::string text) {
  const Place restriction = PanelPart("club_join/plate_anchor/plate/restriction_container");
  restriction.Show(show);
  restriction["text"].Write(std::move(text));
}

std::string UIClubGiftsBase::TellMinLevel() const {
  return L::T("Доступно с {0} уровня", {conf().default_min_level});
}

void UIClubGiftsBase::ActivateGiftMessage(SceneObject& element) {
  // Reduced to a notice: the pick-up button is hidden and a tap on the background closes it.
  const Place content = UIClubsHelper::OpenGiftMessage(PanelPart(""), element)["gifts_message_anim"];
  content["pick_up_btn"].Hide();
  content["plate_01"].Hide();
  content["plate_02"].Show();
  content["text"].Write(L::T("У тебя максимальное количество жизней"));
  content["background_tap"].OnPress([this] { HideGiftMessage(); });
}

void UIClubGiftsBase::HideGiftMessage() {
  UIClubsHelper::CloseGiftMessages(PanelPart(""));
}

Place UIClubGiftsBase::PanelPart(std::string_view path) {
  // For example, close_btn becomes club_gifts_pivot/club_gifts_anim/close_btn; an empty path gives
  // the panel itself, with no trailing slash.
  return Part("club_gifts_pivot/club_gifts_anim" + (path.empty() ? "" : "/" + std::string(path)));
}
void UIClubGiftsBase::Text(std::string_view path, std::string text) {
  PanelPart(path).Write(std::move(text));
}
ClubsHub& UIClubGiftsBase::clubs_hub() const {
  return *G::self->clubs_hub;
}
const ConfClubs& UIClubGiftsBase::conf() const {
  return clubs_hub().config();
}

}  // namespace game
