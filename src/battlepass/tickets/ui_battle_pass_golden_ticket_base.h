// UIBattlePassGoldenTicketBase is the base of the windows that sell a season's golden ticket. They differ in what they
// tell of it; the purchase is the same. The season's special offer sells the ticket, and without one no window opens.
#pragma once

#include <optional>
#include <string>

#include "battlepass/season_window.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "ui/windows/sells_for_money.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class SpecialOfferGoldenTicket;
struct PurchaseRequest;

class UIBattlePassGoldenTicketBase : public UIWindowBase, public UIBattlePassBase, public SellsForMoney {
 public:
  // Analytics names the window in the reports, after the season, and its purchases, after the window.
  struct Analytics {
    const char *window, *purchase;
  };
  struct Row {
    std::string alias;       // of the season in the reports; none: that of its record
    std::string title;       // of the window that advertises it; none: the season's name
    std::string decor_name;  // none: the season's decor
    std::string description =
        "С <b>Королевской картой</b> вы получите возможность заработать и сразу забрать ценные награды";
    std::string last_prize = "Супер-приз!";
    std::string clock_text = "Награды без тайм-аута";
    std::optional<Analytics> report;  // in place of the window's usual names there
  };

  void Start() override;
  void OnClose() override;
  bool OnAndroidBack() override;

  ItemAmount reward;  // for which the player would have to wait; may be empty
  const Row* row = nullptr;

 protected:
  virtual Analytics GetAnalytics() const = 0;
  virtual bool IsAdvert() const { return false; }  // stays until the ticket is bought or the player has enough of it
  virtual void Fill() = 0;
  SpecialOfferGoldenTicket* FindOffer() const;  // or none
  const Row& Texts() const;
  Place PanelPart(std::string_view path);  // of the panel
  std::string GetDecorName() const;

 private:
  std::string GetAnalyticsName() const;
  void SetupBuyButton();
  void Buy();
  void OnBillingPurchase(const PurchaseRequest& request);
  Task<void> CloseAfterClosingUIBillingResult();

  Subscription purchases;
};

}  // namespace game
