// The bases of windows that sell things for coins.
#pragma once

#include <cstdint>
#include <functional>

#include "common/g.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class IInventory;
struct ConfShopItemBase;

class UIExchangeBase : public UIConfigurableBase {
 public:
  static constexpr const char* NAME = "UIExchangeBase";

  enum class PurchaseResult : std::int32_t { NoMoney = 0, AlreadyPurchased = 1, Success = 2 };
  using OnPurchase = std::function<void(const ConfShopItemBase& shop_item, PurchaseResult result)>;

  virtual void Init();
  bool ItemAlreadyPurchased(std::uint32_t item_id) const;
  void CheckPurchase(const ConfShopItemBase& shop_item, const OnPurchase& on_purchase) const;  // spends nothing
  bool DoPurchase(const ConfShopItemBase& shop_item);  // false: nothing was paid, and nothing bought

 protected:
  // The child "price" of a plate or button shows while the item is still to be paid for.
  void ShowPrice(Place plate, const ConfShopItemBase& shop_item) const;

  IInventory* inventory = nullptr;
};

// UIShopBase is an exchange whose configuration is a shop of the kind T.
template <class T>
class UIShopBase : public UIExchangeBase {
 public:
  void Init() override {
    UIExchangeBase::Init();
    shop = GetConf<T>();
    configs = G::self->conf.Get();
  }

  const T* shop = nullptr;
  std::int32_t selected_item_index = -1;

 protected:
  Configs* configs = nullptr;
};

}  // namespace game
