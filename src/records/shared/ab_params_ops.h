// Which variant of a setting a player gets.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "records/shared/ab_params.h"

namespace game {

// The letter of an A/B group: A to Z, then Z1, Z2 and so on. Empty for a player without a group (-1).
std::string abGroupLetter(int group_index);

bool isForGroup(const ConfABParamBase& variant, std::string_view letter);

// The first variant for the letter. Null when there is none: the plain setting counts.
template <class Param>
const Param* findVariant(const std::vector<Param>& variants, std::string_view letter) {
  for (const Param& variant : variants)
    if (isForGroup(variant, letter)) return &variant;
  return nullptr;
}

}  // namespace game
