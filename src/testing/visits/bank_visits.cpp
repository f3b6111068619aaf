/*
 * Adds visits to the bank, to the offers in it and to the windows that follow a purchase.
 * AddBankVisit gives most of them the same start, at home on level 6 with 1250 coins, while visits
 * about a live event start from WithEvent. Leads that need an offer stage it first and open the
 * bank afterwards. Results are reached in two ways: BuyStagedPack sends a pack through billing,
 * whereas ShowResults opens the result windows directly and fills in their data itself, with no
 * payment.
 */
#include "battlepass/tickets/special_offer_golden_ticket.h"
#include "battlepass/tickets/ui_golden_ticket_plate.h"
#include "progression/inventory/available_items.h"
#include "records/shop/shop.h"
#include "shop/bank/ui_bank.h"
#include "shop/billing/billing.h"
#include "shop/billing/stores/payment_api_debug.h"
#include "shop/offers/kinds/golden_box.h"
#include "shop/offers/kinds/special_offer_dress_sale.h"
#include "shop/offers/kinds/special_offer_gift_for_payment.h"
#include "shop/offers/kinds/step_chain.h"
#include "shop/offers/kinds/store_packs.h"
#include "shop/offers/ui_gift_for_payment_behaviour.h"
#include "shop/results/ui_billing_result_dress_sale.h"
#include "shop/results/ui_billing_result_gvnt_prolong.h"
#include "testing/game/event_at_home.h"
#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"
#include "testing/visits/visits.h"
#include "ui/dialogs/ui_message.h"
#include "ui/ui_extensions.h"

