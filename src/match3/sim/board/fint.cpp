/*
 * Makes fixed-point numbers from doubles, prints them as decimals, and takes the square roots on
 * which vector lengths and unit vectors rest.
 */
#include "match3/sim/board/fint.h"

#include <charconv>
#include <cmath>
#include <limits>

#include "engine/base/error.h"

namespace game {

FInt FInt::Create(double DoubleValue) {
  using Range = std::numeric_limits<std::int32_t>;
  const double scaled = std::nearbyint(DoubleValue * double(One));
  // NaN fails both comparisons, so the negated test rejects it as well.
  if (!(scaled >= Range::min() && scaled <= Range::max())) throw Error("Number out of the fixed-point range");
  return Create(std::int64_t(scaled), false);
}

std::string FInt::ToString() const {
  char text[64];
  return {text, std::to_chars(text, text + sizeof text, ToDouble(), std::chars_format::fixed).ptr};
}

FInt FInt::Sqrt(FInt f, int NumberOfIterations) {
  if (f.RawValue < 0) throw Error("Input Error");
  if (f.RawValue == 0) return f;
  FInt k = (f + OneF) >> 1;
  // Newton's step averages k and f / k. For 4 the raw k goes from 10240 to 8396 and settles at
  // 8192. The step count is fixed, not tied to a tolerance.
  for (int i = 0; i < NumberOfIterations; ++i) k = (f / k + k) >> 1;
  if (k.RawValue < 0) throw Error("Overflow");
  return k;
}

FInt FInt::Sqrt(FInt f) {
  if (f > FInt(1000)) return Sqrt(f, 16);
  return Sqrt(f, f > FInt(100) ? 12 : 8);
}

FVec2 FVec2::Normalized() const {
  const FInt length = Length();
  if (length == FInt()) return {};
  return {x / length, y / length};
}

std::string FVec2::ToString() const {
  return "x:" + x.ToString() + ", y:" + y.ToString();
}

}  // namespace game
