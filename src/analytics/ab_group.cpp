/*
 * Puts a player's group into letters, to check it against a list of admitted ones or to keep it
 * for choosing among variants.
 */
#include "analytics/ab_group.h"

#include <algorithm>
#include <cctype>

#include "analytics/ab_testing.h"

namespace game {

// Groups past the 26th share the letter Z.
bool ABGroup::IsAdmitted(const ABTesting& ab_testing, std::uint32_t ab_test_id, const std::string& letters) {
  if (ab_test_id == 0) return true;
  const std::int32_t group = ab_testing.GetGroupFromConf(ab_test_id);
  if (group < 0) return false;
  const char letter = ABTesting::GetGroupLetter(group).front();
  // The list may be in lower case: "ac" admits group 2, whose letter is C. The cast keeps negative
  // chars away from toupper.
  return std::ranges::any_of(letters, [letter](char one) { return std::toupper(std::uint8_t(one)) == letter; });
}

const std::string& ABGroup::TryGetABGroupLetter() const {
  if (!ab_letter) {
    const std::int32_t group = ab_test_proto_id == 0 ? -1 : ab_testing.GetGroupFromConf(ab_test_proto_id);
    ab_letter = group == -1 ? "" : ABTesting::GetGroupLetter(group);
  }
  return *ab_letter;
}

}  // namespace game
