#include "shop/register_bank.h"

#include "engine/scene/component_class.h"
#include "shop/bank/ui_bank.h"
#include "shop/bank/ui_extended_bank.h"
#include "shop/bank/ui_sale_info.h"
#include "shop/offers/ui_gift_for_payment_behaviour.h"
#include "shop/offers/ui_special_offer_icon.h"
#include "shop/offers/windows/treasury/ui_treasury_6_slots.h"
#include "shop/offers/windows/treasury/ui_treasury_lockbox.h"
#include "shop/results/ui_billing_result.h"
#include "shop/results/ui_billing_result_dress_sale.h"
#include "shop/results/ui_billing_result_golden_ticket.h"
#include "shop/results/ui_billing_result_golden_tree.h"
#include "shop/results/ui_billing_result_gvnt_prolong.h"
#include "shop/results/ui_billing_result_sofa.h"
#include "ui/windows/window_class.h"

namespace game {

namespace {

void RegisterPlainResults() {
  using enum UIBillingResultPanel::Look;
  WindowClass::Register<UIBillingResultDefault>("UIBillingResult", {Plain});
  WindowClass::Register<UIBillingResultDefault>("UIBillingResultVeraz", {Veraz});
  WindowClass::Register<UIBillingResultDefault>("UIBillingResultWithGift", {WithGift});
  WindowClass::Register<UIBillingResultDefault>("UIChristmasSalePurchase", {Christmas});
  WindowClass::Register<UIBillingResultOnlyCoinsBase>("UIBillingResultOnlyCoins", {Plain});
  WindowClass::Register<UIBillingResultOnlyCoinsBase>("UIBillingResultOnlyCoinsVeraz", {Veraz});
}

void RegisterTicketResults() {
  using Ticket = UIBillingResultGoldenTicket;
  using enum Ticket::Look;
  WindowClass::Register<Ticket>("UIBillingResultGoldenTicket", {Icons});
  WindowClass::Register<Ticket>("UIBillingResultGoldenTicketSports", {Revealed});
  WindowClass::Register<Ticket>("UIBillingResultGoldenTicketFireworks21", {Rows});
  WindowClass::Register<Ticket>("UIBillingResultGoldenTicketSuperRainbow", {Plates});
  WindowClass::Register<Ticket>("UIBillingResultGoldenTicketAiro21", {.look = Rows, .lists_boosters = true});
  for (const char* name : {"UIBillingResultGoldenTicketWinter21", "UIBillingResultGoldenTicketWithQuests"})
    WindowClass::Register<Ticket>(name, {.look = Rows, .lists_boosters = true, .has_quests = true});
}

void RegisterOfferResults() {
  using Dress = UIBillingResultDressSale;
  WindowClass::Register<Dress>("UIBillingResultDressSale", {.shows_veraz = true});
  WindowClass::Register<Dress>("UIBillingResultDressSaleWithBoosters", {.shows_veraz = true, .lists_boosters = true});
  WindowClass::Register<Dress>("UIBillingResultPapamanHunterDressSale", {});
  WindowClass::Register<UIBillingResultDressSaleSpeechBubbles>();
  WindowClass::Register<UISpecialOfferGiftDress>();

  using Prolong = UIBillingResultGvntProlongBase;
  WindowClass::Register<Prolong>("UIBillingResultGvntProlongMerge", {});
  WindowClass::Register<Prolong>("UIBillingResultGvntProlongMergeWithLocation", {.returns_to_event = false});
  WindowClass::Register<Prolong>("UIBillingResultGvntProlongMahjong", {.gives_moves = true});

  WindowClass::Register<UIBillingResultSofa>();
  WindowClass::Register<UIBillingResultGoldenTree>();
}

void RegisterTreasuries() {
  WindowClass::Register<UITreasury>();
  WindowClass::Register<UITreasury>("UIChristmasTreasury21");
  WindowClass::Register<UITreasury6Slots>();
  WindowClass::Register<UITreasuryForYou>();
  WindowClass::Register<UITreasuryLockbox>();
  WindowClass::Register<UITreasuryEnd>("UITreasuryEnd", {"Сокровища особняка Грин"});
  WindowClass::Register<UITreasuryEnd>("UIChristmasTreasury21End", {"Рождественское сокровище"});
}

}  // namespace

void RegisterBank() {
  RegisterTreasuries();
  ComponentClass::Register<UIGiftForPaymentBehaviour>();
  ComponentClass::Register<UILeftSlot>();
  ComponentClass::Register<UISpecialOfferIcon>();
  WindowClass::Register<UIBankNoOfferwall>();
  WindowClass::Register<UIBankWithOfferwall>();
  WindowClass::Register<UIExtendedBank>();
  WindowClass::Register<UIBlackFridayPreview>();
  WindowClass::Register<UIChristmasSalePreview>();
  RegisterPlainResults();
  RegisterTicketResults();
  RegisterOfferResults();
}

}  // namespace game
