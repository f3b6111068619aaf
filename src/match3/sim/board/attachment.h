// Interfaces for whoever follows the board of a running level: competitions, live events, quests.
#pragma once

#include "engine/base/engine_ns.h"

namespace game {

class GameModeM3;
class M3Sim;

class IM3Attachment {
 public:
  virtual ~IM3Attachment() = default;

  // There is no board when a level that was interrupted is settled later.
  virtual void AttachToM3(M3Sim* m3) = 0;
  virtual void DetachFromM3(M3Sim* m3) = 0;
};

// IM3MetaAttachment follows the level flow: levels begun, won and lost.
class IM3MetaAttachment {
 public:
  virtual ~IM3MetaAttachment() = default;

  virtual void AttachToM3Meta(GameModeM3& m3_meta) = 0;
  virtual void DetachFromM3Meta(GameModeM3& m3_meta) = 0;
};

}  // namespace game
