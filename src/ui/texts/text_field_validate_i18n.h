// These validators show testers which texts of a window went through the dictionary. The dictionary marks all that it
// gives out in its debug mode.
#pragma once

#include <string_view>

#include "ui/texts/highlight_invalid_value.h"

namespace game {

// TextFieldValidateI18N makes words pulse that were never translated, but no numbers, amounts and prices.
class TextFieldValidateI18N final : public HighlightInvalidValue {
 public:
  bool IsValid() const override;
};

// UITextFieldValidate makes texts pulse that were found in the dictionary.
class UITextFieldValidate final : public HighlightInvalidValue {
 public:
  static constexpr const char* NAME = "text_field_validate";
  static void Fields(auto&) {}
  static constexpr std::string_view DEBUG_SYMBOL = "\u200B";

  bool IsValid() const override;
};

}  // namespace game
