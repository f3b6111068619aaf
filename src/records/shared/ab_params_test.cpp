#include "records/shared/ab_params_ops.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(ABParams, PicksTheFirstVariantOfTheGroup) {
  std::vector<ConfABParamUInt> variants(4);
  variants[1].group = "b";
  variants[1].value = 1;
  variants[2].group = "B";
  variants[2].value = 2;
  variants[3].group = "Z1";
  variants[3].value = 3;

  ASSERT_TRUE(findVariant(variants, abGroupLetter(1)));
  EXPECT_EQ(findVariant(variants, abGroupLetter(1))->value, 1u);
  EXPECT_EQ(findVariant(variants, abGroupLetter(26))->value, 3u);
  EXPECT_FALSE(findVariant(variants, abGroupLetter(25)));
  EXPECT_FALSE(findVariant(variants, abGroupLetter(-1))) << "a variant without a group serves nobody";
}

}  // namespace
}  // namespace game
