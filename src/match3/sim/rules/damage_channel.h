// The damage events of an explosion, written down by its script so that the view can replay them in step.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "match3/sim/board/pos.h"
#include "records/match3/script_kinds_enums.h"

namespace game {

class M3Chip;

struct M3DamageEvent {
  M3EventType type = M3EventType::None;
  std::int32_t mark = 0;
  M3Pos source_pos;
  M3Pos pos;
  std::string param_str;
  M3Chip* m3_chip = nullptr;
  float speed = 0;
};

class M3DamageChannel : public std::vector<M3DamageEvent> {
 public:
  void AddEvent(M3EventType type, std::int32_t mark, M3Pos pos, M3Pos source_pos, std::string param_str,
                M3Chip* m3_chip, float speed) {
    push_back({type, mark, source_pos, pos, std::move(param_str), m3_chip, speed});
  }
};

}  // namespace game
