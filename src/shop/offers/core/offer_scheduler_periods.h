// OfferSchedulerPeriods lets an offer run on certain days of the week, in the device's local time. A period may cross
// the end of the week, which begins on Monday.
#pragma once

#include <vector>

#include "core/time/date_time.h"
#include "records/offers/base.h"
#include "shop/offers/core/offer_scheduler.h"

namespace game {

class OfferSchedulerPeriods final : public OfferScheduler {
 public:
  // The periods count while the condition holds.
  OfferSchedulerPeriods(const std::vector<ConfSpecialOfferRunPeriod>& run_periods,
                        const ConfVEXA& run_periods_availability_condition)
      : run_periods(run_periods), run_periods_availability_condition(run_periods_availability_condition) {}

  bool ShouldStartOffer(const SpecialOffer& offer) override;
  std::uint32_t GetOfferTimeLeft(const SpecialOffer& offer) const override;
  void Start(SpecialOffer& offer, SpecialOfferReminder* reminder) override;

 private:
  struct Window {
    DateTime begin, end;
  };
  // CalculatePeriodDateTime returns the period in which `now` lies, or else the next or the last one.
  static Window CalculatePeriodDateTime(DateTime now, const ConfSpecialOfferRunPeriodSpec& begin,
                                        const ConfSpecialOfferRunPeriodSpec& end);
  static bool Matches(const ConfSpecialOfferRunPeriod& period, const SpecialOffer& offer);
  bool TryRunPeriodsMatch(const SpecialOffer& offer);

  const std::vector<ConfSpecialOfferRunPeriod>& run_periods;
  const ConfVEXA& run_periods_availability_condition;
  const ConfSpecialOfferRunPeriod* last_matched_period = nullptr;
};

}  // namespace game
