// The quest of the day.
#pragma once

#include <cstdint>

#include "match3/sim/board/attachment.h"

namespace game {

struct ConfBase;

class DailyQuest {
 public:
  bool HasRewardToCollect() const { return false; }  // stub: its milestones
  void MarkRewardsAsCollected() {}                   // stub: the same

  std::uint32_t id = 0;
  const ConfBase* conf = nullptr;
};

class DailyQuestSystem : public IM3Attachment, public IM3MetaAttachment {
 public:
  void AttachToM3(M3Sim*) override {}             // stub: follows the board
  void DetachFromM3(M3Sim*) override {}           // stub: the same
  void AttachToM3Meta(GameModeM3&) override {}    // stub: follows level results
  void DetachFromM3Meta(GameModeM3&) override {}  // stub: the same

  void Update(std::uint32_t) {}                         // stub: begins the next day's quest
  void AddXpBonus(std::uint32_t) {}                     // stub: more experience for so many seconds
  void UpdateInM3() {}                                  // stub: the same while a level is played
  void TryPickCurrentQuest(std::uint32_t /*stamp*/) {}  // stub: by the calendar
  bool HasCurrentQuest() const { return current_quest != nullptr; }
  bool HasProgressToShow() const { return false; }  // stub: what the player has not seen yet

  DailyQuest* current_quest = nullptr;  // stub: the day's
};

struct DailyQuestGlue {
  static void Init() {}  // stub: tells the day's quest what happens in the game
};

}  // namespace game
