// Culture is how one country writes its numbers. The data comes from ICU, once for each culture.
#pragma once

#include <string>
#include <string_view>

namespace game {

struct NumberFormat {
  std::string decimal_separator = ".";
  std::string group_separator = ",";
  std::string negative_sign = "-";
  std::string percent_symbol = "%";
};

struct Culture {
  std::string code;  // "de-DE"; empty for the culture of no country
  NumberFormat number;

  static const Culture& Of(std::string_view code);
  static const Culture& Invariant();
  static const Culture& Current();
  static void SetCurrent(const Culture& culture);  // one that Of gave
};

}  // namespace game
