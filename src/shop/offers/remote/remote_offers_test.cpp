// Offers that the remote offers service launches.
#include <gmock/gmock.h>

#include "net/content/dlc_dependencies.h"
#include "progression/inventory/limits.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "shop/billing/billing.h"
#include "shop/offers/core/special_offers_manager.h"
#include "shop/offers/core/special_offers_sub_manager_regular.h"
#include "shop/offers/kinds/special_offer_gift_for_payment.h"
#include "shop/offers/remote/loom_log.h"
#include "shop/offers/remote/remote_offers_bridge.h"
#include "testing/game/live_script.h"
#include "testing/game/played_game.h"
#include "testing/game/staged_offers.h"
#include "testing/gateway/remote_offers_service.h"

namespace game {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

// A level 30 player at home, connected to a test service. Tests build the service's reply as JSON
// text with Entry, Timetable and Gift, hand it to Sync, and compare the ids that the bridge then
// holds.
struct RemoteOffers : testing::Test {
  RemoteOffers() {
    game.Set(Settings::SOUK_WEB_HOST, Gateway::Url(RemoteOffersService::PATH));
    game.Set(Settings::SOUK_TOKEN, RemoteOffersService::TOKEN);
    game.ComeHome();
    Connect();
  }
  static RemoteOffersBridge& bridge() { return *G::self->remote_offers; }
  RemoteOffersService& service() { return game.gateway.Get<RemoteOffersService>(); }

  // Puts a new bridge in place of the old one. Settings that it is to work with must be set
  // before.
  void Connect() {
    G::self->remote_offers = std::make_unique<RemoteOffersBridge>(http, EnumRemoteOfferState::ON);
    game.Set(loom::Log::is_on, true);
  }
  // Returns the held ids in rising order, such as "7;9;". It asks for 1 to 299 only, so ids used
  // in tests must stay below 300.
  std::string Sync(std::string timetable) {
    service().timetable = std::move(timetable);
    bridge().Sync();
    Exchange();
    std::string held;
    for (std::uint32_t id = 1; id < 300; ++id)
      if (bridge().GetOfferById(id)) held += std::to_string(id) + ";";
    return held;
  }
  // Requests move on only when they are pumped, so 60 frames of 0.05 are played, 3 seconds of game
  // time in all.
  void Exchange() {
    for (int frame = 0; frame < 60; ++frame) {
      http.Pump();
      game.Step(0.05f);
    }
  }
  // An offer of gifts for payments, until the year 2096.
  static std::string Entry(const std::string& id, const std::string& spec = "", const std::string& filters = "") {
    // The arguments are pasted in as they are, without quotes or escaping. This lets a test write
    // an id of -3 or a filter that is just 17.
    return R"({"id": )" + id + R"(, "type": 1, "timespan": {"from": 1, "until": 4000000000}, "spec": {)" + spec +
           R"(}, "filters": [)" + filters + "]}";
  }
  static std::string Timetable(const std::string& offers, const std::string& removed = "") {
    return R"({"payload": {"offers": [)" + offers + R"(], "remove_offer_ids": [)" + removed + "]}}";
  }
  // The amount is text as well, so that -5 and 1e300 can be tried.
  static std::string Gift(const std::string& item, const std::string& amount) {
    return R"("pack_refs": [{"pack_refs": [{"pack_ref": {"group_id": "BankCoinsOffers", "index": 1}, "rewards": [)"
           R"({"billing_grade": "MIDDLE", "items": [{"proto_id": ")" +
           item + R"(", "amount": )" + amount + "}]}]}]}]";
  }
  static std::string Many(int count) {
    std::string all;
    for (int id = 1; id <= count; ++id) all += (id == 1 ? "" : ",") + Entry(std::to_string(id));
    return all;
  }

  // Declared before the game and so destroyed after it; the bridge is made with a reference to it.
  Http http;
  PlayedGame game{{.level = 30, .knows_everything = true, .with_server = true}};
};

