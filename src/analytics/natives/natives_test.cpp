#include <gtest/gtest.h>

#include "analytics/natives/analytics_natives.h"
#include "analytics/remote_switch.h"
#include "progression/inventory/infinity_stock.h"
#include "records/shop/ads.h"
#include "save/configs.h"
#include "script/binding/native.h"
#include "testing/game/played_game.h"
#include "testing/game/test_ads.h"
#include "testing/heard_events.h"
#include "testing/test_scripts.h"

namespace game {
namespace {

using vexa::Call;

TEST(AnalyticsNatives, AnswerFromTheRunningGame) {
  PlayedGame game({.level = 5, .knows_everything = true});
  game.ComeHome();
  Preferences::Get().SetInt(MockRemoteSwitch::MakeKey("unlocked"), 40);
  const double now = G::time_stamp();
  const double running = Configs::ID("@ab_tests/m3_buy_moves_steps"), hammer = double(EnumStock::M3_BOOSTER_HAMMER);

  AdsSettings().placements.clear();  // a save asks their conditions, and the game's own scripts are about to go
  TestScripts scripts{&AnalyticsNatives(), &PlayerInfoNatives(), &OfferNatives()};
  const std::pair<decltype(Call("")), double> cases[] = {
      {Call("PlayerInfoGetCurrentM3Level"), 5},
      {Call("ABGetGroup", running), 0},
      {Call("ABGetStatus", running), double(EnumABTestClientStatus::Active)},
      {Call("ABGetGroup", 12345), -1},
      {Call("ABGetStatus", 12345), 0},
      {Call("RemoteSwitchGetInt", "unlocked"), 40},
      {Call("IsInPeriod", now, now), true},
      {Call("IsInPeriod", -1, now), true},
      {Call("TimeUntil", now), true},
      {Call("TimeAfter", now), false},
      {Call("LocalTimeInRange", 0, 24), true},
      {Call("LocalTimeInRange", 22, 6), false},
      {Call("LimitIsMax", double(EnumLimit::remote_offer_load_dlc)), false},
      {Call("CostOfBuyingMoves"), 0},
      {Call("MarketingRemoteOffer", 12345), false},
  };
  for (const auto& each : cases)
    EXPECT_EQ(scripts.Run({vexa::Return(each.first)})->num(), each.second) << "case " << &each - cases;

  const HeardEvents heard;
  scripts.Run({Call("AnalyticsGrantFreeBoosterBegin", hammer)});
  game.inventory().Add(EnumStock::M3_BOOSTER_HAMMER, 2);
  scripts.Run({Call("AnalyticsCommit"), Call("AnalyticsTrackExtraMoves", 5), Call("AddInfinityStock", hammer, 60),
               Call("AddInfinityStock", hammer, 30)});
  const auto grant = heard.Of<EventGrantTutorialBooster>().at(0);
  EXPECT_EQ(grant.level_num, 5u);
  EXPECT_EQ(grant.res_received.at(0).amount, 2);
  EXPECT_EQ(heard.Of<EventSpendBooster>().at(0).res_received.at(0).id, std::uint32_t(EnumStock::M3_MOVE));
  EXPECT_EQ(G::self->infinity_stock->GetTimeLeft(std::uint32_t(hammer)), 90u);
}

}  // namespace
}  // namespace game
