/*
 * Checks that a setter's answer agrees with what the event stores, and that a batch written as a
 * line of text comes back with each event's class and values. The first test compares the answers
 * with the fields behind them. The second writes two events, reads them back, and then reads a
 * shortened line and one that isn't Base64.
 */
#include <gtest/gtest.h>

#include "records/analytics/app_events.h"
#include "records/analytics/report_ops.h"
#include "records/analytics/shop_events.h"

namespace game {
namespace {

TEST(Statistics, FactsGoWhereTheEventHasRoom) {
  EventSysAppStart start;
  EXPECT_TRUE(SetCountry(start, "FR"));
  EXPECT_EQ(start.country, "FR");
  EXPECT_TRUE(SetDerbyMarker(start, EnumRaceMarker::HasActiveRace));
  EXPECT_EQ(start.derby_marker, EnumRaceMarker::HasActiveRace);
  EXPECT_FALSE(SetSuspicions(start, 1));

  EventBillingPayment payment;
  EXPECT_FALSE(SetCountry(payment, "FR")) << "its sender sets the country";
  EXPECT_EQ(payment.country, "");
  EXPECT_TRUE(SetRegTime(payment, 7));
}

TEST(Statistics, ALineKeepsTheEventsAndTheirClasses) {
  EventScreenReached reached;
  reached.screen = 3;
  EventSpecialOfferPurchase purchase;
  AnalyticsEventPurchaseViewSpec spec;
  spec.nstats.exclude_usd_purchase = true;
  purchase.view_spec = spec;
  purchase.suspicions = 5;
  const std::string line = MsgPackReportSerializer::SerializeAsString({reached, purchase});

  const auto events = MsgPackReportSerializer::ParseString(line);
  ASSERT_EQ(events.size(), 2u);
  EXPECT_TRUE(IsExpedited(*events[0]));
  EXPECT_EQ(events[0].as<EventScreenReached>()->screen, 3);
  auto* bought = events[1].as<EventSpecialOfferPurchase>();
  ASSERT_TRUE(bought);
  EXPECT_EQ(bought->suspicions, 5) << "a view spec is passed over, and what follows it is read";
  EXPECT_FALSE(bought->view_spec.as<AnalyticsEventPurchaseViewSpec>());

  // The cut keeps about three quarters of the line and ends on a multiple of 4, because Base64
  // codes bytes in groups of four characters: 100 characters give 100 / 8 * 6 = 72. It must fall
  // inside the second event.
  EXPECT_EQ(MsgPackReportSerializer::ParseString(line.substr(0, line.size() / 8 * 6 / 4 * 4)).size(), 1u)
      << "a damaged line gives the events that were whole";
  EXPECT_TRUE(MsgPackReportSerializer::ParseString("no Base64!").empty());
}

}  // namespace
}  // namespace game
