/*
 * Writes a spec as text, for example "type:3,health:1"; the block's part appears only when there
 * is a block.
 */
#include "match3/sim/spawning/spawn_spec.h"

namespace game {

std::string M3SpawnSpec::ToString() const {
  std::string text = "type:" + std::to_string(type) + ",health:" + std::to_string(health);
  if (has_block()) text += ",block:" + std::to_string(block) + ",block_health:" + std::to_string(block_health);
  return text;
}

}  // namespace game
