/*
 * Draws the board's numbers from a seeded generator and other choices from the engine's shared
 * one. The seeded checksum mixes the initial seed with the current one, so it tells how far the
 * draws have come.
 */
#include "match3/sim/spawning/random.h"

#include "core/coding/crc32.h"
#include "engine/base/error.h"
#include "engine/base/random.h"

namespace game {

std::uint32_t M3FixedRandom::hash_sum() const {
  const std::uint32_t crc = Crc32::AddHash(0, std::uint32_t(random.GetInitialRandomSeed()));
  return Crc32::AddHash(crc, std::uint32_t(random.GetRandomSeed()));
}

std::unique_ptr<M3IRandom> M3FixedRandom::Clone() const {
  // The copy takes over the current state and goes on with the numbers that the original would
  // draw next.
  return std::make_unique<M3FixedRandom>(*this);
}

std::int32_t M3SimpleRandom::GetRandomSeed() const {
  throw Error("M3SimpleRandom.GetRandomSeed is not implemented: it has no seed");
}

std::int32_t M3SimpleRandom::GetRandomRange(std::int32_t min, std::int32_t max) {
  return Random::Shared().Range(min, max);
}

std::unique_ptr<M3IRandom> M3SimpleRandom::Clone() const {
  return std::make_unique<M3SimpleRandom>();
}

M3TmpRand::M3TmpRand(std::shared_ptr<M3IRandom> orig, std::shared_ptr<M3IRandom> clone)
    : orig_(std::move(orig)), clone(std::move(clone)) {}

}  // namespace game
