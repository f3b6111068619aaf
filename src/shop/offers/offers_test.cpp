// Special offers on the whole game, each kind by its record in the sample.
#include <gmock/gmock.h>

#include <set>

#include "match3/mode/result/ui_m3_loss.h"
#include "match3/view/ui_m3.h"
#include "progression/inventory/limits.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "shop/bank/ui_base_bank.h"
#include "shop/billing/billing.h"
#include "shop/billing/payments_history.h"
#include "shop/billing/stores/payment_api_debug.h"
#include "shop/offer_surprise_box_reward.h"
#include "shop/offers/core/offer_scheduler.h"
#include "shop/offers/core/offer_scheduler_periods.h"
#include "shop/offers/core/special_offer_reminder.h"
#include "shop/offers/core/special_offers_sub_manager_regular.h"
#include "shop/offers/kinds/bonus_offers.h"
#include "shop/offers/kinds/golden_box.h"
#include "shop/offers/kinds/more_gold_offers.h"
#include "shop/offers/kinds/step_chain.h"
#include "shop/offers/personal/special_offers_sub_manager_for_you.h"
#include "shop/offers/special_offer_window.h"
#include "shop/results/billing_result_base.h"
#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"
#include "testing/gateway/store_service.h"
#include "world/idle/activities/limiter.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

using enum EnumSpecialOfferState;

struct Offers : testing::Test {
  static SpecialOffersManager& manager() { return *G::self->special_offers; }
  static SpecialOffersSubManagerRegular& regular() {
    return *manager().GetSubManager<SpecialOffersSubManagerRegular>();
  }
  static std::uint32_t IdOf(const std::string& name) { return G::self->conf->ValidID("@marketing/offer/" + name); }
  static SpecialOffer& Find(const std::string& name) { return *manager().OfferByProtoId(IdOf(name)); }

  // LetCome makes the offer's condition hold from now on.
  static void LetCome(const std::string& name, bool comes = true) {
    auto& conf = G::self->conf->Get<ConfSpecialOffer>("@marketing/offer/" + name);
    conf.start_condition =
        comes ? ConfVEXA() : G::self->conf->Get<ConfSpecialOffer>("@marketing/offer/prolong").start_condition;
  }
  void Buy(const std::string& pack) {
    G::self->billing->Purchase(*StagedOffers::Pack(pack));
    game.Step(1);
    game.ComeHome();
  }

  PlayedGame game{{.level = 30, .stock = {{EnumStock::MONEY, 5000}}, .knows_everything = true}};
};

struct Kind {
  const char* name;
  const char* pack;  // that ends it; none: nothing does, or it takes several
  bool comes_again;  // while its condition holds
};

constexpr Kind KINDS[] = {{"starter_pack", "starter", false},
                          {"two_packs", "two_packs_2", false},
                          {"sofa", "sofa_2", true},
                          {"golden_tree", "golden_tree", false},
                          {"golden_box", "golden_box", false},
                          {"dress_sale", "dress", false},
                          {"treasury", nullptr, false},
                          {"starfall", nullptr, false},
                          {"double_coins", "coins_1", true},
                          {"gift_sale", "pack_1", false},
                          {"gift_for_payment", "pack_1", true},
                          {"ladder_announce", nullptr, false},
                          {"ladder", nullptr, false},
                          {"double_medals_announce", nullptr, false},
                          {"double_medals", nullptr, false},
                          {"prolong", nullptr, false},
                          {"gvnt/easter21/double", nullptr, false}};

TEST_F(Offers, GetTheirWholeTimeAgainWhenARewardStartsThemAnew) {
  game.ComeHome();
  SpecialOffer& offer = StagedOffers::Run("double_coins", 60);
  regular().ForceStart(offer);
  EXPECT_EQ(offer.GetOfferTimeLeft(), offer.conf->duration);
  G::self->conf->Get<ConfSpecialOffer>(offer.conf->id).duration = 0;
  EXPECT_FALSE(offer.HasEnd());
}

TEST_F(Offers, SellNoDressThatThePlayerHasWonMeanwhile) {
  game.ComeHome();
  const SpecialOffer& sale = StagedOffers::Run("dress_sale");
  game.Step(2);
  EXPECT_TRUE(sale.IsRunning());
  game.inventory().Add(G::self->conf->ValidID("@item/dress/rire/festive"), 1);
  game.Step(2);
  EXPECT_FALSE(sale.IsRunning());
}

