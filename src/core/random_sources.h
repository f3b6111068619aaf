// Sources of drawn numbers: the engine's shared generator as it stands, the same with its draws made again, or a seed
// of one's own.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"

namespace game {

class IRandom {
 public:
  virtual ~IRandom() = default;
  virtual std::int32_t GetRandomRange(std::int32_t min, std::int32_t max) = 0;  // max is excluded
};

// EngineRandom draws from the shared generator, and can take it back to where it stood when this was made.
class EngineRandom : public IRandom {
 public:
  EngineRandom();

  std::int32_t GetRandomRange(std::int32_t min, std::int32_t max) override;
  virtual void Reset();

 private:
  std::uint64_t state_buffer;
};

// Draws of a FixedRandom depend on the seed and on the number of draws before them alone.
class FixedRandom : public IRandom {
 public:
  explicit FixedRandom(std::int32_t seed) { SetRandomSeed(seed); }

  std::int32_t GetRandomRange(std::int32_t min, std::int32_t max) override;
  virtual std::int32_t GetRandomSeed() const { return current_random_seed; }
  virtual std::int32_t GetInitialRandomSeed() const { return initial_random_seed; }
  virtual void Reset() { current_random_seed = initial_random_seed; }
  void SetRandomSeed(std::int32_t seed) { initial_random_seed = current_random_seed = seed; }

  // Between EnginePushState and EnginePopState the shared generator stands where this draw wants it; its other users
  // notice nothing.
  void EnginePushState();
  void EnginePopState();

 private:
  std::int32_t initial_random_seed;
  std::int32_t current_random_seed;  // grows by one with every draw
  std::uint64_t state_buffer = 0;
};

}  // namespace game
