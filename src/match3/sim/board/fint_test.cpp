/*
 * Pins the exact raw values of fixed-point arithmetic, because a result that is off by one unit of
 * 1/4096 would already change a game. Most cases sit where rounding, range or sign could go either
 * way.
 */
#include "match3/sim/board/fint.h"

#include <gtest/gtest.h>

#include "engine/base/error.h"

namespace game {
namespace {

FInt Raw(std::int64_t raw) {
  return FInt::Create(raw, false);
}

TEST(FInt, CutsThousandthsOffAndKeepsTheirSign) {
  EXPECT_EQ(FInt::FromParts(0, 50).RawValue, 204);  // 204.8
  EXPECT_EQ(FInt::FromParts(0, 10).RawValue, 40);
  EXPECT_EQ(FInt::FromParts(-1, 500).RawValue, -2048);
  // 819 / 204 in raw values gives 16444, just above 4 * 4096 = 16384, so the whole part is 4.
  EXPECT_EQ((FInt::FromParts(0, 200) / FInt::FromParts(0, 50)).IntValue(), 4);
}

TEST(FInt, RoundsAsItsOperationsSay) {
  EXPECT_EQ((Raw(-1) * Raw(1)).RawValue, -1);  // products down
  EXPECT_EQ((Raw(-1) / FInt(2)).RawValue, 0);  // quotients towards zero
  // The shift rounds down, so a value just below -1 reads as -2.
  EXPECT_EQ(Raw(-4097).IntValue(), -2);
  EXPECT_EQ(FInt::Create(0.5 / 4096).RawValue, 0);  // halves to even
  EXPECT_EQ(FInt::Create(1.5 / 4096).RawValue, 2);
  // 524288 * 4096 is 2^31, one more than the largest 32-bit raw value.
  EXPECT_THROW(FInt::Create(524288.0), Error);
}

TEST(FInt, DividesByAnything) {
  EXPECT_EQ((FInt(7) / FInt()).RawValue, 0);
  EXPECT_EQ((FInt(7) / 0).RawValue, 0);
  // 2^51 shifted by 12 bits is already the smallest 64-bit value, and negating it wraps back to
  // itself.
  EXPECT_EQ((Raw(std::int64_t{1} << 51) / Raw(-1)).RawValue, std::numeric_limits<std::int64_t>::min());
}

TEST(FInt, TakesRootsInFixedSteps) {
  const struct {
    FInt of;
    // The root of 1/4096 is 1/64, raw 64; the start value 2048 needs seven of the eight steps to
    // come down to it.
    std::int64_t root;
  } cases[] = {{FInt(4), 8192}, {FInt(2), 5792}, {FInt(100), 40960}, {Raw(1), 64}, {FInt(), 0}};
  for (const auto& [of, root] : cases) EXPECT_EQ(FInt::Sqrt(of).RawValue, root) << of.ToString();
  EXPECT_THROW(FInt::Sqrt(FInt(-1)), Error);
}

TEST(FInt, ReadsAsADecimalNumber) {
  EXPECT_EQ(FInt::FromParts(0, 50).ToString(), "0.0498046875");
  EXPECT_EQ(FInt(100000).ToString(), "100000");
  EXPECT_EQ((FVec2{FInt(-1), FInt(2)}.ToString()), "x:-1, y:2");
}

TEST(FVec2, KnowsItsLengthAndDirection) {
  const FVec2 vector = {FInt(3), FInt(4)};
  EXPECT_EQ(vector.Length(), FInt(5));
  EXPECT_EQ(vector.Normalized(), (FVec2{FInt(3) / 5, FInt(4) / 5}));
  EXPECT_EQ(FVec2().Normalized(), FVec2());
}

}  // namespace
}  // namespace game
