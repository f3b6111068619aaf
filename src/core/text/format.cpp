/*
 * Writes numbers as text, reads them back and fills the items of a text with arguments. Format
 * finds the items and hands them to FormatArg::AppendTo, which chooses FormatWhole or FormatReal
 * by the type held; both pass the forms they don't handle to FormatNumber. Digits, Fixed and
 * ByPicture work with a plain "." and "-", and Localize puts in the culture's symbols last. An
 * unknown form throws on the way, and Format catches that item by item.
 */
#include "core/text/format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "engine/base/log.h"

namespace game {
namespace {

// Without a precision, to_chars writes the shortest text that reads back as the same T, so a float
// must come here as a float: 0.1f gives "0.1", but widened to double it would give
// "0.10000000149011612".
template <class T>
std::string Digits(T value) {
  char buffer[64];
  const auto end = std::to_chars(buffer, buffer + sizeof buffer, value).ptr;
  return {buffer, end};
}

// Fixed rounds halves away from zero, as people do; they are those of the number's shortest form, so 1.005 is one.
std::string Fixed(double value, std::size_t decimals) {
  // Enough for a finite double: the largest has 309 digits before the point, and the smallest need
  // fewer than 350 characters.
  char buffer[400];
  std::string text(buffer, std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed).ptr);
  const auto point = std::min(text.find('.'), text.size());
  if (point == text.size() && decimals > 0) text += '.';
  const std::size_t length = point + (decimals > 0 ? 1 + decimals : 0);
  // This is the first digit to be dropped. For 1.005 with two decimals, point is 1 and next is 4,
  // where the "5" stands; the text is cut to "1.00" and the carry makes it "1.01".
  const std::size_t next = point + 1 + decimals;
  bool up = next < text.size() && text[next] >= '5';
  text.resize(length, '0');
  for (std::size_t i = length; up && i-- > 0;) {
    // Both "." and "-" sort below "0".
    if (text[i] < '0') continue;  // the point or the sign
    up = text[i] == '9';
    text[i] = up ? '0' : char(text[i] + 1);
  }
  // The carry ran out of digits: 9.99 with one decimal becomes "9.9", then "0.0", and the new "1"
  // makes "10.0". It goes behind a minus sign.
  if (up) text.insert(text.starts_with('-') ? 1 : 0, "1");
  return text;
}

// Localize turns the program's own form ("-1234.5") into the culture's.
std::string Localize(std::string_view plain, const NumberFormat& number, bool grouped) {
  std::string out;
  if (plain.starts_with('-')) {
    plain.remove_prefix(1);
    // The test comes after rounding, so -0.001 with two decimals arrives as "-0.00" and leaves as
    // "0.00".
    if (plain.find_first_not_of("0.") != plain.npos) out = number.negative_sign;  // no "-0"
  }
  const auto point = std::min(plain.find('.'), plain.size());
  for (std::size_t i = 0; i < point; ++i) {
    // point - i is the number of whole digits still to come, so "1234567" gets its separators
    // before the 2 and the 5.
    if (grouped && i > 0 && (point - i) % 3 == 0) out += number.group_separator;
    out += plain[i];
  }
  if (point < plain.size()) (out += number.decimal_separator) += plain.substr(point + 1);
  return out;
}

// ByPicture takes "00", "0.0" or "#.##": digits that must stand and digits that may. "0%" shows a share.
std::string ByPicture(double value, std::string_view picture, const NumberFormat& number) {
  // The sign goes behind the finished number: 0.25 by "0%" is 25 by "0", then the percent symbol.
  if (picture.ends_with('%'))
    return ByPicture(value * 100, picture.substr(0, picture.size() - 1), number) + number.percent_symbol;
  const auto point = picture.find('.');
  const std::string_view whole = picture.substr(0, point);
  const std::string_view part = point == picture.npos ? std::string_view() : picture.substr(point + 1);
  if (picture.empty() || picture.find_first_not_of("0#.,") != picture.npos) throw engine::Error("unknown number form");
  // The sign is taken off here and put back at the end, so that the padding below counts digits
  // alone.
  std::string text = Fixed(std::fabs(value), part.size());
  const auto must = std::size_t(std::ranges::count(part, '0'));
  // Decimals marked "#" go when they are zeros: by "0.0#", 1.5 is first "1.50" and then "1.5",
  // while 2 stops at "2.0".
  for (std::size_t extra = part.size() - must; extra > 0 && text.ends_with('0'); --extra) text.pop_back();
  if (text.ends_with('.')) text.pop_back();
  const auto zeros = std::size_t(std::ranges::count(whole, '0'));
  const auto digits = std::min(text.find('.'), text.size());
  if (digits < zeros) text.insert(0, zeros - digits, '0');
  // A picture with no "0" before its point drops the leading zero: 0.5 by "#.##" is ".5". A lone
  // "0" stays, so zero still shows.
  if (zeros == 0 && text.starts_with("0") && text.size() > 1) text.erase(0, 1);
  if (value < 0) text.insert(0, "-");
  return Localize(text, number, whole.find(',') != whole.npos);
}

// Reads the number behind the form's letter: "N3" gives 3, and "N" alone gives the default.
// Anything left over, or a number above 99, throws.
std::size_t Precision(std::string_view form, std::size_t otherwise) {
  std::size_t digits = otherwise;
  if (form.size() > 1) {
    const auto [end, error] = std::from_chars(form.data() + 1, form.data() + form.size(), digits);
    if (error != std::errc() || end != form.data() + form.size() || digits > 99) throw Error("unknown number form");
  }
  return digits;
}

// An integer comes both as a value and as its 64 bits. For an unsigned one value is 0 and bits
// holds the number; is_signed tells which to read.
std::string FormatWhole(std::int64_t value, std::uint64_t bits, bool is_signed, std::string_view form,
                        const NumberFormat& number) {
  const std::string plain = is_signed ? Digits(value) : Digits(bits);
  if (form.empty()) return Localize(plain, number, false);
  if ((form[0] | 32) == 'd' || (form[0] | 32) == 'x') {
    char hex[20];
    // Hexadecimal shows the bits, so -1 of any signed type, widened to 64 bits before, gives
    // sixteen F. The case of the form's letter sets the case of the digits.
    std::snprintf(hex, sizeof hex, form[0] == 'x' ? "%llx" : "%llX", static_cast<unsigned long long>(bits));
    std::string text = (form[0] | 32) == 'x' ? hex : plain;
    const auto least = Precision(form, 1);
    const std::size_t sign = text.starts_with('-') ? 1 : 0;
    // Zeros go between the sign and the digits: -5 by "D3" is "-005". These two forms skip
    // Localize, so the culture changes nothing in them.
    if (text.size() - sign < least) text.insert(sign, least - (text.size() - sign), '0');
    return text;
  }
  return FormatNumber(is_signed ? double(value) : double(bits), form, number);
}

// The caller makes plain from the number's own type, since value is already widened to double.
// Infinity and NaN go to FormatNumber even without a form, for their own spelling.
std::string FormatReal(double value, std::string plain, std::string_view form, const NumberFormat& number) {
  return form.empty() && std::isfinite(value) ? Localize(plain, number, false) : FormatNumber(value, form, number);
}

}  // namespace

