// HomeAtRest saves power: it halves the frame rate while the player has left the house alone.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace game {

class HomeAtRest final : public Component {
 public:
  static constexpr float RESTS_AFTER = 10;  // seconds

  void Update() override;
  void OnDisabled() override;

 private:
  bool PlayerMoves();

  Vec2 pointer;
  float seconds = 0;
};

}  // namespace game
