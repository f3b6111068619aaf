/*
 * Decides once, when the card is built, whether the golden ticket can be offered, and hides the
 * card for good if not. Otherwise it fills in the texts and the button, then subscribes to
 * purchases. A press asks again whether the ticket is on sale, while a successful purchase of it
 * hides the card and tells the owner through onBuy.
 */
#include "battlepass/battle_pass_card.h"

#include "battlepass/battle_pass_analytics.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_helper.h"
#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "records/shop/shop.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/offers.h"
#include "ui/place.h"

namespace game {

UIBattlePassCard::UIBattlePassCard(SceneObject& root, BattlePass* battle_pass, std::function<void()> onBuy)
    : root(root), battle_pass(battle_pass), onBuy(std::move(onBuy)) {
  // Without a season there is no ticket, and the tests below stop at the null ticket before they
  // dereference battle_pass.
  const ProtoTicket* const ticket = battle_pass ? BattlePassExtensions::FindTicket(*battle_pass->GetProto()) : nullptr;
  const bool is_offered =
      ticket && BattlePassExtensions::SellsTicket(*battle_pass) && !UIBattlePassHelper::HasVip(*battle_pass);
  root.SetActive(is_offered);
  if (!is_offered) return;
  Fill(*ticket);
  // Only a card on offer listens, so the handler can rely on battle_pass. It holds this, so the
  // card must stay at its address.
  purchases = BillingGameCallbacks::OnPurchase.Subscribe(
      [this](const PurchaseRequest& request) { OnBillingPurchase(request); });
}

void UIBattlePassCard::Fill(const ProtoTicket& ticket) {
  const Place plate = root["ribbon01/ribbon02_anchor/card_anim/plate_01"];
  plate["text_title"].Write(ticket.name());
  const bool gives_moves =
      BattlePassExtensions::GetAmountRewards(ticket, std::uint32_t(EnumStock::M3_BOOSTER_BONUS_MOVES)) > 0;
  plate["text_description_top"].Write(gives_moves ? L::T("5 ходов в подарок на этом уровне!") : "");
  plate["text_description_bottom"].Write(L::T("И доступ к особым наградам!"));
  plate["green_btn/image/text"].Write(L::T("Подробнее"));
  const SpecialOffer* doubling =
      G::self->special_offers->ActiveOfferFromGroup(EnumSpecialOfferGroup::BattlePassXMultiplyAnnounce);
  plate["action_card"].Show(doubling && doubling->IsRunning());
  // The handler copies the root and the season's pointer and does not hold the card itself. The
  // season must still exist when the button is pressed.
  plate["green_btn"].OnQuietPress([root = root, pass = battle_pass] {
    if (!BattlePassExtensions::SellsTicket(*pass)) return root.Hide();  // the season has ended meanwhile
    OpenUIGoldenTicket(*pass);
  });
}

void UIBattlePassCard::OpenUIGoldenTicket(BattlePass& battle_pass) {
  ReportBattlePassAction(battle_pass, "open_vip_ticket_from_lose");
  battle_pass.OpenGoldenTicketInfoUI({.wait_other_ui = false});
}

void UIBattlePassCard::OnBillingPurchase(const PurchaseRequest& request) {
  // Failed purchases and those of other goods leave the card as it is.
  if (!BattlePassExtensions::HasBoughtTicket(*battle_pass, request)) return;
  root.Hide();
  onBuy();
}

}  // namespace game
