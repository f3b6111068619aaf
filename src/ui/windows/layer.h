// The numbers of the render layers that windows and the world use.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/layers.h"
#include "engine/scene/scene_object.h"

namespace game {

struct Layer {
  // The layer "Default" is the world's. What is on it, here and below, goes to the windows' camera.
  static void TakeOutOfTheWorld(SceneObject& object) {
    if (object.Layer() == world) object.SetLayer(ui);
    for (int i = 0; i < object.ChildCount(); ++i) TakeOutOfTheWorld(object.Child(i));
  }

  inline static const int world = RenderLayer("Default");
  inline static const int ui = RenderLayer("UI");
  inline static const int lighting = RenderLayer("lighting");
  inline static const int avatar_01 = RenderLayer("avatar_01");
  inline static const int avatar_02 = RenderLayer("avatar_02");
  inline static const unsigned avatars = LayerMask({"avatar_01", "avatar_02"});
};

}  // namespace game
