/*
 * Runs the life of a bank window and its purchases. OnCreated finds the slots, and Start checks
 * billing, lets the subclass set its tables, fills the slots and subscribes to changes of offers,
 * which Update picks up. A purchase goes from BuyPack through billing to a result handler, which
 * reports it and passes on the success callback. The flag set there decides whether OnClose calls
 * the cancel callback.
 */
#include "shop/bank/ui_base_bank.h"

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "records/analytics/shop_events.h"
#include "records/offers/base.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "shop/bank/ui_offer_widget.h"
#include "shop/billing/billing.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/offers.h"
#include "shop/stock_counter.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/ui_extensions.h"

namespace game {

void UIBaseBank::OnCreated() {
  // The golden ticket and the offer widget are both looked up under slot_root, so it has to be set
  // before either.
  slot_root = Part(GetSlotRootName());
  SetupSlotGoldenTicket();
}

void UIBaseBank::Start() {
  SetupOfferWidgets();
  // DoStart chooses its tables by this group through UseOldFillPattern. Left at -1, it would count
  // as the old pattern.
  ab_group = G::self->ab_testing->GetGroupFromConf("@ab_tests/bank_ui_fill");
  const BillingAvailability status = BillingConfiguration::CheckAvailability(*G::self->billing);
  if (status != BillingAvailability::Available) {
    // Returning here leaves the tables empty and the offers unsubscribed. The bank is hidden and
    // closes together with the notice.
    return HandleUnavailableBilling(status, &Owner(), [bank = Ref(this)] {
      if (bank) bank->CloseSelfImmediately();  // hidden, it could not play its closing
    });
  }
  if (source_from_which_opened == EnumWndType::UIM3LossBuyMoves)
    GameAnalytics::Event(GameAnalytics::MakeProtractedFailEvent(EnumProtractedFailWndType::UIBank, 0));
  // The tables must be set before RefreshContent, which shows no slot that they don't list.
  DoStart();

  const Place top = Part("ui_safe_area/top_panel_anchor/top_panel_anim");
  top["backwards_btn_anchor/backwards_btn_anim/backwards_btn"].OnPress([this] { CloseSelf(); });
  top["title_anchor/title_anim/title/text"].Write(L::T("Банк"));
  UIExtensions::SetupMoneyCounter(top["coins_counter_anchor/coins_counter_anim/coins_counter_bank/plate"]);
  RefreshContent();
  on_offers_refreshed = G::self->special_offers->SubscribeToRefresh([this] { is_outdated = true; });
  GetMonitoringOffer().MonitoringTrackImpression();
  AfterStart();
}

// Update follows the offers a frame later than they change: a press on one of the bank's buttons may have changed them.
void UIBaseBank::Update() {
  // The flag is cleared before the work, so a change of offers during the refill leads to another
  // one in the next frame.
  if (!std::exchange(is_outdated, false)) return;
  // It stays true from now on: SetupSlots first clears what earlier offers added, and ShowSaleMark
  // no longer waits.
  is_refill = true;
  if (const Place tooltip = FindPart(GIFT_TOOLTIP)) tooltip.Hide();  // its gift may be over
  RefreshContent();
  if (offer_widget) UpdateOfferWidgetPosition();
}

void UIBaseBank::OnClose() {
  if (OnPurchaseFlowCancel && !purchase_flow_success) OnPurchaseFlowCancel();
  UIWindowBase::OnClose();
}

bool UIBaseBank::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIBaseBank::HandleUnavailableBilling(BillingAvailability status, SceneObject* window,
                                          std::function<void()> close_action) {
  if (window) window->SetActive(false);
  UIMaintenance& notice =
      status == BillingAvailability::NoInternet
          ? UIMaintenance::Show(L::T("Нет сети!"),
                                L::T("Невозможно совершить покупку. Пожалуйста, проверь подключение к интернету."),
                                L::T("Ой! Кажется, что-то сломалось!"), nullptr, "", true)
          : UIMaintenance::Show(L::T("Загрузка..."),
                                L::T("Идёт соединение с платёжной системой. Через пару минут всё заработает."),
                                L::T("Терпение, дорогая!"), nullptr, "", true);
  notice.AddCloseCb(std::move(close_action));
}

void UIBaseBank::SetupOfferWidgets() {
  // The widget is made once, and later calls only update it. A layout without "plate_offer" gets
  // none, so offer_widget may stay null.
  if (!offer_widget) {
    const Place place = slot_root.Find("plate_offer");
    if (!place) return;
    place->SetSiblingIndex(0);
    offer_widget = std::make_unique<UIOfferWidget>(
        place, [this](const OfferPtr& offer) { BuyPack(offer, true); }, [this] { UpdateOfferWidgetPosition(); });
  }
  offer_widget->Update();
}

// Buying

void UIBaseBank::SetupPurchaseButton(Place button, const OfferPtr& offer) {
  button["image/text"].Write(offer->local_price);
  // The button may belong to another window, such as the sale info, that is still open when the
  // bank has gone. Hence the Ref instead of a bare this.
  button.OnPress([bank = Ref(this), offer] {
    if (bank) bank->BuyPack(offer, false);
  });
}

void UIBaseBank::BuyPack(const OfferPtr& offer, bool from_widget) {
  const OfferPtr pack = offer;  // the widget that holds it may be built anew meanwhile
  const std::string name = Format(ANALYTICS_BUTTON_BUY_NAME, {pack->GetSKUShortName()});
  GameAnalytics::Event(GameAnalytics::MakeButtonPressedEvent(name, -1));
  GetMonitoringOffer().MonitoringTrackClickAction(name);
  G::self->special_offers->MonitoringClickAutoTrackingDisable();
  if (source_from_which_opened == EnumWndType::UIM3LossBuyMoves)
    GameAnalytics::Event(GameAnalytics::MakeProtractedFailEvent(EnumProtractedFailWndType::UIPurchaseConfirmation, 0));
  // Set before the purchase starts, because SendExtraPurchaseAnalyticsEvent reads it when the
  // result arrives.
  loc_source_from_which_opened = from_widget ? EnumWndType::UIBankWidget : EnumWndType::None;
  if (from_widget) offer_widget->SendStats(UIBankWidgetAction::Click);

  // Another payment may come meanwhile, and a second tap is refused while the first goes on.
  const auto on_result = [this, sku = pack->sku](const PurchaseRequest& request) {
    // A result for another sku, or a refusal as busy, leaves the subscription in place to wait for
    // the real answer. Any other result ends it, and a failed one does nothing more, so the player
    // can try again.
    if (request.sku != sku || request.result == EnumBillingPaymentResult::ERR_BUSY) return;
    on_purchase.Leave();
    if (!request.IsSuccess()) return;
    SendExtraPurchaseAnalyticsEvent(request);
    PassExtraPurchaseFlowDelegates(request);
  };
  // While billing is busy the present subscription is kept, since a new one would replace that of
  // the purchase under way. Subscribing comes before Purchase, so that a result given during the
  // call isn't missed.
  if (!G::self->billing->IsBusy()) on_purchase = BillingGameCallbacks::OnPurchase.Subscribe(on_result);
  G::self->billing->Purchase(*pack);
  G::self->special_offers->MonitoringClickAutoTrackingEnable();
}

void UIBaseBank::SendExtraPurchaseAnalyticsEvent(const PurchaseRequest& request) {
  GetMonitoringOffer().AnalyticsPurchaseEvent(request, 0);
  if (source_from_which_opened == EnumWndType::UIM3LossBuyMoves) {
    auto event = GameAnalytics::MakeProtractedFailEvent(EnumProtractedFailWndType::UIPurchase, 0);
    event.sku = request.offer->sku;
    GameAnalytics::Event(std::move(event));
  }
  if (loc_source_from_which_opened == EnumWndType::UIBankWidget) offer_widget->SendStats(UIBankWidgetAction::Purchase);
  SetupOfferWidgets();
}

void UIBaseBank::PassExtraPurchaseFlowDelegates(const PurchaseRequest& request) {
  // Set even without a success callback, so that OnClose doesn't report a finished purchase as
  // cancelled.
  purchase_flow_success = true;
  if (OnPurchaseFlowSuccess) BillingGameExtensions::SetPurchaseFlowCompletionCallback(request, OnPurchaseFlowSuccess);
}

SpecialOffer& UIBaseBank::GetMonitoringOffer() {
  if (!monitoring_offer) {
    monitoring_offer =
        std::make_unique<SpecialOffer>(SettingsOf<ConfSpecialOffer>(*G::self->conf, GetMonitoringOfferStrid()));
  }
  return *monitoring_offer;
}

// Special offers

void UIBaseBank::RemindAboutActiveSpecialOffer() {
  const Billing& billing = *G::self->billing;
  if (billing.user.rfm->GetTotalPaymentsCount() == 0 || IsBlackFriday()) return;
  if (BillingConfiguration::CheckAvailability(billing) != BillingAvailability::Available) return;
  using enum EnumSpecialOfferGroup;
  // The order is the priority: the first group with an interactive offer opens its window and ends
  // the search, so the player sees one reminder at most.
  for (const EnumSpecialOfferGroup group : {DolphinCheckUp, ThreeSteps, DecreasingBonus, GiftsForPay, SuperWhale})
    if (TryRemindAboutSpecialOffer(group)) return;
}

bool UIBaseBank::TryRemindAboutSpecialOffer(EnumSpecialOfferGroup group) {
  SpecialOffer* const offer = G::self->special_offers->ActiveOfferFromGroup(group);
  if (!offer || !offer->IsInteractive()) return false;
  offer->OnHUDIconClick(false);
  return true;
}

bool UIBaseBank::IsBlackFriday() {
  const SpecialOffersManager& offers = *G::self->special_offers;
  return offers.ActiveOfferFromGroup(EnumSpecialOfferGroup::BlackFriday) ||
         offers.ActiveOfferFromGroup(EnumSpecialOfferGroup::BlackFridayWithDressGift);
}

SpecialOffer* UIBaseBank::FindRunningOffer(EnumSpecialOfferGroup group) {
  SpecialOffer* const offer = G::self->special_offers->ActiveOfferFromGroup(group);
  return offer && offer->IsRunning() ? offer : nullptr;
}

}  // namespace game
