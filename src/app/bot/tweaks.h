// Tweaks serve automated tests of the whole game.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"

namespace engine {
class SceneObject;
}

namespace game {

struct ConfQuestTask;
class Configs;
struct ProtoQuest;

class Tweaks {
 public:
  // ValidateQuestMarkers demands that every quest has a picture and something in the world for its marker to point at.
  // It throws with all that is wrong.
  static void ValidateQuestMarkers(Configs& configs);
  static bool EmulateTap(SceneObject& object);  // whether it has taken it

 private:
  static std::string FindProblem(const ConfQuestTask& task, const ProtoQuest& quest);
};

}  // namespace game
