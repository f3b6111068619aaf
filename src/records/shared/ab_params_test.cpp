/*
 * Checks which variant a group index leads to, from the index through its letter to the match.
 */
#include <gtest/gtest.h>

#include "records/shared/ab_params_ops.h"

namespace game {
namespace {

TEST(ABParams, PicksTheFirstVariantOfTheGroup) {
  std::vector<ConfABParamUInt> variants(4);
  // Only the player's letter is put in upper case, so this "b" never matches and index 1 gets the
  // "B" after it.
  variants[1].group = "b";
  variants[1].value = 1;
  variants[2].group = "B";
  variants[2].value = 2;
  variants[3].group = "Z1";
  variants[3].value = 3;

  const ConfABParamUInt* variant = nullptr;
  ASSERT_TRUE(ABTestUtil::TryGetParamABValue(variants, AbGroupLetter(1), variant));
  EXPECT_EQ(variant->value, 1u);
  ASSERT_TRUE(ABTestUtil::TryGetParamABValue(variants, AbGroupLetter(26), variant));
  EXPECT_EQ(variant->value, 3u);
  // Index 25 is "Z", which must not match the start of "Z1".
  EXPECT_FALSE(ABTestUtil::TryGetParamABValue(variants, AbGroupLetter(25), variant));
  EXPECT_FALSE(ABTestUtil::TryGetParamABValue(variants, AbGroupLetter(-1), variant))
      << "a variant without a group serves nobody";
}

}  // namespace
}  // namespace game
