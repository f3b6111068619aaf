// UIBaseBank is what the banks share: packs and heaps of coins in numbered slots, what running offers add to them, and
// the start of a purchase. The window of the result closes the bank.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/owned.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "records/analytics/window_kinds_enums.h"
#include "records/offers/base_enums.h"
#include "shop/billing/billing_configuration.h"
#include "shop/billing/purchase_request.h"
#include "ui/windows/sells_for_money.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class SpecialOffer;
class SpecialOfferGiftForPayment;
class UIOfferWidget;

// Marks a slot at the left edge, whose tooltip leans to the right.
class UILeftSlot final : public Component {
 public:
  static constexpr const char* NAME = "left_slot";
  static void Fields(auto&) {}
};

class UIBaseBank : public UIWindowBase, public SellsForMoney {
 public:
  enum class Mark : std::int32_t { NONE = 0, PLAYERS_CHOICE = 1, BEST_PRICE = 2, BEST_VALUE = 3 };

  static constexpr const char* ANALYTICS_BUTTON_BUY_NAME = "bank.{0}";
  static constexpr float SHOW_SALE_MARK_DELAY = 0.1f;

  // Hides the caller's window and tells the player; the action follows when they have read it.
  static void HandleUnavailableBilling(BillingAvailability status, SceneObject* window,
                                       std::function<void()> close_action);

  void RefreshContent();
  void BuyPack(const OfferPtr& offer, bool from_widget);
  void SetupPurchaseButton(Place button, const OfferPtr& offer);
  void RemindAboutActiveSpecialOffer();  // to a payer: the window of one personal offer

  void OnCreated() override;
  void Start() override;
  void Update() override;
  void OnClose() override;
  bool OnAndroidBack() override;

  // Whoever opens the window sets what follows.
  EnumWndType source_from_which_opened = EnumWndType::None;
  std::optional<OfferList> priority_offers;    // these first, and all by their price; none: as the store has them
  PurchaseFlowCallback OnPurchaseFlowSuccess;  // when the player has seen the goods
  std::function<void()> OnPurchaseFlowCancel;  // when it closes and nothing was bought

 protected:
  struct SlotTable {
    std::vector<int> paths;        // the slots' numbers in the layout, as they are shown
    std::vector<int> offer_index;  // which offer each filled slot sells
    std::vector<Mark> marks;       // by position; may be fewer
  };

  OfferList SelectOffers(EnumBillingGoodsGroup group) const;

  virtual const char* GetMonitoringOfferStrid() const = 0;
  virtual const char* GetSlotRootName() const = 0;
  virtual void DoStart() = 0;  // sets the tables
  virtual void AfterStart() {}
  virtual void UpdateOfferWidgetPosition() {}

  bool UseOldFillPattern() const { return ab_group < 1; }
  Place GetSlot(int number);
  SceneObject& GetSlotAnchor(int number);
  static SpecialOffer* FindRunningOffer(EnumSpecialOfferGroup group);
  Task<void> ShowSaleMark(Ref<SceneObject> tag, float delay);

  SlotTable pack_slots, coin_slots;
  bool can_add_gold_ticket = false;  // the ticket has a place of its own, and takes no pack's
  Ref<EntityRoot> golden_ticket_plate;
  Owned<UIOfferWidget> offer_widget;
  float show_sale_mark_delay = 0.2f;

 private:
  static constexpr const char* GIFT_TOOLTIP = "gift_for_payment_tooltip";

  using Filler = void (UIBaseBank::*)(Place slot, const OfferPtr& offer, Mark mark);
  struct AdditionalReward;

  // Slots: ui_base_bank_slots.cpp
  OfferList Sorter(OfferList offers) const;
  void SetupSlots(const OfferList& offers, const SlotTable& table, Filler fill, int offset);
  void FillSlotPack(Place slot, const OfferPtr& offer, Mark mark);
  void FillSlotCoin(Place slot, const OfferPtr& offer, Mark mark);
  static bool HasBonusCoins(const Offer& offer);
  static void SetupCrossedText(Place slot, const Offer& offer, const Offer& shown);
  static void SetupMark(Place slot, Mark mark, const Offer& offer);
  bool SetupSlotGoldenTicket();
  void RemoveGoldenTicketPlate();
  void SetupBlackFridaySpecialOfferTimer();
  void SetupGoldXMultiplySpecialOfferTimer();
  SceneObject* SetupSaleTimer(const SpecialOffer& sale, const std::string& bank_timer);

  // Tags show what offers add to a slot: ui_base_bank_tags.cpp
  void SetupTags(Place slot, const OfferPtr& offer);
  static std::vector<SpecialOffer*> GetRelevantSpecialOffersByCompactTag(Place container, const Offer& offer);
  static void HideStandardTags(Place slot);
  static void HideCompactTags(Place slot);
  bool ShowTag(Place parent, const AdditionalReward& reward, const OfferPtr& offer, bool is_compact);
  void SetupTag(Place tag, SpecialOffer& so, const OfferPtr& offer);
  void SetupSpecialOfferExtraIcon(SceneObject& slot, const OfferPtr& offer);
  void RefreshSpecialOfferExtraIcons(Place slot, SpecialOffer& special_offer, const OfferPtr& offer);
  Task<void> ShowTooltipForGiftForPayment(const SpecialOfferGiftForPayment* gift, Ref<SceneObject> target,
                                          OfferPtr offer, Ref<SceneObject> slot);

  void SetupOfferWidgets();
  SpecialOffer& GetMonitoringOffer();
  void SendExtraPurchaseAnalyticsEvent(const PurchaseRequest& request);
  void PassExtraPurchaseFlowDelegates(const PurchaseRequest& request);
  static bool IsBlackFriday();
  static bool TryRemindAboutSpecialOffer(EnumSpecialOfferGroup group);

  Place slot_root;
  std::int32_t ab_group = -1;
  EnumWndType loc_source_from_which_opened = EnumWndType::None;  // of the purchase under way
  bool purchase_flow_success = false;
  bool is_refill = false;                // the opening is over, and tags don't wait for it
  Owned<SpecialOffer> monitoring_offer;  // only reports
  bool is_outdated = false;              // offers have begun or ended since it was filled
  Subscription on_purchase, on_offers_refreshed;
};

}  // namespace game
