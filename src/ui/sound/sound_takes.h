// SoundTakes stands beside the clip of an effect that was played several times: "box", "box_2", "box_3". They are heard
// in turn.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "engine/scene/fields.h"

namespace game {

class SoundTakes final : public Component {
 public:
  static constexpr const char* NAME = "takes";
  static constexpr const char* SHORT_FIELD = "count";
  static void Fields(auto& field) { field("count", &SoundTakes::count); }

  int count = 1;
};

}  // namespace game
