// Validators that show testers which texts of a window went through the dictionary. In its debug mode that marks all
// it gives out.
#pragma once

#include <string_view>

#include "ui/texts/highlight_invalid_value.h"

namespace game {

// Words that were never translated pulse; numbers, amounts and prices don't.
class TextFieldValidateI18N final : public HighlightInvalidValue {
 public:
  bool IsValid() const override;
};

// Texts that were found in the dictionary pulse.
class UITextFieldValidate final : public HighlightInvalidValue {
 public:
  static constexpr const char* kName = "text_field_validate";
  static void Fields(auto&) {}
  static constexpr std::string_view DEBUG_SYMBOL = "\u200B";

  bool IsValid() const override;
};

}  // namespace game
