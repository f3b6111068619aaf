// The game between levels: what the player can do in the world, and what may ask for attention there.
#pragma once

#include <memory>

#include "engine/component.h"
#include "engine/engine_ns.h"
#include "match3/mode/game_mode_m3.h"

namespace game {

class QuestSystem;

class GameModeIdle : public Component {
 public:
  void Init() {}                         // stub: builds the idle mode
  void InitAfterGameLoad() {}            // stub: its activities
  void AfterGameDataLoadedActions() {}   // stub: the same
  void RefreshIdleCutscenes() {}         // stub: small scenes between quests
  void Leave() {}                        // stub: closes its windows
  void Reset() {}                        // stub: forgets the player's state
  void ReplacementMonitorEnable(bool) {}  // stub: watches the level that takes its place
  void Pause(bool) {}                    // stub: what waits for the player's return

  std::unique_ptr<GameModeM3> m3_mode = std::make_unique<GameModeM3>();
  QuestSystem* quests = nullptr;
};

class UIAttention {
 public:
  void Init(GameModeIdle&) {}  // stub: the budget of windows that open by themselves
};

class CompetitiveActivitiesLimiter {
 public:
  explicit CompetitiveActivitiesLimiter(int) {}
  void Reset() {}  // stub: how many activities begin in a session

  bool enabled = false;
};

class Limiter {
 public:
  explicit Limiter(int) {}  // stub: how many windows open at a time
};

}  // namespace game
