// The quests that the player follows all over the game.
#pragma once

#include "match3/sim/board/attachment.h"

namespace game {

class GlobalQuestSystem : public IM3Attachment, public IM3MetaAttachment {
 public:
  void AttachToM3(M3Sim*) override {}             // stub: follows the board
  void DetachFromM3(M3Sim*) override {}           // stub: the same
  void AttachToM3Meta(GameModeM3&) override {}    // stub: follows level results
  void DetachFromM3Meta(GameModeM3&) override {}  // stub: the same

  void Tick() {}                                                       // stub: follows the tasks
  bool IsFinished(std::uint32_t /*proto_id*/) const { return false; }  // stub: the quests
  void Destroy() {}                                                    // stub: ceases to
};

}  // namespace game
