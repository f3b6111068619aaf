#include "shop/offers/windows/events/ui_x_multiply.h"

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/text.h"
#include "records/battlepass/battle_pass.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/billing/purchase_request.h"
#include "shop/offers.h"
#include "shop/offers/kinds/more_gold_offers.h"
#include "shop/offers/kinds/pack_sale.h"
#include "shop/offers/kinds/special_offer_golden_ticket.h"
#include "ui/place.h"
#include "ui/widgets/continue_button.h"

namespace game {

namespace {

const std::string kBottom = "ui_safe_area/bottom_panel_anim/", kTop = "ui_safe_area/top_panel_anim/",
                  kTime = kTop + "time_counter_anchor/time_counter_anim/time_counter/text";

// The texts are written for paper, and stand on the tint here.
std::string ForTint(const std::string& text) {
  return ReplaceAll(text, "#a9070a", "#ff9c00");
}

}  // namespace

bool UIBattlePassXMultiplyAnnounce::HasSeason() const {
  const std::uint32_t season = OfferAs<SpecialOfferBattlePassXMultiplyAnnounce>().sale_conf().season;
  const BattlePass* const pass = G::self->battle_pass_hub->FindAvailableByProtoId(season);
  return pass && dynamic_cast<SpecialOfferGoldenTicket*>(
                     G::self->special_offers->OfferByProtoId(pass->GetProto()->offer_golden_ticket));
}

void UIBattlePassXMultiplyAnnounce::Fill() {
  ReportOpening(ANALYTICS_UI_NAME);
  if (!HasSeason()) return CloseSelf();
  purchases = BillingGameCallbacks::OnPurchase.Subscribe([this](const PurchaseRequest& request) {
    if (request.IsSuccess() && request.sku == packs.front()->sku) CloseSelf();
  });
  const auto& conf = OfferAs<SpecialOfferBattlePassXMultiplyAnnounce>().sale_conf();
  const Place button = Part(kBottom + "btn_container/green_btn");
  if (special_offer->IsRunning()) {
    SetupBuyButton(button, *packs.front(), [this] { BuyPack(); });
  } else {
    button.WriteInside(L::T("Хорошо"));
    button.OnPress([this] { CloseSelf(); });
  }
  MakeCloseButton(kTop + "close_btn");
  Part(kTop + "title/text").Write(conf.title());
  Part(kBottom + "text_message").Write(ForTint(conf.sub_title()));
  SetupTimer(Part(kTime), conf.timer_format(), Minutes::Always);
  SetupAvatar();
}

void UIBattlePassXMultiplyAnnounce::BuyPack() {
  if (!special_offer->IsRunning()) return;
  ReportButton(std::string(ANALYTICS_UI_NAME) + "." + packs.front()->GetSKUShortName());
  Buy(packs.front());
}

void UIGoldXMultiply::Start() {
  const auto& conf = OfferAs<SpecialOfferGoldXMultiply>().sale_conf();
  ReportOpening(ANALYTICS_UI_NAME);
  if (const Place button = FindPart(kBottom + "continue_btn_anchor/continue_btn")) {
    MakeContinueButton(button, [this] { CloseSelf(); });
  }
  if (FindPart(kTop + "close_btn_anchor/close_btn")) MakeCloseButton(kTop + "close_btn_anchor/close_btn");
  if (const Place button = FindPart(kBottom + "btn_green_anchor/btn_green")) {
    button.WriteInside(L::T("В банк"));
    button.OnPress([this] { ToBank(); });
  }
  Part(kTop + "title/text").Write(conf.title());
  Part(kBottom + "text_message").Write(ForTint(conf.text()));
  SetupTimer(Part(kTime), conf.timer_format(), Minutes::Always);
  SetupAvatar();
}

}  // namespace game
