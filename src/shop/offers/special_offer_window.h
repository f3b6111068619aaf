// Data that a special offer gives every window that it opens. The window asks the offer for all the rest.
#pragma once

#include <memory>

#include "ui/windows/sells_for_money.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class SpecialOffer;

class UISpecialOfferWindow : public UIWindowBase, public SellsForMoney {
 public:
  // These functions find only the offer's own window: other offers may have windows of the same class.
  static UISpecialOfferWindow* FindOf(const SpecialOffer& offer, const ConfUI& window);
  static void CloseOf(const SpecialOffer& offer, const ConfUI& window);
  virtual void OnSuccessfulPurchase() {}  // of a step, which the window is to show

  // Set by the offer, before the window is set up.
  SpecialOffer* special_offer = nullptr;
  bool is_first_open = false;       // since the offer has begun
  bool is_opened_by_offer = false;  // false: another window has opened it, and set what it needs

 protected:
  template <class Kind>
  Kind& OfferAs() const {
    return dynamic_cast<Kind&>(*special_offer);
  }
  void HoldOthers();  // nothing else comes unasked for as long as the window lives

 private:
  struct OthersWait;
  std::shared_ptr<const OthersWait> others_wait;
};

}  // namespace game
