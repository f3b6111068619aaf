/*
 * Writes numbers, durations, last visits and multiplied store prices as text for the player.
 * Durations are split into units, by Take from a float or by IntervalSpec from whole seconds, and
 * joined with localized unit names. A price passes through TryFmtMultipliedPrice, which cuts the
 * number out of its text, lets TryParseCurrency find the separators, and writes the product back
 * with the same separators and digits. Formatter sends forms that begin with "interval" to
 * FmtInterval and leaves others to the argument.
 */
#include "common/fmt.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "common/l.h"
#include "core/log.h"
#include "core/text/characters.h"
#include "core/time/time_utils.h"
#include "engine/base/error.h"
#include "engine/base/numbers.h"
#include "engine/base/utf8.h"

namespace game {
namespace {

constexpr std::string_view NO_BREAK_SPACE = "\u00A0";
constexpr std::u32string_view EASTERN_DIGITS = U"٠١٢٣٤٥٦٧٨٩";
constexpr std::u32string_view PERSIAN_DIGITS = U"۰۱۲۳۴۵۶۷۸۹";
constexpr std::u32string_view ANY_DIGIT = U"0123456789٠١٢٣٤٥٦٧٨٩۰۱۲۳۴۵۶۷۸۹";
// TryParseCurrency tries these in order and keeps the first that fits. The empty one leads, so a
// number without groups is written back without them.
constexpr std::string_view GROUP_SEPARATORS[] = {"", " ", "\u00A0", ".", ",", "'", "\u02D9", "\u2019", "\u066C"};
constexpr char32_t EASTERN_GROUPS = U'\u066C';
constexpr std::u32string_view DECIMAL_SEPARATORS = U".\u066C,\u066B";
constexpr std::string_view NO_SEPARATOR = "INVALID";  // which no price contains

bool HasAny(std::u32string_view text, std::u32string_view of) {
  return text.find_first_of(of) != text.npos;
}

// `Take` takes as many whole units off the seconds as there are, and gives their number.
std::int32_t Take(float& seconds, float unit) {
  const std::int32_t whole = ToInt(std::floor(seconds / unit));
  seconds -= float(whole) * unit;
  return whole;
}

// ParseNumber accepts the format's group separators anywhere before its decimal separator.
bool ParseNumber(std::string_view text, const NumberFormat& format, float& value) {
  // Gathers the digits without group separators and with '.' as the point, the one from_chars
  // knows: "1 234,5" becomes "1234.5". A group separator at the start, or any separator after the
  // point, fails.
  std::string plain;
  bool point = false;
  while (!text.empty()) {
    if (!point && !format.group_separator.empty() && text.starts_with(format.group_separator)) {
      if (plain.empty()) return false;
      text.remove_prefix(format.group_separator.size());
    } else if (!point && text.starts_with(format.decimal_separator)) {
      plain += '.';
      point = true;
      text.remove_prefix(format.decimal_separator.size());
    } else if (text[0] >= '0' && text[0] <= '9') {
      plain += text[0];
      text.remove_prefix(1);
    } else {
      return false;
    }
  }
  // Empty text fails here too, as from_chars finds no number in it.
  const auto [end, error] = std::from_chars(plain.data(), plain.data() + plain.size(), value);
  return error == std::errc() && end == plain.data() + plain.size();
}

}  // namespace

// 90061 seconds give 1 day, 1 hour, 1 minute and 1 second.
fmt::IntervalSpec::IntervalSpec(std::uint32_t all) {
  const auto rest = std::int32_t(all);
  days = rest / 86'400;
  hours = rest % 86'400 / 3600;
  minutes = rest % 3600 / 60;
  seconds = rest % 60;
}

std::string fmt::Formatter::Format(std::string_view form, const FormatArg& argument) const {
  const auto* text = std::get_if<std::string_view>(&argument.Get());
  // Text such as "12.5" is formatted again as the number it spells. The second pass gets a float,
  // so it can't come back here.
  if (text && text->find('.') != text->npos)
    if (const auto number = ParseNumber(*text)) return Format(form, float(*number));
  if (!form.starts_with("interval")) {
    std::string out;
    argument.AppendTo(out, form, Culture::Current());
    return out;
  }
  if (text) {
    std::uint32_t seconds = 0;
    const auto [end, error] = std::from_chars(text->data(), text->data() + text->size(), seconds);
    // "90" is split into minutes and seconds; text that is not digits to its end is shown as it
    // stands, with the unit for seconds.
    const bool is_whole = error == std::errc() && end == text->data() + text->size();
    return is_whole ? FmtInterval(seconds) : L::T("{0} сек", {*text});
  }
  if (const auto* whole = std::get_if<std::int64_t>(&argument.Get())) return FmtInterval(std::uint32_t(*whole));
  if (const auto* natural = std::get_if<std::uint64_t>(&argument.Get())) return FmtInterval(std::uint32_t(*natural));
  // What is neither text nor whole, such as the float from above, is shown in seconds with one
  // decimal and not split.
  return L::T("{0} сек", {Format("0.0", argument)});
}

std::string fmt::FmtInterval(float x, bool leading_zero_minutes) {
  // The order matters, as each Take leaves the rest in x: 3725 gives 0 days, 1 hour, 2 minutes,
  // and 5 stays in x.
  const std::int32_t days = Take(x, 86'400), hours = Take(x, 3600), minutes = Take(x, 60);
  if (days == 0 && hours == 0 && minutes == 0) return L::T(leading_zero_minutes ? "0м {0}с" : "{0}с", {x});
  // Two units at most are shown: 90061 seconds give 1 day and 1 hour, and the rest is dropped.
  if (days >= 1) return L::T("{0}д", {days}) + " " + L::T("{0}ч", {hours});
  if (hours < 0) return FormatNumber(x, "", Culture::Current().number);
  if (hours != 0) return L::T("{0}ч", {hours}) + " " + L::T("{0}м", {minutes});
  return L::T("{0}м", {minutes}) + " " + L::T("{0}с", {x});
}

std::string fmt::FmtTimer(std::uint32_t s) {
  // 3599 gives 59:59 and 3600 gives 01:00:00. Hours are not folded into days, so 90000 gives
  // 25:00:00.
  if (s < 3600) return Format("{0:00}:{1:00}", {s / 60, s % 60});
  return Format("{0:00}:{1:00}:{2:00}", {s / 3600, s % 3600 / 60, s % 60});
}

std::string fmt::FmtIntervalHuman(std::uint32_t s, IntervalOptions options) {
  // These names bind by position, so they must keep the order of the fields in IntervalOptions.
  const auto [with_seconds, with_minutes, with_days, short_time] = options;
  const IntervalSpec spec(s);
  const std::string_view separator = short_time ? std::string_view() : NO_BREAK_SPACE;
  // Without days their hours are added here, or they would be lost: 90000 seconds are then 25
  // hours.
  const std::int32_t hours = spec.hours + (with_days ? 0 : spec.days * 24);
  std::string parts[4];
  if (with_days && spec.days >= 1) parts[0] = IntervalConcat(spec.days, L::T("дн"), NO_BREAK_SPACE);
  if (hours >= 1) parts[1] = IntervalConcat(hours, L::T("ч /note часы, сокращённо"), separator);
  if (with_minutes && spec.minutes >= 1)
    parts[2] = IntervalConcat(spec.minutes, L::T(short_time ? "м /note минуты, сокращённо" : "мин"), separator);
  if (with_seconds && spec.seconds >= 1)
    parts[3] = IntervalConcat(spec.seconds, L::T(short_time ? "с /note секунды, сокращённо" : "сек"), separator);
  const std::string text = Format("{0} {1} {2} {3}", {parts[0], parts[1], parts[2], parts[3]});
  // Parts left out leave their spaces, and those at both ends are cut off. If nothing else is
  // left, as for 0 or for 59 seconds shown without seconds, IntervalEmpty answers.
  const auto first = text.find_first_not_of(' ');
  return first == text.npos ? IntervalEmpty() : text.substr(first, text.find_last_not_of(' ') - first + 1);
}

// Shows the largest unit alone, rounded down: 7199 seconds are 1 hour.
std::string fmt::FmtIntervalApprox(std::uint32_t seconds) {
  const IntervalSpec spec(seconds);
  const auto with = [](std::int32_t value, std::string_view one, std::string_view many) {
    return IntervalConcat(value, L::P(one, many, value), NO_BREAK_SPACE);
  };
  if (spec.days >= 1) return with(spec.days, "день", "дня");
  if (spec.hours >= 1) return with(spec.hours, "час", "часа");
  if (spec.minutes >= 1) return with(spec.minutes, "минута", "минуты");
  return with(spec.seconds, "секунда", "секунды");
}

std::string fmt::IntervalConcat(std::int32_t value, std::string_view unit, std::string_view separator) {
  return std::to_string(value).append(separator).append(unit);
}

std::string fmt::IntervalEmpty() {
  return L::T("только что");
}

std::string fmt::FmtLastOnline(DateTime now, std::uint32_t stamp) {
  if (stamp == 0) return "-";
  const DateTime seen = ToDateTime(stamp);
  const double span = now.SecondsSince(seen);
  // Comes before the calendar checks, so five minutes across midnight are still "now"; a stamp
  // ahead of now ends here too.
  if (span <= 600) return L::T("сейчас");
  if (TimeUtils::IsSameDay(seen, now)) return L::T("сегодня");
  if (TimeUtils::IsSameDay(seen, now.AddDays(-1))) return L::T("вчера");
  const std::int32_t days = ToInt(span / 86'400);
  // Whole days fall short of calendar days: from 23:00 on Monday to 01:00 on Wednesday is 26
  // hours, so days is 1 and 2 is shown. Months count as 30 days and years as 365, both rounded
  // down.
  if (days < 30) return L::T("{0} д. назад", {days + 1});
  if (days < 365) return L::T("{0} мес. назад", {days / 30});
  return L::T("{0} г. назад", {days / 365});
}

std::string fmt::TryFmtMultipliedPrice(const std::string& price_text, float multiplier) {
  if (price_text.empty() || price_text == "N/A") return price_text;
  const std::u32string text = ToUtf32(price_text);
  // What stands before the first digit and after the last, such as the currency's sign, is kept
  // and put back around the new number.
  const auto first = text.find_first_of(ANY_DIGIT), last = text.find_last_of(ANY_DIGIT);
  if (first == text.npos) {
    Log::ErrorRemote(Format("[TryFmtMultipliedPrice] local_price: '{0}', multiplier: '{1}', exception: {2}",
                            {price_text, multiplier, "there is no digit"}))
        .Forget();
    return price_text;
  }
  const std::u32string number = text.substr(first, last - first + 1);
  const bool eastern = HasAny(number, EASTERN_DIGITS), persian = HasAny(number, PERSIAN_DIGITS);
  // A copy, in which TryParseCurrency sets the separators it finds, so that FormatNumber writes
  // with the same ones. If none fit, the answer is empty, unlike for a price without digits, which
  // comes back unchanged.
  NumberFormat format = Culture::Current().number;
  float price = 0;
  bool fractional = false;
  if (!TryParseCurrency(format, ToWesternNumber(number), !eastern && !persian, price, fractional)) return {};

  float value = price * multiplier;
  // 4.99 times 2 is 9.98; its whole part 9 and the old 0.99 make 9.99.
  if (fractional) value = std::floor(value) + (price - std::trunc(price));  // the store's cents stay
  // "N0" writes no decimals, so NO_SEPARATOR doesn't get into the text.
  const std::u32string written =
      text.substr(0, first) + ToUtf32(FormatNumber(value, fractional ? "N2" : "N0", format)) + text.substr(last + 1);
  if (persian) return ToUtf8(ToPersianNumber(written));
  return ToUtf8(eastern ? ToEasternNumber(written) : written);
}

bool fmt::TryParseCurrency(NumberFormat& format, const std::u32string& digits, bool western, float& price,
                           bool& fractional) {
  price = 0;
  // Two decimals put their separator third from the end: in "1,299.00" that is position 5, the
  // point. In "1,299" position 2 is a digit, so the comma can only part groups.
  auto separator = std::int32_t(digits.size()) - 3;
  fractional = IsFractional(digits, separator);
  if (!fractional && !western)  // there may be three decimals, or else that many digits in a group
    fractional = IsFractional(digits, --separator) && digits[std::size_t(separator)] != EASTERN_GROUPS;
  format.decimal_separator = fractional ? ToUtf8({&digits[std::size_t(separator)], 1}) : std::string(NO_SEPARATOR);
  const std::string text = ToUtf8(digits);
  for (const std::string_view group : GROUP_SEPARATORS) {
    format.group_separator = group;
    // A group separator equal to the decimal one is skipped, since ParseNumber tests for groups
    // first and would swallow the point.
    if (group != format.decimal_separator && ParseNumber(text, format, price)) return true;
  }
  return false;
}

bool fmt::IsFractional(const std::u32string& digits, std::int32_t position) {
  // The position is negative for short numbers, -1 for "99". The last separator of the number must
  // stand exactly there.
  return position >= 0 && digits.find_last_of(DECIMAL_SEPARATORS) == std::size_t(position);
}

std::u32string fmt::ReplaceDigitsWith(std::u32string text, std::u32string_view digits) {
  for (char32_t& c : text)
    if (const int value = DigitValue(c); value >= 0) c = digits[std::size_t(value)];
  return text;
}

}  // namespace game