TEST_F(Offers, OfEachKindComeWhenTheyAreDueAndSurviveTheEndOfTheProgram) {
  game.ComeHome();
  for (const Kind& kind : KINDS) {
    LetCome(kind.name);
    EXPECT_TRUE(game.StepUntil([&] { return Find(kind.name).IsRunning(); }, 30)) << kind.name;
    LetCome(kind.name, false);
    game.ComeHome();  // its window would keep the next one waiting
  }
  const std::uint32_t began = Find("sofa").start_stamp;
  game.Kill(game.HOUR);
  for (const Kind& kind : KINDS)
    EXPECT_TRUE(Find(kind.name).IsRunning() || std::string_view(kind.name) == "ladder_announce") << kind.name;
  EXPECT_EQ(Find("sofa").start_stamp, began);
  EXPECT_EQ(Find("sofa").current_attempt, 1u);

  for (const Kind& kind : KINDS) {
    if (!kind.pack) continue;
    StagedOffers::EndAll();
    SpecialOffer& offer = StagedOffers::Run(kind.name);
    if (dynamic_cast<IGoldenBox*>(&offer)) game.inventory().SetTotalAmount(offer.conf->points_stock, 2500);
    Buy(kind.pack);
    EXPECT_EQ(offer.state, FinishedPurchased) << kind.name;
    LetCome(kind.name);
    regular().Check(true);
    EXPECT_EQ(offer.IsRunning(), kind.comes_again) << kind.name;
    LetCome(kind.name, false);
  }
}

TEST_F(Offers, EndWhenTheirTimeIsOverButNotWhileThePlayerIsPaying) {
  game.ComeHome();
  for (const Kind& kind : KINDS) {
    SpecialOffer& offer = StagedOffers::Run(kind.name, 1);
    game.Step(3);
    EXPECT_EQ(offer.state, FinishedIgnored) << kind.name;
  }

  auto& store = dynamic_cast<PaymentAPIDebug&>(*G::self->billing->api);
  store.delay_sec = 4;
  SpecialOffer& gold = StagedOffers::Run("double_coins", 2);
  const std::int64_t before = game.Has(EnumStock::MONEY);
  G::self->billing->Purchase(*StagedOffers::Pack("coins_1"));
  game.Step(3);
  EXPECT_EQ(gold.GetOfferTimeLeft(), 0u);
  game.Step(3);
  EXPECT_EQ(game.Has(EnumStock::MONEY), before + 2000);
  EXPECT_EQ(gold.state, FinishedPurchased);
}

TEST_F(Offers, LastAndRestNoLongerWhenTheClockIsSetBack) {
  game.ComeHome();
  game.MoveCalendar(10 * game.DAY);
  SpecialOffer &running = Find("starter_pack"), &resting = Find("two_packs");
  for (SpecialOffer* offer : {&running, &resting}) regular().ForceStart(*offer);
  regular().ForceFinish(resting);
  game.MoveCalendar(-10 * game.DAY);
  game.Step(2);
  EXPECT_LE(running.GetOfferTimeLeft(), running.conf->duration);
  EXPECT_LE(resting.finish_stamp, game.now());
}

TEST_F(Offers, WithWindowsOfOneClassShowThemInTurn) {
  game.ComeHome();
  G::self->conf->Get<ConfSpecialOffer>(IdOf("sofa")).window = Find("ladder_announce").conf->window;
  SpecialOffer* const offers[] = {&StagedOffers::Run("ladder_announce"), &StagedOffers::Run("sofa")};
  for (SpecialOffer* offer : offers) offer->ShowUINow(true);
  for (const SpecialOffer* offer : offers) {
    auto& window = game.Await<UISpecialOfferWindow>();
    EXPECT_EQ(window.special_offer, offer);
    window.CloseSelf();
    game.Step(1);
  }
}

TEST_F(Offers, ShowTheGoldenBoxOnceAndWhenItHasBeenBought) {
  game.ComeHome();
  SpecialOffer& box = StagedOffers::Run("golden_box");
  game.inventory().SetTotalAmount(box.conf->points_stock, 2500);
  box.OnHUDIconClick(true);
  box.OnHUDIconClick(true);
  game.Await<UISpecialOfferWindow>().CloseSelf();
  game.Step(2);
  EXPECT_FALSE(UI::HaveOpenWindowOrDialog());
  G::self->billing->Purchase(*StagedOffers::Pack("golden_box"));
  EXPECT_TRUE(game.Await<UIBillingResultBase>().Part("pivot/icon_02")->IsActive());
}

