/*
 * Reads the number symbols of a culture from ICU on its first request and keeps them until the
 * program ends. Of looks in its map before it calls Load. SetCurrent keeps the address of a
 * culture, not a copy, and Current reads through it; until then it gives the invariant one.
 */
#include "core/text/culture.h"

#include <unicode/dcfmtsym.h>
#include <unicode/locid.h>

#include <map>

namespace game {
namespace {

const Culture*& CurrentSlot() {
  static const Culture* current = &Culture::Invariant();
  return current;
}

Culture Load(std::string_view code) {
  UErrorCode status = U_ZERO_ERROR;
  const icu::DecimalFormatSymbols symbols(icu::Locale::forLanguageTag(std::string(code), status), status);
  Culture culture{std::string(code), {}};
  // A tag ICU can't read gives a culture with the default symbols, and Of keeps that result too.
  if (U_FAILURE(status)) return culture;
  const auto symbol = [&](icu::DecimalFormatSymbols::ENumberFormatSymbol which) {
    std::string text;
    return symbols.getSymbol(which).toUTF8String(text);
  };
  culture.number.decimal_separator = symbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol);
  culture.number.group_separator = symbol(icu::DecimalFormatSymbols::kGroupingSeparatorSymbol);
  culture.number.negative_sign = symbol(icu::DecimalFormatSymbols::kMinusSignSymbol);
  return culture;  // the percent symbol is "%" everywhere in the game
}

}  // namespace

const Culture& Culture::Of(std::string_view code) {
  static std::map<std::string, Culture, std::less<>> loaded;
  const auto found = loaded.find(code);
  // Adding to a std::map moves no entry, so references given earlier stay good.
  return found != loaded.end() ? found->second : loaded.emplace(code, Load(code)).first->second;
}

const Culture& Culture::Invariant() {
  static const Culture invariant;
  return invariant;
}

const Culture& Culture::Current() {
  return *CurrentSlot();
}
void Culture::SetCurrent(const Culture& culture) {
  CurrentSlot() = &culture;
}

}  // namespace game
