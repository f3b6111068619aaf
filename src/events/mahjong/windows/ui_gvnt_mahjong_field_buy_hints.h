// UIGvntMahjongFieldBuyHints sells hints for a mahjong level. A player with too little money is led through the bank
// and back.
#pragma once

#include <functional>

#include "common/settled_items.h"
#include "records/events/mahjong_field_enums.h"
#include "ui/windows/ui_window_base.h"

namespace game {

struct ConfShopMahjongHint;
struct ConfShopOffer;

class UIGvntMahjongFieldBuyHints final : public UISafeWindowBase {
 public:
  static constexpr const char* NAME = "UIGvntMahjongFieldBuyHints";
  using Purchases = SettledItems;

  // Deal describes what is on sale, for as long as a pair can be taken. `on_buy` is told what was bought, the money
  // that the bank gave included.
  struct Deal {
    EnumMahjongFieldTag field;
    const ConfShopMahjongHint* shop;
    std::function<bool()> is_of_use;
    std::function<void(const Purchases&)> on_buy;
  };
  static void Open(Deal deal);                                             // nothing when the shop sells none
  static const ConfShopOffer* FindOffer(const ConfShopMahjongHint& shop);  // whose hints are still there

  void SafeStart() override;
  void SafeUpdate() override;
  bool OnAndroidBack() override;

  Deal deal{};

 private:
  static bool TryBuy(const Deal& deal, Purchases purchases);
  static void OpenBank(const Deal& deal);
};

}  // namespace game