TEST_F(Offers, AreNotShownWhenTheyHaveEndedBeforeTheirTurn) {
  game.ComeHome();
  SpecialOffer& offer = Find("starter_pack");
  regular().ForceStart(offer);
  regular().ForceFinish(offer);
  game.Step(5);
  EXPECT_FALSE(UI::HaveOpenWindowOrDialog());
}

TEST_F(Offers, AreRemindedOfByThoseThatHaveAWindow) {
  game.ComeHome();
  for (const char* name : {"golden_ticket", "starter_pack"})
    StagedOffers::Run(name).MakeReminder(G::self->special_offer_reminder.Get());
  EXPECT_TRUE(G::self->special_offer_reminder->CheckReminds());
  EXPECT_TRUE(game.WaitFor("UIStarterPack2"));
}

TEST_F(Offers, AreNotRemindedOfOnceRefused) {
  game.ComeHome();
  for (const char* name : {"starter_pack", "ladder"}) {
    LetCome(name);
    game.Await<UISpecialOfferWindow>().CloseSelf();
    game.WinLevel();
    EXPECT_TRUE(game.ComeHomeUnless([] { return UI::Exists<UISpecialOfferWindow>(); })) << name;
  }
}

TEST_F(Offers, ShowTheFirstCoinsInAGoldenBox) {
  game.ComeHome();
  LetCome("golden_box");
  ASSERT_TRUE(game.StepUntil([&] { return Find("golden_box").IsRunning(); }, 30));
  LetCome("golden_box", false);
  game.Step(30);
  EXPECT_FALSE(G::self->uis_showing_limiter->IsMax()) << "an empty box has no window";
  const auto is_shown = [] { return UI::Exists<UISpecialOfferWindow>(); };
  game.OpenLevel();
  game.WinOpenLevel();
  for (int i = 0; i < 5 && !is_shown(); ++i) game.ComeHomeUnless(is_shown);
  EXPECT_TRUE(game.WaitFor("UIGoldenBox"));

  // The icon stands for the box when its window has come often enough.
  SpecialOffer& box = Find("golden_box");
  const auto& conf = G::self->conf->Get<ConfSpecialOfferGoldenBox>("@marketing/offer/golden_box");
  for (const std::uint32_t stock : {conf.points_stock, conf.window_stock}) game.inventory().SetTotalAmount(stock, 0);
  game.ComeHome();
  manager().OnEnterIdle();
  EXPECT_FALSE(box.HaveIcon());
  game.WinLevel();
  game.ComeHome();
  EXPECT_TRUE(box.HaveIcon());
}

// The window of a lost level lets offers begin.
TEST_F(Offers, ShowNothingUnaskedDuringALevel) {
  game.ComeHome();
  game.OpenLevel();
  game.MakeMove();
  game.StepUntil([] { return UIM3::active->m3->IsIdle({.check_tasks = true}); });
  LetCome("ladder_announce");
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  auto& loss = game.Await<UIM3LossBuyMoves>();
  ASSERT_TRUE(Find("ladder_announce").IsRunning());
  loss.CloseSelf();
  const auto is_shown = [] { return UI::Exists<UISpecialOfferWindow>(); };
  EXPECT_FALSE(game.StepUntil(is_shown, 3));
  for (int i = 0; i < 5 && !is_shown(); ++i) game.ComeHomeUnless(is_shown);
  EXPECT_TRUE(is_shown() && !UIM3::active);
}

TEST_F(Offers, AnnounceWhatComesWithoutARepetition) {
  game.ComeHome();
  LetCome("ladder_announce");
  game.Await<UISpecialOfferWindow>().CloseSelf();
  game.Step(5);
  EXPECT_FALSE(UI::HaveOpenWindowOrDialog());
}

TEST_F(Offers, ShowTheirIconBesideMoreMoves) {
  game.ComeHome();
  StagedOffers::Run("gift_for_payment");
  game.OpenLevel();
  game.MakeMove();
  game.StepUntil([] { return UIM3::active->m3->IsIdle({.check_tasks = true}); });
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  game.Await<UIM3LossBuyMoves>();
  game.Press("gift_for_payment/marketing_offer_gift_for_payment_anim");
  game.Await<UIBaseBank>();
  game.ComeHome();
}