std::optional<double> ParseNumber(std::string_view text) {
  constexpr std::string_view SPACE = " \t\r\n";
  const auto first = text.find_first_not_of(SPACE);
  if (first == text.npos) return std::nullopt;
  text = text.substr(first, text.find_last_not_of(SPACE) - first + 1);
  // from_chars takes no leading "+". In "+-5" it stays, which makes the text fail.
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  const auto whole = std::min(text.find_first_of(".eE"), text.size());
  std::string plain(text.substr(0, whole));
  // Commas are dropped before the point or exponent alone: "1,234.5" is read, but "1.2,3" keeps
  // its comma and fails below.
  if (!plain.starts_with(',')) std::erase(plain, ',');
  plain += text.substr(whole);
  if (plain.find_first_of("0123456789") == plain.npos) return std::nullopt;  // neither are "nan" and "inf" numbers
  double value = 0;
  const auto [end, error] = std::from_chars(plain.data(), plain.data() + plain.size(), value);
  // Text left over gives nothing, and so does a number too large for a double, such as "1e999".
  if (error != std::errc() || end != plain.data() + plain.size()) return std::nullopt;
  return value;
}

std::string FormatNumber(double value, std::string_view form, const NumberFormat& number) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value > 0 ? "∞" : number.negative_sign + "∞";
  if (form.empty()) return Localize(Digits(value), number, false);
  const char kind = char(form[0] | 32);
  if (kind == 'n' || kind == 'f') return Localize(Fixed(value, Precision(form, 2)), number, kind == 'n');
  // 0.125 by "P" becomes 12.5 and is written as "12.50" with the percent symbol behind it.
  if (kind == 'p') return Localize(Fixed(value * 100, Precision(form, 2)), number, true) + number.percent_symbol;
  return ByPicture(value, form, number);
}

// A text is added as it is and its form is ignored. That holds for flags too, which are kept as
// "True" or "False".
void FormatArg::AppendTo(std::string& out, std::string_view form, const Culture& culture) const {
  if (const auto* text = std::get_if<std::string_view>(&value))
    out += *text;
  else if (const auto* whole = std::get_if<std::int64_t>(&value))
    out += FormatWhole(*whole, std::uint64_t(*whole), true, form, culture.number);
  else if (const auto* natural = std::get_if<std::uint64_t>(&value))
    out += FormatWhole(0, *natural, false, form, culture.number);
  else if (const auto* single = std::get_if<float>(&value))
    out += FormatReal(*single, Digits(*single), form, culture.number);
  else
    out += FormatReal(std::get<double>(value), Digits(std::get<double>(value)), form, culture.number);
}

std::string Format(std::string_view text, std::span<const FormatArg> args, const Culture& culture) {
  std::string out;
  out.reserve(text.size() + 16);
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (c != '{' && c != '}') {
      out += c;
      continue;
    }
    if (i + 1 < text.size() && text[i + 1] == c) {  // "{{" stands for "{"
      out += c;
      ++i;
      continue;
    }
    const auto end = text.find('}', i);
    // A lone "}" finds itself, so its item is one character with no index and is refused below.
    const std::string_view item = end == text.npos ? text.substr(i) : text.substr(i, end - i + 1);
    std::size_t index = 0;
    const auto [after, error] = std::from_chars(item.data() + 1, item.data() + item.size(), index);
    const std::string_view rest(after, std::size_t(item.data() + item.size() - after));
    const bool plain = rest == "}";
    try {
      if (c != '{' || error != std::errc() || index >= args.size() || (!plain && !rest.starts_with(':')) ||
          !rest.ends_with('}'))
        throw Error("no such argument");
      // Cuts off the ":" and the "}": the item "{1:00}" passes on "00".
      args[index].AppendTo(out, plain ? std::string_view() : rest.substr(1, rest.size() - 2), culture);
      // Leaves i on the closing bracket, which the loop then steps over.
      i += item.size() - 1;
    } catch (const Error& what) {
      ReportOnce(LogKind::Error, "Can't format '" + std::string(text) + "': " + what.what());
      // A form throws before its number is added, so out holds nothing of the failed item. Just
      // the bracket is written here, and the loop goes on with the character behind it.
      out += c;
    }
  }
  return out;
}

}  // namespace game
