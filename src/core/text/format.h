// Format puts arguments into a text: "{0}" is the first, "{1:00}" the second with at least two digits.
//
// Number forms: "N2" grouped with two decimals, "F2", "P" a share as per cent, "D3", "X8", or a picture of 0, #, the
// decimal point and a last %. Numbers follow the culture. An item that names no argument, or a form that is none, stays
// as it stands and is reported once: translations come from outside.
#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "core/text/culture.h"

namespace game {

class FormatArg {
 public:
  FormatArg(std::string_view text) : value(text) {}
  FormatArg(const std::string& text) : value(std::string_view(text)) {}
  FormatArg(const char* text) : value(std::string_view(text)) {}
  FormatArg(bool flag) : value(std::string_view(flag ? "True" : "False")) {}
  FormatArg(double number) : value(number) {}
  FormatArg(float number) : value(number) {}
  template <std::signed_integral T>
  FormatArg(T number) : value(std::int64_t{number}) {}
  template <std::unsigned_integral T>
  FormatArg(T number) : value(std::uint64_t{number}) {}

  void AppendTo(std::string& out, std::string_view form, const Culture& culture) const;  // throws on an unknown form

  using Value = std::variant<std::string_view, std::int64_t, std::uint64_t, float, double>;
  const Value& Get() const { return value; }

 private:
  Value value;
};

std::string Format(std::string_view text, std::span<const FormatArg> args, const Culture& culture = Culture::Current());
inline std::string Format(std::string_view text, std::initializer_list<FormatArg> args) {
  return Format(text, std::span(args.begin(), args.size()));
}

// ParseNumber takes a number as programs write it, whatever the culture: "-1,234.5", "2e3". It gives nothing for any
// other text.
std::optional<double> ParseNumber(std::string_view text);

// FormatNumber writes a number by one of the forms above, or plainly when the form is empty.
std::string FormatNumber(double value, std::string_view form, const NumberFormat& number);

}  // namespace game
