// fmt writes durations, times and prices the way windows show them, in the current language.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/text/culture.h"
#include "core/text/format.h"
#include "core/time/date_time.h"

namespace game {

struct IntervalOptions {
  bool with_seconds = true, with_minutes = true;
  bool with_days = true;  // else they are written as hours
  bool short_time = false;
};

class fmt {
 public:
  struct IntervalSpec {
    explicit IntervalSpec(std::uint32_t seconds);
    std::int32_t days, hours, minutes, seconds;
  };

  // Formatter writes one argument by a form. With "interval" a number of seconds becomes a duration.
  struct Formatter {
    std::string Format(std::string_view form, const FormatArg& argument) const;
  };
  static constexpr Formatter formatter{};

  // FmtInterval gives the two largest units: "2d 3h", "5m 10s".
  static std::string FmtInterval(float seconds, bool leading_zero_minutes = false);
  static std::string FmtInterval(std::uint32_t seconds) { return FmtInterval(float(seconds)); }
  static std::string FmtTimer(std::uint32_t seconds);  // "04:05", "1:04:05" with two digits each
  static std::string FmtIntervalHuman(std::uint32_t seconds, IntervalOptions options = {});
  static std::string FmtIntervalApprox(std::uint32_t seconds);  // the largest whole unit
  static std::string IntervalConcat(std::int32_t value, std::string_view unit, std::string_view separator);
  static std::string IntervalEmpty();
  static std::string FmtLastOnline(DateTime now, std::uint32_t stamp);

  // TryFmtMultipliedPrice gives a store's price text times a factor, in the store's own way of writing: "4,99 €" x 2
  // gives "9,99 €". A text that can't be read comes back as it is, with a report; the answer is empty when its
  // separators make no sense.
  static std::string TryFmtMultipliedPrice(const std::string& price, float multiplier);
  static bool TryParseCurrency(NumberFormat& format, const std::u32string& digits, bool western, float& price,
                               bool& fractional);
  static bool IsFractional(const std::u32string& digits, std::int32_t position);

  static std::u32string ToWesternNumber(std::u32string text) {
    return ReplaceDigitsWith(std::move(text), U"0123456789");
  }
  static std::u32string ToEasternNumber(std::u32string text) {
    return ReplaceDigitsWith(std::move(text), U"٠١٢٣٤٥٦٧٨٩");
  }
  static std::u32string ToPersianNumber(std::u32string text) {
    return ReplaceDigitsWith(std::move(text), U"۰۱۲۳۴۵۶۷۸۹");
  }
  static std::u32string ReplaceDigitsWith(std::u32string text, std::u32string_view digits);
};

}  // namespace game
