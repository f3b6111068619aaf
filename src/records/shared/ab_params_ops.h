// Choice of the variant of a setting that a player gets.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "records/shared/ab_params.h"

namespace game {

// AbGroupLetter gives the letter of an A/B group: A to Z, then Z1, Z2 and so on. It is empty for a player without a
// group (-1).
std::string AbGroupLetter(int group_index);

class ABTestUtil {
 public:
  // TryGetParamABValue finds the first variant for the letter. It answers false when there is none: the plain setting
  // counts.
  template <class Param>
  static bool TryGetParamABValue(const std::vector<Param>& variants, std::string_view ab_letter,
                                 const Param*& variant) {
    variant = nullptr;
    for (const Param& one : variants)
      if (!variant && IsForGroup(one, ab_letter)) variant = &one;
    return variant != nullptr;
  }

 private:
  static bool IsForGroup(const ConfABParamBase& variant, std::string_view letter);
};

}  // namespace game
