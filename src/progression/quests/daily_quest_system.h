// The quest of the day.
#pragma once

#include <cstdint>

#include "match3/sim/board/attachment.h"

namespace game {

class DailyQuestSystem : public IM3Attachment, public IM3MetaAttachment {
 public:
  void AttachToM3(M3Sim*) override {}             // stub: follows the board
  void DetachFromM3(M3Sim*) override {}           // stub: the same
  void AttachToM3Meta(GameModeM3&) override {}    // stub: follows level results
  void DetachFromM3Meta(GameModeM3&) override {}  // stub: the same

  void Update(std::uint32_t) {}      // stub: begins the next day's quest
  void AddXpBonus(std::uint32_t) {}  // stub: more experience for so many seconds
  void UpdateInM3() {}               // stub: the same while a level is played
};

struct DailyQuestGlue {
  static void Init() {}  // stub: tells the day's quest what happens in the game
};

}  // namespace game
