/*
 * Finds or closes the window that belongs to one offer, and keeps other dialogs back while a
 * window needs it. HoldOthers stores an OthersWait in the window, and the holds last as long as
 * that object does.
 */
#include "shop/offers/special_offer_window.h"

#include "common/g.h"
#include "competitions/derby/derby_helper.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "core/held_flag.h"
#include "events/ui/gvnt_helper.h"
#include "ui/ui.h"
#include "world/idle/game_mode_idle.h"

namespace game {

UISpecialOfferWindow* UISpecialOfferWindow::FindOf(const SpecialOffer& offer, const ConfUI& window) {
  const WindowClass& type = WindowClass::Named(window.ui_class);
  // Windows still loading count too, so a window can be found before it is open.
  for (UISpecialOfferWindow* shown : UI::FindAll<UISpecialOfferWindow>(UI::Loading | UI::Open))
    if (type.IsOf(*shown) && shown->special_offer == &offer) return shown;
  return nullptr;
}

void UISpecialOfferWindow::CloseOf(const SpecialOffer& offer, const ConfUI& window) {
  if (UISpecialOfferWindow* const shown = FindOf(offer, window)) shown->CloseSelf();
}

// Takes the holds when made and gives them back when destroyed, the flags through their HeldFlag
// members.
struct UISpecialOfferWindow::OthersWait {
  explicit OthersWait(GameModeIdle& idle) : idle(&idle), activities(idle.game_activities.hold) {
    idle.HoldSpecialOffers(true);
  }
  ~OthersWait() {
    // The idle mode may be gone before the window.
    if (idle) idle->HoldSpecialOffers(false);
  }
  const Ref<GameModeIdle> idle;
  const HeldFlag activities;
  const HeldFlag tmnts{UITmntHelper::hold_check_fullscreen_dialog};
  const HeldFlag gvnts{UIGvntHelper::hold_check_fullscreen_dialog};
  const HeldFlag derbies{UIDerbyHelper::hold_check_fullscreen_dialog};
};

void UISpecialOfferWindow::HoldOthers() {
  others_wait = std::make_shared<OthersWait>(*G::self->idle_mode);
}

}  // namespace game
