// BoardPlace is where an effect of another feature goes on the board that is shown.
#pragma once

#include <optional>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/scene_object.h"

namespace game {

struct BoardPlace {
  static std::optional<BoardPlace> Find(float x, float y);  // in cells; none without a board

  SceneObject* parent;
  Vec3 position;
};

}  // namespace game
