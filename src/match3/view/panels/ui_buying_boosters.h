// Sells one kind of booster for coins. A player who lacks the coins is led through the bank, and back here.
#pragma once

#include <functional>
#include <memory>

#include "common/settled_items.h"
#include "match3/view/panels/ui_instant_boosters.h"
#include "progression/inventory/item_lists.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class M3Boosters;

class UIBuyingBoosters final : public UIWindowBase, public IBoosterBuying {
 public:
  static constexpr const char* NAME = "UIBuyingBoosters";
  // Gets what was bought in the bank on the way, without the coins that the boosters cost.
  using OnPurchase = std::function<void(const SettledItems& purchases)>;

  // The boosters are those of the board that sells them. on_close is called once, whatever happens: before on_buy, or
  // when the player leaves without.
  static void Open(const M3Booster& booster, M3Boosters& boosters, OnPurchase on_buy,
                   std::function<void()> on_close = {});
  void Init(const M3Booster& booster, M3Boosters& boosters, OnPurchase on_buy, std::function<void()> on_close) override;

  static void ShowPicture(Place panel, const M3Booster& booster);  // on the panel's plate

  void OnBuy();
  void Close();

  void Start() override;
  void OnClose() override;
  bool OnAndroidBack() override;
  void OnBackgroundClick() override { Close(); }

 private:
  class Sale;

  void GiveBack();  // what waits for the player to decide

  std::shared_ptr<Sale> sale;  // none once the player has decided
};

}  // namespace game