TEST_F(Offers, LeaveMoreMovesWhenAPurchaseHasEndedThem) {
  for (const auto& [offer, sign] : {std::pair{"gift_for_payment", "marketing_offer_gift_for_payment_anim"},
                                    {"protracted_fail", "offer_protracted_fail"}}) {
    game.ComeHome();
    StagedOffers::Run(offer);
    game.OpenLevel();
    game.MakeMove();
    game.StepUntil([] { return UIM3::active->m3->IsIdle({.check_tasks = true}); });
    UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
    const SceneObject* const shown = game.Await<UIM3LossBuyMoves>().Owner().FindDeep(sign);
    ASSERT_TRUE(shown && shown->IsActive()) << offer;
    game.Press("coins_counter/plate/plus");
    game.Await<UIBaseBank>();
    game.Press("plate_00/btn");
    game.Await<UIBillingResultBase>();
    game.Press("green_btn");
    game.Step(4);
    ASSERT_TRUE(UI::Exists<UIM3LossBuyMoves>()) << game.OpenWindows();
    EXPECT_FALSE(shown->IsActive()) << offer;
  }
}

TEST_F(Offers, PleadOnceWithWhoeverGivesALevelUp) {
  game.ComeHome();
  auto& conf = G::self->conf->Get<ConfSpecialOfferProtractedFail>("@marketing/offer/protracted_fail");
  conf.limit = conf.glob_limit = EnumLimit::none;
  conf._confirm_wnd_bonus = "+70%";
  StagedOffers::Run("protracted_fail");
  game.OpenLevel();
  game.MakeMove();
  game.StepUntil([] { return UIM3::active->m3->IsIdle({.check_tasks = true}); });
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  auto& loss = game.Await<UIM3LossBuyMoves>();
  EXPECT_EQ(game.Text("btn_container/btn/offer_protracted_fail/image/text"), "+70%");
  loss.TryLeave();
  game.Await<UISpecialOfferWindow>().CloseSelf();
  game.Step(2);
  loss.TryLeave();
  game.Step(2);
  EXPECT_FALSE(UI::Exists<UIM3LossBuyMoves>());
  game.ComeHome();
}

TEST_F(Offers, PromiseMoreCoinsOnlyWhereAPackBringsThem) {
  game.ComeHome();
  auto& tables = G::self->conf->Get<ConfSpecialOfferProtractedFail>("@marketing/offer/protracted_fail").tables;
  const auto all = std::exchange(tables, {});
  LetCome("protracted_fail");
  manager().Check(true);
  EXPECT_FALSE(Find("protracted_fail").IsRunning());
  tables = all;
  manager().Check(true);
  EXPECT_TRUE(Find("protracted_fail").IsRunning());
}

TEST_F(Offers, BeginWithABoxThatFillsOnTheBoard) {
  game.ComeHome();
  OfferSurpriseBoxReward& box = *G::self->idle_mode->offer_surprise_box_reward.at(0);
  EXPECT_FALSE(box.IsAvailable());
  G::self->conf->Foreach<ConfSpecialOffersSurpriseBox>(
      [](ConfSpecialOffersSurpriseBox& conf) { conf.available_condition = ConfVEXA(); });
  EXPECT_TRUE(box.IsAvailable());
  box.IncProgress(box.GetTotalAmount() / 2);
  game.WinLevel();
  game.ComeHome();
  EXPECT_FALSE(Find("coins_from_a_box").IsRunning());
  box.IncProgress(box.GetTotalAmount());
  game.WinLevel();
  game.ComeHome();
  EXPECT_TRUE(Find("coins_from_a_box").IsRunning());
}

TEST_F(Offers, WhoseBoxHasNoPlaceOnTheBoardLeaveTheLevelAlone) {
  game.ComeHome();
  G::self->conf->Foreach<ConfSpecialOffersSurpriseBox>([](ConfSpecialOffersSurpriseBox& conf) {
    conf.available_condition = ConfVEXA();
    conf.widget_path = "progressbar_of_tomorrow";
  });
  game.ExpectError("progressbar_of_tomorrow");
  game.OpenLevel();
}

// A configuration that is newer than the program stopped every start.
TEST_F(Offers, OfLaterKindsAreLeftOut) {
  Configs& configs = *G::self->conf;
  const auto& plan = configs.Get<ConfSpecialOfferPlanForYou>(
      configs.Get<ConfSpecialOffersPlan>("@marketing/offer/plan").plans_for_you.front());
  std::vector<Poly<ConfBase>> known;
  for (const std::uint32_t id : {IdOf("starter_pack"), plan.offers.front().offers.front().offer})
    for (std::int32_t i = 0; i < configs.Count(); ++i) {
      auto& entry = const_cast<ConfEntry&>(configs.Item(i));
      if (entry.id != id) continue;
      known.push_back(std::move(entry.conf));
      entry.class_id = 12345;
    }
  ASSERT_EQ(known.size(), 2u);
  configs.Get<ConfSpecialOffer>(IdOf("sofa")).window.ui_class = "UISofaOfTomorrow";
  DataGame state;
  manager().Save(state);
  manager().Load(state);
  for (const Poly<ConfBase>& conf : known) EXPECT_EQ(manager().OfferByProtoId(conf->id), nullptr) << conf->strid;
  EXPECT_EQ(manager().OfferByProtoId(IdOf("sofa")), nullptr);
  manager().Save(state);
  EXPECT_EQ(std::ranges::count(state.special_offers, IdOf("sofa"), &DataSpecialOffer::proto_id), 1)
      << "what has become of it counts after the game's update";
}

