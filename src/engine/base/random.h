// Random is the program's one source of chance for looks: particles, idle gestures, which sound plays.
// Its whole state can be saved and put back. The first draw after a seed depends only on the seed and the range.
#pragma once

#include <cstdint>

namespace engine {

class Random {
 public:
  explicit Random(std::int32_t seed = 0) { Seed(seed); }
  static Random& Shared();

  void Seed(std::int32_t seed) { state_ = static_cast<std::uint32_t>(seed); }
  std::int32_t Range(std::int32_t min, std::int32_t max);  // max is excluded; an empty range gives min
  float Value();                                           // 0 to 1

  std::uint64_t state() const { return state_; }
  void set_state(std::uint64_t state) { state_ = state; }

 private:
  std::uint32_t Next();

  std::uint64_t state_ = 0;
};

}  // namespace engine