namespace game {

namespace {

using BankLead = std::function<void(PlayedGame&)>;

void AddBankVisit(Visits& visits, std::string name, std::string about, BankLead lead) {
  visits.push_back({.name = std::move(name),
                    .about = std::move(about),
                    .level = 6,
                    .stock = {{EnumStock::MONEY, 1250}},
                    .knows_everything = true,
                    .lead = [lead = std::move(lead)](PlayedGame& game) {
                      // Home comes before the lead, so a lead can press the HUD's buttons or stage
                      // an offer straight away.
                      game.ComeHome();
                      lead(game);
                    }});
}

// The reference returned is to the open window, so it must not be used once the bank has closed.
// Many leads ignore it and press buttons by their paths instead.
UIBank& TapIntoBank(PlayedGame& game) {
  game.Press("coins_counter/plate/plus");
  return game.Await<UIBank>();
}

// Awaiting the base class accepts whichever result window billing chooses. That is why the
// declined and the pending payment can use this too.
void BuyStagedPack(PlayedGame& game, const std::string& pack) {
  G::self->billing->Purchase(*StagedOffers::Pack(pack));
  game.Await<UIBillingResultBase>();
}

// Opens the windows as a chain in which each one carries the list of those after it. For A, B and
// C, A is opened with B and C left, B with C left, and C with an empty list, for which the call
// returns at once and the chain ends.
void OpenOneByOne(const std::vector<std::string>& windows, const UI::BaseUIWindowInitializer& init) {
  if (windows.empty()) return;
  // The rest of the list and the init are copied, since the closure may run when this call and the
  // caller's vector are gone.
  const auto open_the_rest = [rest = std::vector(windows.begin() + 1, windows.end()), init] {
    OpenOneByOne(rest, init);
  };
  UI::OpenAsync(windows.front(), {.init = init, .and_then = open_the_rest}).Forget();
}

// Shows result windows for a pack as if it had just been bought. The offer is staged first,
// because the init below needs it, and the pack must be one that StagedOffers knows.
void ShowResults(PlayedGame& game, const std::string& offer, const std::string& pack,
                 const std::vector<std::string>& windows) {
  const SpecialOffer* const sale = &StagedOffers::Run(offer);
  const auto init = [sale, pack](UIBillingResultBase& result) {
    result.request.offer = StagedOffers::Pack(pack);
    // The order matters here: the goods are read from the offer set one line above, and the ticket
    // is then looked for among these goods.
    result.rewards = result.request.offer->GetGoods();
    if (const ProtoTicket* const ticket = StorePacks::FindTicket(result.rewards))
      result.request.runtime_info->ticket_gifts = SeparateAvailableItems(ticket->rewards);
    // One init serves all kinds of windows. A cast that gives null means that the window is of
    // another kind, and its field is skipped. The inner cast gives null when the offer is of
    // another kind, so the offer and the windows have to be chosen together.
    if (auto* dress = dynamic_cast<UIBillingResultDressSaleBase*>(&result))
      dress->special_offer = dynamic_cast<const SpecialOfferDressSale*>(sale);
    if (auto* prolong = dynamic_cast<UIBillingResultGvntProlongBase*>(&result))
      prolong->sale_conf = dynamic_cast<const ConfSpecialOfferGvntProlong*>(sale->conf);
  };
  OpenOneByOne(windows, UI::Untyped<UIBillingResultBase>(init));
  // Await returns at the first window; the others follow through the chain.
  game.Await<UIBillingResultBase>();
}

void AddPlainBankVisits(Visits& visits) {
  AddBankVisit(visits, "bank", "the bank behind the plus", [](PlayedGame& game) { TapIntoBank(game); });
  AddBankVisit(visits, "bank_extended", "all packs of the bank, while coins count double", [](PlayedGame& game) {
    StagedOffers::Run("double_coins");
    TapIntoBank(game);
    game.Press("plate_05/btn");
    game.WaitFor("UIExtendedBank");
    game.Step(1);
  });
  // The steps are those of bank_extended, but no offer is staged, so the coins do not count
  // double.
  AddBankVisit(visits, "bank_campaign", "the third pack, to which a campaign adds a gift", [](PlayedGame& game) {
    TapIntoBank(game);
    game.Press("plate_05/btn");
    game.WaitFor("UIExtendedBank");
    game.Step(1);
  });
  AddBankVisit(visits, "bank_offerwall", "the bank with its link to the offerwall, and the season's ticket",
               [](PlayedGame& game) {
                 // A cast to a reference throws if the staged offer has another type, so the visit
                 // stops here and does not go on with a null.
                 auto& ticket = dynamic_cast<SpecialOfferGoldenTicket&>(StagedOffers::Run("golden_ticket"));
                 StagedOffers::Run("protracted_fail");
                 UI::OpenAsync<UIBankWithOfferwall>().Forget();
                 const Place slots = game.Await<UIBank>().Part("plate_anchor/plate_anim");
                 // The ticket's plate gets a slot of its own, and the first slot is hidden. The
                 // callback given to the plate does nothing.
                 slots["plate_00_anchor"].Hide();
                 slots["plate_gold_pass_anchor"].Show();
                 Entity::Reuse<UIGoldenTicketPlate>("bank/golden_ticket_plate")
                     .Init(ticket, ticket.pack_offer(), slots["plate_gold_pass_anchor"], [](const OfferPtr&, bool) {});
               });
  AddBankVisit(visits, "purchase_question", "the store of a desktop asks before it sells", [](PlayedGame& game) {
    // The setting has to be on before the purchase. BuyStagedPack would not do here, because it
    // waits for a result and this visit ends at the question.
    game.Set(PaymentAPIDebug::asks_first, true);
    G::self->billing->Purchase(*StagedOffers::Pack("pack_3"));
    game.Await<UIMessage>();
  });
  AddBankVisit(visits, "purchase", "a pack was bought", [](PlayedGame& game) { BuyStagedPack(game, "pack_3"); });
  AddBankVisit(visits, "purchase_doubled", "the same while coins count double", [](PlayedGame& game) {
    StagedOffers::Run("double_coins");
    BuyStagedPack(game, "pack_3");
  });
  // No event is met here, unlike in the purchase_prolong visits; the offer alone is staged.
  AddBankVisit(visits, "purchase_late", "an event's time is bought after its end", [](PlayedGame& game) {
    StagedOffers::Run("prolong");
    BuyStagedPack(game, "prolong");
  });
  AddBankVisit(visits, "purchase_coins", "coins were bought", [](PlayedGame& game) { BuyStagedPack(game, "coins_3"); });
  // The first entry alone names its type, and the second is converted to it.
  for (const auto& [name, about, result] :
       {std::tuple{"purchase_declined", "the store has declined", EnumBillingPaymentResult::ERR_DECLINED},
        {"purchase_pending", "the store waits for the payment", EnumBillingPaymentResult::PENDING}})
    AddBankVisit(visits, name, about, [result = result](PlayedGame& game) {
      // Billing asks this API during the purchase, so the answer is set before it.
      dynamic_cast<PaymentAPIDebug&>(*G::self->billing->api).payment_result = result;
      BuyStagedPack(game, "pack_1");
    });
}

void AddSaleVisits(Visits& visits) {
  // The sale's name serves twice, to stage the offer and to name the visit: gift_sale becomes
  // bank_gift_sale. The tag is the path of the button to press.
  for (const auto& [sale, tag] :
       {std::pair{"gift_sale", "plate_01/gift_tag"}, {"winter_sale", "plate_01/christmas_tag"}}) {
    AddBankVisit(visits, std::string("bank_") + sale, "what a sale adds to a pack",
                 [sale = sale, tag = tag](PlayedGame& game) {
                   StagedOffers::Run(sale);
                   TapIntoBank(game);
                   game.Press(tag);
                   game.Step(1);
                 });
  }
  AddBankVisit(visits, "bank_gifts", "two tags on a pack, and a gift for paying", [](PlayedGame& game) {
    // All three offers run at the same time, and they are staged before the bank opens.
    for (const char* name : {"dress_gift", "protracted_fail", "gift_for_payment"}) StagedOffers::Run(name);
    TapIntoBank(game);
    game.Press("plate_03/gift_for_payment/marketing_offer_gift_for_payment");
    game.Step(1);
  });
  AddBankVisit(visits, "gifts_for_payment", "the panel of packs with gifts", [](PlayedGame& game) {
    auto& gift = dynamic_cast<SpecialOfferGiftForPayment&>(StagedOffers::Run("gift_for_payment"));
    UIBank& host = TapIntoBank(game);
    // The bank's own children are hidden before the panel is added; the other way round, the panel
    // would be hidden with them.
    SetActiveAllChildren(host.Owner(), false);
    UIExtensions::InstanceChild(host.Owner(), "bank/gift_for_payment_panel", "gifts");
    // Both callbacks hold a reference to the bank. The panel is the bank's child, so the bank has
    // to stay alive as long as the panel can call them.
    host.Part("gifts").As<UIGiftForPaymentBehaviour>().Init(
        gift, [&host](const OfferPtr& pack) { host.BuyPack(pack, false); }, [&host] { host.CloseSelf(); });
    game.Step(1);
  });
}

void AddOfferWidgetVisits(Visits& visits) {
  // These names are string literals, so the closure can keep the bare pointer. Each one is both
  // the offer to stage and the end of the visit's name, as in bank_sofa.
  for (const char* name :
       {"starter_pack", "dress_sale", "sofa", "golden_tree", "golden_box", "treasury", "decreasing_bonus"}) {
    AddBankVisit(visits, std::string("bank_") + name, "this offer's plate in the bank; buy it to see its result",
                 [name](PlayedGame& game) {
                   SpecialOffer& offer = StagedOffers::Run(name);
                   // Two kinds of offers need more than staging. A golden box gets as many points
                   // as it can hold, and a treasury has its reward claimed, both before the bank
                   // opens. For the other offers the casts give null and nothing is done.
                   if (auto* const box = dynamic_cast<IGoldenBox*>(&offer))
                     game.inventory().SetTotalAmount(offer.conf->points_stock, box->points_max());
                   if (auto* const treasury = dynamic_cast<SpecialOfferTreasury*>(&offer)) treasury->ClaimReward();
                   TapIntoBank(game);
                 });
  }
  // Takes the state that WithEvent makes and replaces its lead, so that the event is met before
  // the given steps run. The type and the lead are copied into the closure, while visits is used
  // by reference during this call alone.
  const auto with_event = [&visits](EnumGvntType type, const char* name, const char* about, const BankLead& lead) {
    GameState state = WithEvent(type, name, about);
    state.lead = [type, lead](PlayedGame& game) {
      MeetEvent(game, type);
      lead(game);
    };
    visits.push_back(state);
  };
  with_event(EnumGvntType::Easter21, "bank_prolong", "more time for a live event in the bank; buy it to see its result",
             [](PlayedGame& game) {
               StagedOffers::Run("gvnt/easter21/prolong");
               TapIntoBank(game);
             });
  // The type and the offer of an entry belong together: the offer's path names the same event, as
  // Easter21 goes with gvnt/easter21/prolong. The pack is called prolong in all three, and the
  // window differs with the kind of event.
  for (const auto& [type, name, about, offer, window] :
       {std::tuple{EnumGvntType::Easter21, "purchase_prolong", "a merge event is prolonged", "gvnt/easter21/prolong",
                   "UIBillingResultGvntProlongMerge"},
        {EnumGvntType::HillsGreenhouse22, "purchase_prolong_garden", "the same for one with a place of its own",
         "gvnt/hills_greenhouse22/prolong", "UIBillingResultGvntProlongMergeWithLocation"},
        {EnumGvntType::MahjongBoatClub22, "purchase_prolong_tiles", "the same for mahjong, which has turns",
         "gvnt/mahjong_boat_club22/prolong", "UIBillingResultGvntProlongMahjong"}})
    with_event(type, name, about,
               [offer = offer, window = window](PlayedGame& game) { ShowResults(game, offer, "prolong", {window}); });
}

}  // namespace

void AddBankVisits(Visits& visits) {
  AddPlainBankVisits(visits);
  AddSaleVisits(visits);
  AddOfferWidgetVisits(visits);
  // Seven windows are shown one after another for the same pack, so they all get the same goods.
  AddBankVisit(visits, "purchase_ticket", "every greeting of the golden ticket", [](PlayedGame& game) {
    ShowResults(
        game, "golden_ticket", "golden_ticket",
        {"UIBillingResultGoldenTicketWinter21", "UIBillingResultGoldenTicketWithQuests",
         "UIBillingResultGoldenTicketAiro21", "UIBillingResultGoldenTicketFireworks21", "UIBillingResultGoldenTicket",
         "UIBillingResultGoldenTicketSuperRainbow", "UIBillingResultGoldenTicketSports"});
  });
  // The dress sale is handed to those of the four windows that derive from the dress sale's base
  // class.
  AddBankVisit(visits, "purchase_dress", "every result of a dress sale", [](PlayedGame& game) {
    ShowResults(game, "dress_sale", "dress",
                {"UIBillingResultDressSale", "UIBillingResultPapamanHunterDressSale",
                 "UIBillingResultDressSaleWithBoosters", "UIBillingResultDressSaleSpeechBubbles"});
  });
}

}  // namespace game
