/*
 * Names A/B groups by letter and matches a variant's group against such a letter.
 */
#include "records/shared/ab_params_ops.h"

#include <algorithm>

namespace game {

std::string AbGroupLetter(int group_index) {
  if (group_index < 0) return "";
  if (group_index < 26) return std::string(1, char('A' + group_index));
  // Index 25 is still plain Z, and 26 gives 26 - 25 = 1, so Z1.
  return "Z" + std::to_string(group_index - 25);
}

bool ABTestUtil::IsForGroup(const ConfABParamBase& variant, std::string_view letter) {
  const auto upper = [](char c) { return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c; };
  return !letter.empty() && std::ranges::equal(variant.group, letter, {}, upper);
}

}  // namespace game
