// LockPart dims a room until the location object beside it is in state 1.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class LockPart final : public Component {
 public:
  static constexpr const char* NAME = "lock_part";
  static void Fields(auto& field) {
    field("lock_material", &LockPart::lock_material);
    field("unlock_material", &LockPart::unlock_material);
  }

  void Lock();
  void Unlock();
  void Start() override;  // by the state; also called after a change of it

  std::string lock_material, unlock_material;  // empty: the plain one
};

}  // namespace game
