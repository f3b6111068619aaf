/*
 * Closes the window of a given offer, and holds back or releases other offers and dialogs in one
 * call.
 */
#include "shop/offers/windows/ui_special_offer_window.h"

#include "common/g.h"
#include "competitions/derby/ui_derby_helper.h"
#include "competitions/tournaments/ui_tmnt_helper.h"
#include "events/ui/ui_gvnt_helper.h"
#include "ui/ui.h"
#include "world/idle/game_mode_idle.h"

namespace game {

void UISpecialOfferWindow::CloseOf(const SpecialOffer& offer, const ConfUI& window) {
  const WindowClass& type = WindowClass::Named(window.ui_class);
  // Windows still loading are searched too, and the search stops at the first match.
  for (UISpecialOfferWindow* shown : UI::FindAll<UISpecialOfferWindow>(UI::Loading | UI::Open))
    if (type.IsOf(*shown) && shown->special_offer == &offer) return shown->CloseSelf();
}

// The flags are assigned, not counted: after two holds, a single release clears them.
void UISpecialOfferWindow::HoldOthers(bool hold) {
  G::self->idle_mode->HoldSpecialOffers(hold);
  G::self->idle_mode->game_activities.hold = hold;
  UITmntHelper::hold_check_fullscreen_dialog = hold;
  UIGvntHelper::hold_check_fullscreen_dialog = hold;
  UIDerbyHelper::hold_check_fullscreen_dialog = hold;
}

}  // namespace game
