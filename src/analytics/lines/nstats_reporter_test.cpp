#include "analytics/lines/nstats_reporter.h"

#include <gmock/gmock.h>

#include "battlepass/season_events.h"
#include "competitions/tournaments/tmnt_events.h"
#include "records/events/base.h"
#include "records/offers/base.h"
#include "records/world/characters.h"
#include "testing/board/test_levels.h"
#include "testing/heard_events.h"
#include "testing/no_payments.h"
#include "testing/stats_surroundings.h"

namespace game {
namespace {

using Lines = std::vector<std::string>;

struct CountedLines : StatsSurroundings, IEventWriter {
  CountedLines() : StatsSurroundings(AddRecords) {
    ProvideMetrics();
    conf.untracked_resources_types = {"ProtoDress"};
    reporter.emplace(*this, conf);
  }

  static void AddRecords(ConfigBundle& bundle) {
    Add<ConfSpecialOffer>(bundle, "@marketing/offer/sofa");
    Add<ProtoItem>(bundle, "@marketing/offer/plans_for_you/spring");
    Add<ProtoItem>(bundle, "@season/jigsaw");
    Add<ProtoDress>(bundle, "@dress");
    ConfGvntBase gvnt;
    gvnt.gvnt_type = EnumGvntType::FlowerFest;
    bundle.Add("@gvnt/flowers", gvnt);
  }
  void ProvideMetrics() { StatsUtil::ProvideMetrics({levels.manager, payments}, UserSegmentation(segments)); }

  // A "+" marks those that carry resources.
  void Write(const std::string& path, const Resources& received, const Resources& spent, std::int64_t times,
             const oakstats::Fields&) override {
    const bool has_resources = !received.empty() || !spent.empty();
    lines.push_back(path + (times == 1 ? "" : " x" + std::to_string(times)) + (has_resources ? " +" : ""));
  }
  void Write(const oakstats::Payment& payment) override { lines.push_back(oakstats::encode(payment.getFields())); }

  Lines Of(AnalyticsEvent& event) {
    reporter->ReportEvent(event);
    return std::exchange(lines, {});
  }

