// Packs side by side, in the usual layout or in a themed one. Those have their parts in places of their own.
#pragma once

#include <string>

#include "shop/offers/offer_window.h"
#include "ui/place.h"

namespace game {

class UIStarterTwoBase final : public UIPackWindow {
 public:
  struct Row {
    std::string title, sub_title;
    std::string root;  // of the plates; empty: the window
    std::string avatar = "texture_render/pivot";
    std::string timer = "message_text";  // below the root
    std::string close_btn = "ui_safe_area/top_panel_anchor/top_panel_anim/close_btn";
    std::string report = {};  // the window's name for the statistics; empty: after the offer
    bool is_flat = false;     // a plate has its parts at its top
  };

  // "@marketing/offer/gvnt/easter23_sale/minnow" gives "easter23_sale".
  static std::string BuildAnalyticsSOName(std::string strid);

  const Row* row = nullptr;

 private:
  void Fill() override;
  void FillPack(Place root, const OfferPtr& pack, std::size_t number);
  void BuyPack(const OfferPtr& pack);
  std::string GetAnalyticsUIName() const;
};

void RegisterStarterTwo();

}  // namespace game
