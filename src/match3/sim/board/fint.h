// Fixed-point numbers of the board: only integer arithmetic, so that the same level, seed and input give the same
// game on every device. Floating point appears only where a number is made from a double or handed to the view.
#pragma once

#include <compare>
#include <cstdint>
#include <string>

#include "engine/base/engine_ns.h"

namespace game {

// Stands for RawValue / 4096. Sums and products wrap silently; callers keep magnitudes small.
struct FInt {
  static constexpr int SHIFT_AMOUNT = 12;
  static constexpr std::int64_t One = std::int64_t{1} << SHIFT_AMOUNT;
  static constexpr std::int32_t OneI = 1 << SHIFT_AMOUNT;
  static const FInt OneF;

  constexpr FInt() = default;
  constexpr explicit FInt(std::int32_t whole) : RawValue(whole * One) {}

  static constexpr FInt Create(std::int64_t StartingRawValue, bool UseMultiple) {
    FInt number;
    number.RawValue = UseMultiple ? StartingRawValue << SHIFT_AMOUNT : StartingRawValue;
    return number;
  }
  static FInt Create(double DoubleValue);  // halves go to the even neighbour; magnitudes below 524288
  // The thousandths are cut off, never rounded up, and keep their own sign: (-1, 500) is -0.5.
  static constexpr FInt FromParts(std::int32_t PreDecimal, std::int32_t PostDecimal) {
    return FInt(PreDecimal) + FInt(PostDecimal) / 1000;
  }

  constexpr std::int32_t IntValue() const { return std::int32_t(RawValue >> SHIFT_AMOUNT); }
  constexpr explicit operator std::int32_t() const { return IntValue(); }
  constexpr double ToDouble() const { return double(RawValue) / One; }
  constexpr float ToFloat() const { return float(ToDouble()); }
  std::string ToString() const;

  // Products round towards negative infinity, quotients towards zero; dividing by zero gives zero.
  constexpr FInt operator+(FInt other) const { return Create(RawValue + other.RawValue, false); }
  constexpr FInt operator-(FInt other) const { return Create(RawValue - other.RawValue, false); }
  constexpr FInt operator*(FInt other) const { return Create((RawValue * other.RawValue) >> SHIFT_AMOUNT, false); }
  constexpr FInt operator*(std::int32_t whole) const { return *this * FInt(whole); }
  constexpr FInt operator/(FInt other) const {
    const std::int64_t shifted = RawValue << SHIFT_AMOUNT;
    if (other.RawValue == 0) return FInt();
    if (other.RawValue == -1) return Create(-shifted, false);  // the one quotient that can overflow
    return Create(shifted / other.RawValue, false);
  }
  constexpr FInt operator/(std::int32_t whole) const { return *this / FInt(whole); }
  constexpr FInt operator>>(int Amount) const { return Create(RawValue >> Amount, false); }

  constexpr bool operator==(const FInt&) const = default;
  constexpr auto operator<=>(const FInt&) const = default;
  constexpr bool operator<=(std::int32_t whole) const { return *this <= FInt(whole); }
  constexpr bool Equals(FInt other) const { return *this == other; }
  constexpr std::int32_t GetHashCode() const { return std::int32_t(RawValue) ^ std::int32_t(RawValue >> 32); }

  static FInt Sqrt(FInt f, int NumberOfIterations);
  static FInt Sqrt(FInt f);

  std::int64_t RawValue = 0;
};

inline constexpr FInt FInt::OneF = FInt(1);

struct FVec2 {
  static constexpr FVec2 Create(FInt x, FInt y) { return {x, y}; }

  constexpr FVec2 operator+(FVec2 other) const { return {x + other.x, y + other.y}; }
  constexpr FVec2 operator-(FVec2 other) const { return {x - other.x, y - other.y}; }
  constexpr FVec2 operator*(FInt factor) const { return {x * factor, y * factor}; }
  constexpr bool operator==(const FVec2&) const = default;
  constexpr bool Equals(FVec2 other) const { return *this == other; }
  constexpr std::int32_t GetHashCode() const { return x.GetHashCode() + y.GetHashCode(); }

  static constexpr FInt Dot(FVec2 a, FVec2 b) { return a.x * b.x + a.y * b.y; }
  FInt Length() const { return FInt::Sqrt(Dot(*this, *this)); }
  FVec2 Normalized() const;  // the zero vector stays zero
  std::string ToString() const;

  FInt x, y;
};

}  // namespace game
