// A feature that followed a level and has windows to show after it.
#pragma once

#include "engine/base/engine_ns.h"

namespace game {

class M3GameSession;
class UIQueue;

class IM3ResultUIHook {
 public:
  virtual void EnqueueUIM3Victory(UIQueue& queue, M3GameSession& session) = 0;
  virtual void EnqueueUIM3Loss(UIQueue& queue, M3GameSession& session) = 0;

 protected:
  ~IM3ResultUIHook() = default;
};

}  // namespace game