  TestLevels levels;
  NoPayments payments;
  ConfAnalyticsUserSegmentation segments;
  ConfNStatsAnalyticsReporter conf;
  std::optional<NStatsAnalyticsReporter> reporter;
  Lines lines;
};

TEST(NStatsReporter, CountsEachEventUnderItsPaths) {
  RegisterSeasonEvents();
  RegisterTournamentEvents();
  const std::string level = R"("sequence": "@m3/sequences/main", "level_num": 12, "attempt": 1, )";
  const std::string coins = R"([{"id": "@item/stock/money", "amount": 30}])";
  const std::string hammer = R"([{"id": "@m3/boosters/hammer", "amount": 1}])";
  const std::string offer = R"("offer_proto_id": "@marketing/offer/sofa", )";
  const std::tuple<const char*, std::string, Lines> cases[] = {
      {"EventM3LevelFinished", level + R"("won": 1, "res_received": )" + coins, {}},
      {"EventM3LevelFinished",
       level + R"("won": 1, "res_spent": )" + hammer,
       {"/level/win/lvl_12/attempt_1 +", "resources/spent/default/m3_boosters_hammer/level/win/lvl_12/attempt_1"}},
      {"EventM3UseBonusMoves", level + R"("seed": 1)", {"/level/use_bonus_moves/lvl_12/attempt_1"}},
      {"EventM3BuyMoves", R"("res_spent": )" + coins, {}},
      {"EventM3BuyMoves", R"("continue_step": 2, "ab_group_index": 26)", {"buy_moves/ab_testing/Z1/step_2"}},
      {"EventPurchaseBooster",
       R"("res_spent": )" + coins + R"(, "res_received": )" + hammer,
       {"booster/purchase +", "resources/received/default/m3_boosters_hammer/booster/purchase",
        "resources/spent/default/item_stock_money/m3_boosters_hammer/booster/purchase x30"}},
      {"EventMonthlyReward",
       R"("day_id": 3, "res_received": [{"id": "@dress", "amount": 1}])",
       {"daily/cumulative/day_3"}},
      {"EventSpecialOfferPurchase",
       offer + R"("offer_pack_1": 5, "offer_pack_3": 10, "ab_group_index": 1,
         "offer_pack_index": 1, "offer_usd_purchase": 5, "billing_table_grade": 3,
         "plan_id": "@marketing/offer/plans_for_you/spring")",
       {"marketing_offer/sofa_5_10_B/purchase/5usd/1/RICH",
        "marketing_plans/spring/marketing_offer/sofa_5_10_B/purchase/5usd/1"}},
      {"EventSpecialOfferPurchase", offer + R"("sku": "")", {"marketing_offer/sofa/purchase_free/UNKNOWN"}},
      {"EventSpecialOfferClaimReward", offer + R"("reward_order": 2)", {"marketing_offer/sofa/claim_reward_2/UNKNOWN"}},
      {"EventRewardedAdImpression",
       R"("placement_id": 1, "status": 204, "error_msg": "no fill: 5.1!")",
       {"rewarded_ad/error/VictoryScreen//SysSDKNoFill/no_fill_5.1_"}},
      {"EventRewardedAdImpression",
       R"("placement_id": 101, "status": 205, "sdk_placement": "wall")",
       {"offerwall/display_cancelled/wall"}},
      {"EventRewardedAdImpression",
       R"("placement_id": 8, "temp_res_received": )" + hammer,
       {"rewarded_ad/success/GvntFlowerFestBoostPot",
        "temp_resources_received/default/m3_boosters_hammer/rewarded_ad/GvntFlowerFestBoostPot",
        "/gvnt/flower_fest/speedup_plant_ad"}},
      {"EventAppleLogin", R"("status": 2, "name": "title", "res_received": )" + coins, {"apple_login/cancelled/title"}},
      {"EventAppleLogin", R"("status": 3)", {}},
      {"EventGvntAction", R"("gvnt_type": 1, "action_name": "open")", {"/gvnt/flowers/open"}},
      {"EventGvntAction", R"("gvnt_type": 1, "action_name": "did_earn_item_2")", {}},
      {"EventMergeFieldItemMerged", R"("res_received": )" + coins, {}},
      {"EventMesaProgressFunnel",
       R"("mesa_id": "@season/jigsaw", "current_attempt": 3, "funnel_type": "Started")",
       {"/mesa/jigsaw/started/attempt_03", "/mesa/starts/jigsaw"}},
      {"EventMesaProgressFunnel", R"("funnel_type": "RewardUnlocked")", {}},
      {"EventBattlePassRewardEvent",
       R"("battle_pass_proto_id": "@season/jigsaw", "claim_reward": 4, "is_vip": 1)",
       {"/battle_pass/jigsaw/reward_event/claim_vip/4"}},
      {"EventTmntPlaceReward", R"("tmnt_type": 3, "place": 11)", {"/tmnt/clubs/place_11_20"}},
      {"EventTmntPlaceReward", R"("tmnt_type": 9, "place": 101)", {"/tmnt/unknown/place_common"}},
      {"EventTmntMedalEarned", R"("medal": 1)", {"/tmnt/individual/golden_medal"}},
      {"EventBoostersRegenPeriodic", "", {}},
      {"EventBoostersRegenPeriodic",
       R"("res_received": [{"id": 5, "amount": 1}])",
       {"/misc/EventBoostersRegenPeriodic +",
        "resources/received/default/" + std::string(3, '?') + "/misc/EventBoostersRegenPeriodic"}},
  };
  CountedLines counted;
  for (const auto& [type, fields, lines] : cases)
    EXPECT_EQ(counted.Of(*counted.EventFrom(type, "{" + fields + "}")), lines) << type << " " << fields;
}

TEST(NStatsReporter, CountsAFirstPaymentInEveryWayAndTellsTheOtherChannels) {
  CountedLines counted;
  const HeardEvents heard;
  const auto payment = counted.EventFrom("EventBillingPayment", R"({"sku": "pack", "tx_id": "T1", "currency": "EUR",
      "revenue": 5, "payments_count": 1, "billing_table": 9, "res_received": [{"id": "@item/stock/money_paid", "amount": 500}]})");
  EXPECT_THAT(
      counted.Of(*payment),
      testing::ElementsAre(
          "/billing/payment/pack +", "resources/received/default/item_stock_money_paid/billing/payment/pack x500",
          testing::EndsWith("currency=USD&money=5&game_currency=item_stock_money_paid&game_amount=500"),
          "/billing/first_payment/pack", "billing/count_by_currency/EUR", "billing/sum_by_currency/EUR x5",
          "billing/count_by_item/pack", "billing/sum_by_item/pack x5", "billing/count_by_table/table_9",
          "billing/sum_by_table/table_9 x5"));
  const auto events = heard.Of<EventGame>();
  ASSERT_EQ(events.size(), 7u);
  EXPECT_EQ(events.front().path, "billing/first_payment/pack");
  EXPECT_EQ(events.back().count, 5);
}

TEST(NStatsReporter, LeavesOutThePricesThatAnOfferExcludes) {
  CountedLines counted;
  AnalyticsEventPurchaseViewSpec view;
  view.nstats.exclude_usd_purchase = true;
  EventSpecialOfferPurchase event;
  event.offer_usd_purchase = 5;
  event.offer_coins_purchase = 900;
  event.view_spec = view;
  EXPECT_EQ(counted.Of(event), Lines{"marketing_offer//purchase/900coins/UNKNOWN"});
}

}  // namespace
}  // namespace game
