// CutsceneTargetState remembers how an object was before a cutscene, and puts it back afterwards.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace game {

class CutsceneTargetState final : public Component {
 public:
  void Save(bool force);  // unless forced, only the first call takes a state
  void Load();            // nothing until one was taken

  bool init = false;
  bool is_activate = false;
  std::int32_t state = -1;                  // of a location object
  std::uint32_t dress_id = 0, skin_id = 0;  // of a character
  Vec3 position;
  Quat rotation;
};

// Marks an object that keeps what a cutscene did to it, with all below it.
class IgnoreCutsceneStateRollback final : public Component {
 public:
  static constexpr const char* NAME = "ignore_cutscene_state_rollback";
  static void Fields(auto&) {}
};

}  // namespace game
