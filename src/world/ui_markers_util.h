// The marks over things in the world that wait for the player.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

struct ConfQuestTask;
struct ProtoQuest;

struct UIQuestMarker {
  static SceneObject* FindObjectToInteract(const ConfQuestTask&, const ProtoQuest&) {
    return nullptr;
  }                                               // stub: in the world
  inline static bool need_camera_flight = false;  // stub: the camera flies to the next one that appears
};

struct UIMarkersUtil {
  static void Hide() {}  // stub: the marks
};

}  // namespace game
