// SoloSound stands beside the clip of an effect for which the music steps back.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class SoloSound final : public Component {
 public:
  static constexpr const char* NAME = "solo_sound";
  static void Fields(auto&) {}
};

}  // namespace game
