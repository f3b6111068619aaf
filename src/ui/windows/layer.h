// The numbers of the render layers that windows and the world use.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/layers.h"

namespace game {

struct Layer {
  inline static const int ui = RenderLayer("UI");
  inline static const int lighting = RenderLayer("lighting");
  inline static const int avatar_01 = RenderLayer("avatar_01");
  inline static const int avatar_02 = RenderLayer("avatar_02");
  inline static const unsigned avatars = LayerMask({"avatar_01", "avatar_02"});
};

}  // namespace game
