#include "battlepass/battle_pass_card.h"

#include "battlepass/battle_pass_analytics.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_helper.h"
#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/offers.h"
#include "ui/ui_extensions.h"

namespace game {

UIBattlePassCard::UIBattlePassCard(SceneObject& root, BattlePass* battle_pass, std::function<void()> onBuy)
    : root(root), battle_pass(battle_pass), onBuy(std::move(onBuy)) {
  const ProtoTicket* const ticket = battle_pass ? BattlePassExtensions::FindTicket(*battle_pass->GetProto()) : nullptr;
  const bool is_offered = ticket && !UIBattlePassHelper::HasVip(*battle_pass);
  root.SetActive(is_offered);
  if (!is_offered) return;
  Fill(*ticket);
  purchases = BillingGameCallbacks::OnPurchase.Subscribe(
      [this](const PurchaseRequest& request) { OnBillingPurchase(request); });
}

void UIBattlePassCard::Fill(const ProtoTicket& ticket) {
  SceneObject& plate = GetChild(root, "ribbon01/ribbon02_anchor/card_anim/plate_01");
  UIExtensions::ChildText(plate, "text_title", ticket.name());
  UIExtensions::ChildText(plate, "text_description_top", L::T("5 ходов в подарок на этом уровне!"));
  UIExtensions::ChildText(plate, "text_description_bottom", L::T("И доступ к особым наградам!"));
  UIExtensions::ChildText(plate, "green_btn/image/text", L::T("Подробнее"));
  const SpecialOffer* doubling =
      G::self->special_offers->ActiveOfferFromGroup(EnumSpecialOfferGroup::BattlePassXMultiplyAnnounce);
  GetChild(plate, "action_card").SetActive(doubling && doubling->IsRunning());
  UIExtensions::ChildButton(plate, "green_btn", [this] { OpenUIGoldenTicket(); });
}

void UIBattlePassCard::OpenUIGoldenTicket() {
  ReportBattlePassAction(*battle_pass, "open_vip_ticket_from_lose");
  battle_pass->OpenGoldenTicketInfoUI({}, false);
}

void UIBattlePassCard::OnBillingPurchase(const PurchaseRequest& request) {
  if (!BattlePassExtensions::HasBoughtTicket(*battle_pass, request)) return;
  root.SetActive(false);
  onBuy();
}

}  // namespace game
