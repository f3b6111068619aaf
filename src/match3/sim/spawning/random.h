// The board's random numbers. The board's own generator is a function of the level's seed and of how many
// numbers were drawn so far, so a game replays exactly.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>

#include "core/random_sources.h"

namespace game {

class M3IRandom {
 public:
  using ScriptRoot = M3IRandom;

  virtual ~M3IRandom() = default;

  virtual std::uint32_t hash_sum() const = 0;  // its share of the board's checksum
  virtual std::int32_t GetRandomSeed() const = 0;
  virtual std::int32_t GetRandomRange(std::int32_t min, std::int32_t max) = 0;  // max is excluded
  virtual void Reset() = 0;
  virtual std::unique_ptr<M3IRandom> Clone() const = 0;

  std::size_t DrawIndex(std::size_t count) {  // of a list with so many entries, at least one
    return static_cast<std::size_t>(GetRandomRange(0, static_cast<std::int32_t>(count)));
  }
};

class M3FixedRandom : public M3IRandom {
 public:
  explicit M3FixedRandom(std::int32_t seed) : random(seed) {}

  std::uint32_t hash_sum() const override;
  std::int32_t GetRandomSeed() const override { return random.GetInitialRandomSeed(); }
  std::int32_t GetRandomRange(std::int32_t min, std::int32_t max) override { return random.GetRandomRange(min, max); }
  void Reset() override { random.Reset(); }
  std::unique_ptr<M3IRandom> Clone() const override;
  void SetRandomSeed(std::int32_t seed) { random.SetRandomSeed(seed); }

  void EnginePushState() { random.EnginePushState(); }
  void EnginePopState() { random.EnginePopState(); }

 private:
  FixedRandom random;
};

// Unseeded, for choices outside of the board.
class M3SimpleRandom : public M3IRandom {
 public:
  std::uint32_t hash_sum() const override { return 0; }
  std::int32_t GetRandomSeed() const override;
  std::int32_t GetRandomRange(std::int32_t min, std::int32_t max) override;
  void Reset() override {}
  std::unique_ptr<M3IRandom> Clone() const override;
};

// Stands in for the board's generator while a script tries things out: draws come from a copy, and the board's
// checksum does not see them.
class M3TmpRand : public M3IRandom {
 public:
  M3TmpRand(std::shared_ptr<M3IRandom> orig, std::shared_ptr<M3IRandom> clone);

  std::uint32_t hash_sum() const override { return orig_->hash_sum(); }
  std::int32_t GetRandomSeed() const override { return clone->GetRandomSeed(); }
  std::int32_t GetRandomRange(std::int32_t min, std::int32_t max) override { return clone->GetRandomRange(min, max); }
  void Reset() override { clone->Reset(); }
  std::unique_ptr<M3IRandom> Clone() const override { return clone->Clone(); }

  const std::shared_ptr<M3IRandom>& orig() const { return orig_; }

 private:
  std::shared_ptr<M3IRandom> orig_, clone;
};

}  // namespace game
