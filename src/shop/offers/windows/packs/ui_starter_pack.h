// Windows that sell a single pack beside a character who offers it.
#pragma once

#include <string_view>

#include "common/settled_items.h"
#include "shop/offers/offer_window.h"
#include "ui/place.h"

namespace game {

class UIBaseStarterPack : public UIPackWindow {
 protected:
  Place PanelPart(std::string_view path);
  void FillPanel(std::string_view title_path);
  SettledItems GetGoods() const;  // all but the coins, which stand apart
  void BuyPack() { Buy(packs.front()); }
  void OnClickBuyPack();
};

// UIStarterPack shows the coins and three more rewards.
class UIStarterPack final : public UIBaseStarterPack {
 public:
  static constexpr const char* NAME = "UIStarterPack";

 private:
  void Fill() override;
};

// UIStarterPackExt shows all rewards of the pack, its old price, and how long it is offered.
class UIStarterPackExt final : public UIBaseStarterPack {
 public:
  enum class Look { FirstPresent, SecondPresent, CheckUp };
  struct Row {
    Look look;
    const char* title = "title/text";
  };

  const Row* row = nullptr;

 private:
  void Fill() override;
  PackRewards::Paths GetNamesPaths() const;
  void FillCard();
  void FillRewards();
  void ShowPresent();
};

}  // namespace game
