// IPersistent is a feature whose state is part of the player's save.
#pragma once

#include "engine/base/engine_ns.h"

namespace game {

struct DataGame;

class IPersistent {
 public:
  virtual ~IPersistent() = default;
  virtual void Load(DataGame& state) = 0;  // may mend it for those who come later
  virtual void Save(DataGame& state) = 0;  // into a state that was just reset
};

}  // namespace game
