/*
 * Decides from a label's text alone whether it pulses. One validator passes marked texts and those
 * without letters; the other fails texts that begin with the dictionary's mark.
 */
#include "ui/texts/text_field_validate_i18n.h"

#include <algorithm>
#include <string>

#include "core/text/characters.h"
#include "engine/base/utf8.h"
#include "engine/canvas/label.h"

namespace game {
namespace {

std::string_view TextOfLabel(const Graphic* graphic) {
  const auto* label = dynamic_cast<const Label*>(graphic);
  return label ? std::string_view(label->text) : std::string_view();
}

// Strips signs from both ends, then the rouble prefix wherever it occurs: "$4.99" gives "4.99" and
// "RUB 99" gives "99". A text of signs alone gives an empty one, which has no letter and so is
// valid.
std::string WithoutAmountSigns(std::string_view text) {
  constexpr std::string_view SIGNS = "%$*x", ROUBLES = "RUB ";
  const std::size_t first = text.find_first_not_of(SIGNS);
  if (first == text.npos) return {};
  std::string rest(text.substr(first, text.find_last_not_of(SIGNS) + 1 - first));
  if (!rest.starts_with(ROUBLES)) return rest;
  for (std::size_t at; (at = rest.find(ROUBLES)) != rest.npos;) rest.erase(at, ROUBLES.size());
  return rest;
}

bool HasLetter(std::string_view text) {
  // Digits are letters or digits with a value of 0 or more, so they drop out here.
  return std::ranges::any_of(ToUtf32(text), [](char32_t c) { return IsLetterOrDigit(c) && DigitValue(c) < 0; });
}

}  // namespace

bool TextFieldValidateI18N::IsValid() const {
  constexpr std::string_view NOT_FOUND = "\u2060";
  const std::string text = WithoutAmountSigns(TextOfLabel(field.Get()));
  const bool is_marked = text.find(UITextFieldValidate::DEBUG_SYMBOL) != text.npos || text.find(NOT_FOUND) != text.npos;
  return is_marked || !HasLetter(text);
}

bool UITextFieldValidate::IsValid() const {
  return !TextOfLabel(field.Get()).starts_with(DEBUG_SYMBOL);
}

}  // namespace game