// The cases share one bridge and run in order, so what a case expects includes what earlier ones
// left: 7 stays from the first, and 9 joins it later. A reply that is broken or refused must leave
// the held offers as they were. Moving or removing a case changes what the following ones should
// expect.
TEST_F(RemoteOffers, AreTakenWhenTheyAreMeantForThePlayerAndTheGameCanUseThem) {
  struct Case {
    std::string what, reply, held;
  };
  // The player's level is 30, so a filter on 31 refuses the offer, while the pair 40 and 20 admits
  // it though the higher number comes first.
  const std::string level = R"({"type": 1, "op_code": )", sound = Gift("@m3/boosters/hammer", "2");
  // The first element names Case so that the type of the list can be deduced; the others may then
  // be bare braces.
  for (const Case& it : {
           Case{"a sound one", Timetable(Entry("7", sound)), "7;"},
           {"for high levels", Timetable(Entry("8", "", level + R"(1, "value": [31]})")), "7;"},
           {"for this level", Timetable(Entry("8", "", level + R"(0, "value": [40, 20]})")), "7;8;"},
           {"taken back", Timetable("", "8, 99"), "7;"},
           {"for nobody knows whom", Timetable(Entry("8", "", level + R"(1, "value": 31})")), "7;"},
           {"with a filter that is none", Timetable(Entry("8", "", "17")), "7;"},
           {"no JSON", R"({"payload": {"offers": [)", "7;"},
           {"something else", R"({"payload": {"offers": "all", "remove_offer_ids": 7}})", "7;"},
           {"nonsense beside a sound one", Timetable("17, " + Entry("-3") + "," + Entry("9")), "7;9;"},
           {"unknown goods", Timetable(Entry("10", Gift("@item/moon", "1"))), "7;9;"},
           {"gifts that take away", Timetable(Entry("10", Gift("@m3/boosters/hammer", "-5"))), "7;9;"},
           {"more than can be counted", Timetable(Entry("10", Gift("@m3/boosters/hammer", "1e300"))), "7;9;"},
           {"a file elsewhere", Timetable(Entry("10", R"("window": "../../../secret")")), "7;9;"},
           {"too many", Timetable(Many(201)), "7;9;"},
           {"too much", Timetable(Entry("10", R"("panel_icon": ")" + std::string(2 << 20, 'x') + "\"")), "7;9;"},
       })
    EXPECT_EQ(Sync(it.reply), it.held) << it.what;

  // No Sync follows the restart, so offer 9 can come only from what was stored.
  game.Restart();
  Connect();
  EXPECT_TRUE(bridge().GetOfferById(9)) << "they are kept on the device";
  EXPECT_TRUE(StagedOffers::Run("starter_pack").IsRunning());
  EXPECT_THAT(Log::History(), AllOf(HasSubstr("LOOM"), Not(HasSubstr(RemoteOffersService::TOKEN))));
}

// Follows one offer from its start through a payment to its withdrawal. The service refuses
// statistics at first, to show that they wait and arrive later.
TEST_F(RemoteOffers, SayWhatThePlayerGetsForAPayment) {
  ASSERT_EQ(Sync(Timetable(Entry("7", R"("duration": 7200, )" + Gift("@m3/boosters/hammer", "3")))), "7;");
  auto& regular = *G::self->special_offers->GetSubManager<SpecialOffersSubManagerRegular>();
  SpecialOffer& gift = *regular.OfferByProtoId(G::self->conf->ValidID("@marketing/offer/gift_for_payment"));
  service().statistics_status = 500;
  regular.ForceStart(gift);
  Exchange();
  EXPECT_TRUE(gift.IsRunning());
  // 7200 seconds less the 3 that Exchange plays is about 7197; the check takes 7192 to 7200.
  EXPECT_NEAR(gift.GetOfferTimeLeft(), 7196, 4);
  EXPECT_TRUE(service().statistics.empty());

  // Counted before the purchase, as only the difference shows the gift: the 3 hammers given to
  // Gift above.
  const std::int64_t before = game.Has(EnumStock::M3_BOOSTER_HAMMER);
  service().statistics_status = 200;
  G::self->billing->Purchase(*StagedOffers::Pack("coins_2"));
  game.ComeHome();
  Exchange();
  EXPECT_EQ(game.Has(EnumStock::M3_BOOSTER_HAMMER), before + 3);
  ASSERT_FALSE(service().statistics.empty());
  // The event refused with 500 is still in the log when a later one sets off SendLog again, so the
  // first body that is accepted holds both types.
  EXPECT_THAT(service().statistics.front(), AllOf(HasSubstr(R"("offer_id":7,"type":0)"), HasSubstr(R"("type":2)")))
      << "what wasn't taken is sent again";

  // Drops what the limits hold for offer 7, so that the first run doesn't bear on the second
  // start.
  game.root().limits->Remove({EnumLimit::remote_offer, 7});
  regular.ForceStart(gift);
  ASSERT_TRUE(gift.IsRunning());
  Sync(Timetable("", "7"));
  EXPECT_FALSE(gift.IsRunning()) << "the service has taken it back";
}

