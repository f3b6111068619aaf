/*
 * Draws through the engine's one shared generator. EngineRandom moves it on, and its Reset also
 * takes back draws that others made since.
 */
#include "core/random_sources.h"

#include "engine/base/random.h"

namespace game {

EngineRandom::EngineRandom() : state_buffer(Random::Shared().state()) {}

std::int32_t EngineRandom::GetRandomRange(std::int32_t min, std::int32_t max) {
  return Random::Shared().Range(min, max);
}

void EngineRandom::Reset() {
  Random::Shared().set_state(state_buffer);
}

std::int32_t FixedRandom::GetRandomRange(std::int32_t min, std::int32_t max) {
  EnginePushState();
  const std::int32_t drawn = Random::Shared().Range(min, max);
  EnginePopState();
  return drawn;
}

void FixedRandom::EnginePushState() {
  state_buffer = Random::Shared().state();
  Random::Shared().Seed(current_random_seed);
}

void FixedRandom::EnginePopState() {
  // Each draw has its own seed: starting from 7, the draws use 7, 8, 9.
  ++current_random_seed;
  Random::Shared().set_state(state_buffer);
}

}  // namespace game
