/*
 * Fills the window about more medals, whose button either buys the offer's pack or just closes the
 * window. A successful purchase of that pack closes it too, wherever the purchase was started. The
 * code relies on packs having at least one entry.
 */
#include "battlepass/tickets/ui_x_multiply_announce.h"

#include "battlepass/battle_pass_hub.h"
#include "battlepass/tickets/medal_offers.h"
#include "battlepass/tickets/special_offer_golden_ticket.h"
#include "common/g.h"
#include "common/l.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/billing/purchase_request.h"
#include "shop/offers.h"
#include "ui/place.h"

namespace game {

void UIBattlePassXMultiplyAnnounce::Fill() {
  ReportOpening(ANALYTICS_UI_NAME);
  // An offer that can no longer be used closes the window before anything is subscribed or filled.
  if (!special_offer->IsInteractive()) return CloseSelf();
  // The subscription is kept in a member, as the callback uses this and must not outlive the
  // window.
  purchases = BillingGameCallbacks::OnPurchase.Subscribe([this](const PurchaseRequest& request) {
    if (request.IsSuccess() && request.sku == packs.front()->sku) CloseSelf();
  });
  const auto& conf = OfferAs<SpecialOfferBattlePassXMultiplyAnnounce>().sale_conf();
  const Place button = Part(TINT_BOTTOM + "btn_container/green_btn");
  // Players who have the ticket already are only told of the medals.
  if (special_offer->IsRunning() && G::self->special_offers->GetSoldOffer(packs.front())) {
    SetupBuyButton(button, *packs.front(), [this] { BuyPack(); });
  } else {
    button.WriteInside(L::T("Хорошо"));
    button.OnPress([this] { CloseSelf(); });
  }
  MakeCloseButton(TINT_TOP + "close_btn");
  Part(TINT_TOP + "title/text").Write(conf.title());
  Part(TINT_BOTTOM + "text_message").Write(ForTint(conf.sub_title()));
  SetupTimer(Part(TINT_TIME), conf.timer_format(), Minutes::Always);
  SetupAvatar();
}

void UIBattlePassXMultiplyAnnounce::BuyPack() {
  // Asked again at the press, because the offer may have ended while the window stood open.
  if (!special_offer->IsRunning()) return;
  ReportButton(std::string(ANALYTICS_UI_NAME) + "." + packs.front()->GetSKUShortName());
  Buy(packs.front());
}

}  // namespace game
