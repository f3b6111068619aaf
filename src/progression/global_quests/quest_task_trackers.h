// Trackers turn what happens in the game into progress of the active global quests.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "progression/global_quests/global_quest.h"

namespace game {

class GameModeM3;
class InGameEvents;
class M3Chip;
class M3GameSession;
class M3Sim;
enum class EnumInGameEvent : std::int32_t;
enum class M3DamageType : std::int32_t;

using GlobalQuests = std::vector<GlobalQuest*>;

// InGameQuestTaskTracker counts what the player does in the world, at once.
class InGameQuestTaskTracker {
 public:
  InGameQuestTaskTracker(Configs& configs, const GlobalQuests& quests, InGameEvents& events_system);

  void Dispose() { listening = {}; }

 private:
  void OnInGameEvent(EnumInGameEvent event, std::uint32_t arg);
  bool FilterTask(const GlobalQuestTask& task, EnumGlobalQuestTaskKind kind, std::uint32_t arg) const;

  Configs& configs;
  const GlobalQuests& quests;
  Subscription listening;
};

// The chips of a level, and the level itself, count when it is won.
class M3QuestTaskTracker {
 public:
  explicit M3QuestTaskTracker(const GlobalQuests& quests) : quests(quests) {}

  void Activate(GameModeM3& m3_meta, M3Sim* board);  // no board when an interrupted level is settled
  void Deactivate();

 private:
  void OnM3LevelStart();
  void OnM3LevelFinished();
  void OnM3LevelLoss();
  void OnM3Damage(const M3Chip& chip, M3DamageType damage_type);
  void TrackM3KillChip(const M3Chip& chip);
  void TrackM3WinLevel();
  void Track(const GlobalQuest::Filter& filter);
  void CommitQuestsProgress();
  void RollbackQuestsProgress();

  const GlobalQuests& quests;
  const M3GameSession* game = nullptr;
  M3Sim* m3 = nullptr;
  bool activated = false;
  Subscription on_meta_event;
  std::vector<Subscription> on_board;
};

}  // namespace game
