/*
 * Asks ICU for the pattern that the culture's language uses for a full month name and a day, and
 * writes the date by it.
 */
#include "core/text/month_and_day.h"

#include <unicode/datefmt.h>
#include <unicode/timezone.h>

#include <memory>

namespace game {

std::string MonthAndDay(DateTime date, const Culture& culture) {
  UErrorCode status = U_ZERO_ERROR;
  const icu::Locale locale = icu::Locale::forLanguageTag(culture.code.empty() ? "en" : culture.code, status);
  const std::unique_ptr<icu::DateFormat> form(icu::DateFormat::createInstanceForSkeleton("MMMMd", locale, status));
  // Without a pattern the date is written in digits, as "6/5".
  if (U_FAILURE(status)) return std::to_string(date.Month()) + "/" + std::to_string(date.Day());
  form->setTimeZone(*icu::TimeZone::getGMT());  // the date is written as it stands
  icu::UnicodeString written;
  std::string text;
  // ICU counts in milliseconds since the Unix epoch.
  return form->format(date.SecondsSince(UnixEpoch) * 1000, written).toUTF8String(text);
}

}  // namespace game
