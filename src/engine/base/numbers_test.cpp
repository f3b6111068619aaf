/*
 * Checks the conversions where a plain cast would be undefined or easily misjudged: fractions,
 * negatives, values out of range, infinities and not-a-number.
 */
#include "engine/base/numbers.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Numbers, BecomeOneAnotherWithoutUndefinedResults) {
  constexpr double INFINITE = std::numeric_limits<double>::infinity();
  constexpr std::int32_t LOWEST = std::numeric_limits<std::int32_t>::min();
  // -2.9 truncates to -2, whose bits read as 4294967294. -1e300 first saturates to LOWEST, whose
  // bits read as 2147483648, whereas 3e9 still fits the unsigned range.
  const struct {
    double from;
    std::int32_t number;
    std::uint32_t bits;
  } cases[] = {{2.9, 2, 2},
               {-2.9, -2, 4294967294u},
               {-1, -1, 4294967295u},
               {3e9, 2147483647, 3000000000u},
               {-1e300, LOWEST, 2147483648u},
               {std::nan(""), 0, 0}};
  for (const auto& [from, number, bits] : cases) {
    EXPECT_EQ(ToInt(from), number) << from;
    EXPECT_EQ(ToUint(from), bits) << from;
  }
  EXPECT_EQ(ToInt(INFINITE), LOWEST);  // not the greatest, as scripts know it
  EXPECT_EQ(ToInt(-INFINITE), LOWEST);
  EXPECT_EQ(Round(2.5), 2);
  EXPECT_EQ(Round(-3.5), -4);
}

}  // namespace
}  // namespace engine
