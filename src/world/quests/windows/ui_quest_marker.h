// The mark over a task's place in the world.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

struct ConfQuestTask;
struct ProtoQuest;

// stub: the markers
struct UIQuestMarker {
  static SceneObject* FindObjectToInteract(const ConfQuestTask&, const ProtoQuest&) { return nullptr; }
  static void ShowAll(const std::function<void()>& on_shown) { on_shown(); }
  static void Refresh() {}

  inline static bool need_camera_flight = false;
};

}  // namespace game
