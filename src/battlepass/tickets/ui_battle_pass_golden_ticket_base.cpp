/*
 * Runs a window that sells the golden ticket, from opening to the result of the payment. Start
 * finds the season and the offer, subscribes to purchases, lets the derived window fill itself and
 * sets up the button. The button leads to Buy, which hands the pack to billing; the outcome comes
 * back through the subscription to OnBillingPurchase, which decides whether and how the window
 * closes. The offer is looked up anew at each stage, as it may change while the window is open.
 */
#include "battlepass/tickets/ui_battle_pass_golden_ticket_base.h"

#include "analytics/game_analytics.h"
#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/tickets/special_offer_golden_ticket.h"
#include "common/g.h"
#include "common/l.h"
#include "progression/record_names.h"
#include "shop/billing/billing.h"
#include "shop/billing/billing_configuration.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/billing/purchase_request.h"
#include "shop/offers.h"
#include "shop/offers/offer_prices.h"
#include "shop/shop_windows.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {

Place UIBattlePassGoldenTicketBase::PanelPart(std::string_view path) {
  return Part("panel_anchor/panel_anim/" + std::string(path));
}

void UIBattlePassGoldenTicketBase::Start() {
  // The season has to be found first: the lines below, and the report's name, read conf.
  if (!FindSeason()) return CloseSelf();
  GameAnalytics::Event(GameAnalytics::MakeUIOpenEvent(GetAnalyticsName(), -1));
  purchases = BillingGameCallbacks::OnPurchase.Subscribe(
      [this](const PurchaseRequest& request) { OnBillingPurchase(request); });
  G::self->special_offers->Check(true);
  if (!FindOffer()) return CloseSelf();

  PanelPart("close_btn").OnPress([this] { CloseSelf(); });
  PanelPart("info_btn").Show(!conf->guide_golden_ticket_ui.ui_class.empty());
  PanelPart("info_btn").OnPress([this] { battle_pass->OpenGuideGoldenTicketUI(); });
  Fill();
  SetupBuyButton();
}

SpecialOfferGoldenTicket* UIBattlePassGoldenTicketBase::FindOffer() const {
  // The cast gives null both when there is no such offer and when the offer is of another kind.
  return dynamic_cast<SpecialOfferGoldenTicket*>(G::self->special_offers->OfferByProtoId(conf->offer_golden_ticket));
}

const UIBattlePassGoldenTicketBase::Row& UIBattlePassGoldenTicketBase::Texts() const {
  // The static row outlives the call, so callers get a valid reference even when row is null.
  static const Row usual;
  return row ? *row : usual;
}

void UIBattlePassGoldenTicketBase::OnClose() {
  // The subscription holds this, so it is dropped before the base closes the window.
  purchases = {};
  UIWindowBase::OnClose();
}

bool UIBattlePassGoldenTicketBase::OnAndroidBack() {
  CloseSelf();
  return true;
}

std::string UIBattlePassGoldenTicketBase::GetAnalyticsName() const {
  const std::string season = Texts().alias.empty() ? ShortAlias(conf->id) : Texts().alias;
  return season + Texts().report.value_or(GetAnalytics()).window;
}

std::string UIBattlePassGoldenTicketBase::GetDecorName() const {
  // The row's own name wins, then the season's texts, then the name of the decor itself.
  if (!Texts().decor_name.empty()) return L::T(Texts().decor_name);
  const auto* texts = battle_pass->GetTexts();
  const std::string own = texts ? texts->golden_ticket_reward() : "";
  return own.empty() ? battle_pass->GetDecorName() : own;
}

void UIBattlePassGoldenTicketBase::SetupBuyButton() {
  const Place button = PanelPart("btn_green");
  const SpecialOfferGoldenTicket& offer = *FindOffer();
  // Without a running offer or its pack the button only closes the window. The choice is made
  // once, here, which is why Buy checks the offer again.
  const OfferPtr pack = offer.IsRunning() ? offer.pack_offer() : nullptr;
  const bool is_running = pack != nullptr;
  button["image/text"].Write(is_running ? UIMarketingHelper::GetButtonTextFromOffer(*pack) : L::T("Хорошо"));
  button.OnPress([this, is_running] { is_running ? Buy() : CloseSelf(); });
}

void UIBattlePassGoldenTicketBase::Buy() {
  // The season may have ended since the window was opened; then nothing is bought.
  if (battle_pass->GoToEnding()) return CloseSelf();
  Billing& billing = *G::self->billing;
  const BillingAvailability availability = BillingConfiguration::CheckAvailability(billing);
  if (availability != BillingAvailability::Available)
    return TellThatNothingIsSold(availability, &Owner(), [window = Ref(this)] {
      if (window) window->CloseSelfImmediately();  // hidden, it could not play its closing
    });
  const SpecialOfferGoldenTicket* offer = FindOffer();
  const OfferPtr pack = offer && offer->IsRunning() ? offer->pack_offer() : nullptr;
  if (!pack) return;
  // Hiding waits until a pack is certain, so the early return above leaves the window visible.
  if (!IsAdvert()) anims->HideUI();
  const std::string purchase = Texts().report.value_or(GetAnalytics()).purchase;
  // With alias "s7", window "_promo", purchase "_buy_" and short SKU name "gold" the report reads
  // "s7_promo_buy_gold".
  const std::string button = GetAnalyticsName() + purchase + pack->GetSKUShortName();
  GameAnalytics::Event(GameAnalytics::MakeButtonPressedEvent(button, -1));
  billing.Purchase(*pack);
}

// However it has ended: the player is told, and then the window has served its turn.
void UIBattlePassGoldenTicketBase::OnBillingPurchase(const PurchaseRequest& request) {
  const SpecialOfferGoldenTicket* const offer = FindOffer();
  const OfferPtr pack = offer ? offer->pack_offer() : nullptr;
  // An earlier payment may come meanwhile; a failure may name no product.
  if (pack && !request.sku.empty() && pack->sku != request.sku) return;
  // An advert closes only on success, so after a failure the player can try again.
  if (!IsAdvert())
    StartRoutine(CloseAfterClosingUIBillingResult());
  else if (request.IsSuccess())
    CloseSelf();
}

Task<void> UIBattlePassGoldenTicketBase::CloseAfterClosingUIBillingResult() {
  // The result may not be on screen yet. Without this first wait the second would pass at once and
  // the window would close too early.
  co_await Until{[] { return PurchaseIsShown(UI::Open); }};
  co_await Until{[] { return !PurchaseIsShown(UI::Open); }};
  CloseSelfImmediately();
}

}  // namespace game
