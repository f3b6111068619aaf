#include "shop/offers/windows/ui_special_offer_window.h"

#include "common/g.h"
#include "competitions/derby/ui_derby_helper.h"
#include "competitions/tournaments/ui_tmnt_helper.h"
#include "events/ui/ui_gvnt_helper.h"
#include "world/idle/game_mode_idle.h"

namespace game {

void UISpecialOfferWindow::HoldOthers(bool hold) {
  G::self->idle_mode->HoldSpecialOffers(hold);
  G::self->idle_mode->game_activities.hold = hold;
  UITmntHelper::hold_check_fullscreen_dialog = hold;
  UIGvntHelper::hold_check_fullscreen_dialog = hold;
  UIDerbyHelper::hold_check_fullscreen_dialog = hold;
}

}  // namespace game
