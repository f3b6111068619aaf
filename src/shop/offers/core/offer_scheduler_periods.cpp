#include "shop/offers/core/offer_scheduler_periods.h"

#include <algorithm>

#include "core/time/time_utils.h"
#include "engine/base/numbers.h"
#include "script/runtime/conditions.h"
#include "shop/offers/core/special_offer.h"

namespace game {

namespace {

double SecondsIntoWeek(const ConfSpecialOfferRunPeriodSpec& point) {
  constexpr int DAY = 86400;
  const int day = point.day_of_week == EnumDayOfWeek::Sunday ? 6 : int(point.day_of_week) - 1;
  return double(day) * DAY + point.time_of_day;
}

}  // namespace

OfferSchedulerPeriods::Window OfferSchedulerPeriods::CalculatePeriodDateTime(DateTime now,
                                                                             const ConfSpecialOfferRunPeriodSpec& begin,
                                                                             const ConfSpecialOfferRunPeriodSpec& end) {
  const DateTime week = TimeUtils::BeginOfWeek(now).WithKind(DateKind::Local);
  Window window{week.AddSeconds(SecondsIntoWeek(begin)), week.AddSeconds(SecondsIntoWeek(end))};
  if (window.begin <= window.end) return window;
  if (now >= window.begin)
    window.end = window.end.AddDays(7);
  else
    window.begin = window.begin.AddDays(-7);
  return window;
}

bool OfferSchedulerPeriods::Matches(const ConfSpecialOfferRunPeriod& period, const SpecialOffer& offer) {
  const DateTime now = ToDateTime(offer.GetTimeStamp());
  const Window start = CalculatePeriodDateTime(now, period.start_from, period.start_until);
  const DateTime end = CalculatePeriodDateTime(now, period.start_from, period.finish).end;
  if (now < start.begin || now > start.end || now >= end) return false;
  if (offer.finish_stamp == 0) return true;
  const DateTime finish = ToDateTime(offer.finish_stamp);
  return finish < start.begin || finish > end;
}

bool OfferSchedulerPeriods::TryRunPeriodsMatch(const SpecialOffer& offer) {
  const auto found = std::ranges::find_if(run_periods, [&](const auto& period) { return Matches(period, offer); });
  last_matched_period = found != run_periods.end() ? &*found : nullptr;
  return last_matched_period != nullptr;
}

// Without its periods an offer runs for its duration. If it has none, it would begin anew every second.
bool OfferSchedulerPeriods::ShouldStartOffer(const SpecialOffer& offer) {
  if (!MayStartAgain(offer)) return false;
  return CheckVEXACondition(run_periods_availability_condition) ? TryRunPeriodsMatch(offer) : offer.conf->duration != 0;
}

std::uint32_t OfferSchedulerPeriods::GetOfferTimeLeft(const SpecialOffer& offer) const {
  if (offer.finish_stamp == 0) return OfferScheduler::GetOfferTimeLeft(offer);
  return offer.finish_stamp - std::min(offer.finish_stamp, offer.GetTimeStamp());
}

// A period that was found before the condition failed may be over by now.
void OfferSchedulerPeriods::Start(SpecialOffer& offer, SpecialOfferReminder* reminder) {
  OfferScheduler::Start(offer, reminder);
  if (!last_matched_period) return;
  const DateTime now = ToDateTime(offer.GetTimeStamp());
  const auto& [begin, end] = CalculatePeriodDateTime(now, last_matched_period->start_from, last_matched_period->finish);
  if (end > now) offer.ScheduleFinish(std::uint32_t(ToInt64(ToStamp(end))));
}

}  // namespace game
