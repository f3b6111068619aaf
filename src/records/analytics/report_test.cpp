#include "records/analytics/report_ops.h"

#include <gtest/gtest.h>

#include "records/analytics/app_events.h"
#include "records/analytics/shop_events.h"
#include "records/meta_data.h"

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

TEST(Statistics, AReportKeepsItsEventsAndTheirClasses) {
  AnalyticsReport report;
  EventScreenReached reached;
  reached.screen = 3;
  report.events.push_back(reached);
  EventSpecialOfferPurchase purchase;
  AnalyticsEventPurchaseViewSpec spec;
  spec.nstats.exclude_usd_purchase = true;
  purchase.view_spec = spec;
  purchase.suspicions = 5;
  report.events.push_back(purchase);

  std::string bytes;
  ASSERT_EQ(MetaData::Save(report, bytes), MetaIoError::NONE);
  AnalyticsReport read;
  ASSERT_EQ(MetaData::Load(read, statgen::AutogenBundle::createById, bytes), MetaIoError::NONE);

  ASSERT_EQ(read.events.size(), 2u);
  EXPECT_TRUE(isExpedited(*read.events[0]));
  EXPECT_EQ(read.events[0].as<EventScreenReached>()->screen, 3);
  auto* bought = read.events[1].as<EventSpecialOfferPurchase>();
  ASSERT_TRUE(bought);
  EXPECT_EQ(bought->suspicions, 5) << "a view spec is passed over, and what follows it is read";
  EXPECT_FALSE(bought->view_spec.as<AnalyticsEventPurchaseViewSpec>());
}

}  // namespace
}  // namespace game