TEST(OffersOfTheSample, ComeSeldomOneAtATimeAndTakeTurns) {
  PlayedGame played({.level = 60, .knows_everything = true, .has_offers = true});
  played.Restart(8 * played.DAY);  // the days of the birthday's sale begin
  int most = 0, begun = 0, days_with_box = 0;
  std::uint32_t yesterday = 0;
  std::set<std::uint32_t> kinds;
  for (int day = 0; day < 16; ++day) {
    played.ComeHome();
    played.Step(3);
    int running = 0;
    std::uint32_t today = 0;
    for (const SpecialOffer* offer : G::self->special_offers->GetOffers()) {
      if (!offer->IsRunning()) continue;
      ++running;
      today = offer->conf->id;
      kinds.insert(today);
    }
    days_with_box += G::self->idle_mode->offer_surprise_box_reward.at(0)->IsAvailable();
    most = std::max(most, running);
    begun += today != 0 && today != yesterday;
    yesterday = today;
    played.Restart(played.DAY);
  }
  EXPECT_EQ(most, 1);
  EXPECT_GE(begun, 4);
  EXPECT_LE(begun, 8);
  EXPECT_EQ(int(kinds.size()), begun);
  EXPECT_TRUE(kinds.contains(Configs::ID("@marketing/offer/birthday"))) << "others can wait";
  EXPECT_GE(days_with_box, 1) << "the box on the board has its turn, too";
}

// The sale before it ends as the player comes back, and would have to rest for days.
TEST(OffersOfTheSample, OfTheYearReachThoseWhoComeSeldom) {
  PlayedGame played({.level = 60, .knows_everything = true, .has_offers = true});
  played.ComeHome();
  played.Step(3);
  ASSERT_TRUE(G::self->special_offers->OfferByProtoId(Configs::ID("@marketing/offer/starter_pack"))->IsRunning());
  played.Restart(9 * played.DAY);
  played.ComeHome();
  played.Step(70);
  EXPECT_TRUE(G::self->special_offers->OfferByProtoId(Configs::ID("@marketing/offer/birthday"))->IsRunning());
}

// A phone's store may answer when the house is open already.
struct OffersOfAPhone : testing::Test {
  OffersOfAPhone() { game.ComeHome(); }

  PlayedGame game{{.level = 30, .knows_everything = true, .with_server = true, .before_start = [](PlayedGame& its) {
                     its.gateway.Get<StoreService>().Install(its);
                   }}};
  StoreService& store = game.gateway.Get<StoreService>();
};

TEST_F(OffersOfAPhone, HaveIconsAsSoonAsTheStoreAnswers) {
  StagedOffers::Run("sofa", 40000);
  store.holds_products_back = true;
  game.Restart();
  game.ComeHome();
  EXPECT_FALSE(game.IsShown("marketing_offer_sofa_anchor"));
  store.holds_products_back = false;
  store.AnswerProducts();
  game.Step(1);
  EXPECT_TRUE(game.IsShown("marketing_offer_sofa_anchor"));
}

TEST_F(OffersOfAPhone, BeginNoSoonerThanTheStoreAnswers) {
  store.holds_products_back = true;
  game.Restart();
  game.ComeHome();
  OfferSurpriseBoxReward& box = *G::self->idle_mode->offer_surprise_box_reward.at(0);
  G::self->conf->Foreach<ConfSpecialOffersSurpriseBox>(
      [](ConfSpecialOffersSurpriseBox& conf) { conf.available_condition = ConfVEXA(); });
  box.IncProgress(box.GetTotalAmount());
  G::self->conf->Get<ConfSpecialOffer>("@marketing/offer/starter_pack").start_condition = ConfVEXA();
  for (const bool is_open : {false, true}) {
    if (is_open) store.AnswerProducts();
    game.LoseLevel();
    game.ComeHome();
    for (const char* offer : {"starter_pack", "coins_from_a_box"})
      EXPECT_EQ(StagedOffers::Find(offer).IsRunning(), is_open) << offer;
  }
}

}  // namespace
}  // namespace game