// Looks that don't exist are no reason to refuse an offer, unlike the window path with "../" in
// the first test. The offer is held, starts, and its window still opens.
TEST_F(RemoteOffers, KeepTheGamesOwnLooksWhenTheirsAreMissing) {
  const std::string looks =
      R"("panel_icon": "no/such/icon", "window": "no/such/window", "golden_counter_icon": "none",)"
      R"("failed_screen_extra_icon": "none", "bank_extra_icon": "none", "tooltip_prefab": "none")";
  ASSERT_EQ(Sync(Timetable(Entry("7", looks))), "7;");
  auto& regular = *G::self->special_offers->GetSubManager<SpecialOffersSubManagerRegular>();
  SpecialOffer& gift = *regular.OfferByProtoId(G::self->conf->ValidID("@marketing/offer/gift_for_payment"));
  regular.ForceStart(gift);
  game.WinLevel();
  game.ComeHome();
  gift.OnHUDIconClick(true);
  EXPECT_TRUE(game.WaitFor("UIGiftForPayment"));
}

TEST_F(RemoteOffers, LeaveNoTraceWhenTheyAreTakenBack) {
  const SpecialOffer& gift = StagedOffers::Find("gift_for_payment");
  // Read before the first Sync, because a remote offer changes the record itself: the duration
  // becomes 7200 and must return to this value.
  const std::uint32_t own = gift.conf->duration;
  Sync(Timetable(Entry("7", R"("duration": 7200)")));
  EXPECT_EQ(gift.conf->duration, 7200u);
  Sync(Timetable("", "7"));
  EXPECT_EQ(gift.conf->duration, own);
}

// One game offer serves two remote ones in turn. The second reply brings 8 and takes back 7 at
// once, and the offer must then run for 8.
TEST_F(RemoteOffers, MakeWayForTheNextWhenTheyAreTakenBack) {
  // With an empty condition nothing in it can keep Check from starting the offer.
  G::self->conf->Get<ConfSpecialOfferGiftForPayment>("@marketing/offer/gift_for_payment").start_condition = {};
  const SpecialOffer& gift = StagedOffers::Find("gift_for_payment");
  for (const auto& [id, last] : {std::pair(7u, ""), {8u, "7"}}) {
    // 604800 seconds are 7 days, so neither offer runs out by itself during the test.
    Sync(Timetable(Entry(std::to_string(id), R"("duration": 604800)"), last));
    G::self->special_offers->Check(true);
    EXPECT_TRUE(gift.IsRunning());
    EXPECT_EQ(gift.remote_offer_id, id);
  }
}

TEST_F(RemoteOffers, MayBeginWhenTheirFilesAreThereUntilTheyWereShownOftenEnough) {
  G::self->conf->Get<ConfSpecialOffersPlan>("@marketing/offer/plan").remote_offer = EnumRemoteOfferState::ON;
  const double gift = G::self->conf->ValidID("@marketing/offer/gift_for_payment");
  // Runs the script anew at each call, so the three answers below show the state at that moment.
  const auto may_begin = [=] { return RunLiveScript({vexa::Return(vexa::Call("MarketingRemoteOffer", gift))}); };
  Sync(Timetable(Entry("7", R"("require_bundles": ["gifts"])")));
  game.ExpectError("no such spec");
  // The bundle "gifts" has not been reported as downloaded yet.
  EXPECT_FALSE(may_begin());
  DataGame downloaded;
  DataDLCBundleStatus& gifts = downloaded.dlc_bundle_status.emplace_back();
  gifts.bundle_name = "gifts";
  gifts.status = EnumDLCBundleStatus::DownloadedOK;
  G::self->dlc_dependencies->Load(downloaded);
  EXPECT_TRUE(may_begin());
  // A single count is enough to bar the offer, although its files are there.
  bridge().IncOfferLimit(7);
  EXPECT_FALSE(may_begin());
}

// The address differs from the fixture's in using plain http. Connect has to follow the change,
// since the fixture has already made a bridge with the other address.
TEST_F(RemoteOffers, GiveTheTokenToNobodyWithoutEncryption) {
  game.Set(Settings::SOUK_WEB_HOST, "http://gateway.test/remote_offers/");
  Connect();
  EXPECT_FALSE(bridge().IsEnabled());
}

}  // namespace
}  // namespace game
