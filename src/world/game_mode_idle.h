// The game between levels: what the player can do in the world, and what may ask for attention there. It owns the way
// through a level and reacts to each step of it.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "match3/mode/game_mode_m3.h"
#include "save/persistent.h"
#include "world/location_textures_manager.h"

namespace game {

class IdleCameraControl;
class MesaManager;
class QuestSystem;
struct ConfGameActivitiesSettings;

class GameModeIdle : public Component, public IPersistent {
 public:
  GameModeIdle() = default;
  GameModeIdle(const GameModeIdle&) = delete;

  void Init();                                               // with the meta gameplay entities
  void InitAfterGameLoad();                                  // stub: its activities
  void AfterGameDataLoadedActions() {}                       // stub: the same
  void RefreshIdleCutscenes() {}                             // stub: small scenes between quests
  void PlayIdleCutscene(class Character&, std::uint32_t) {}  // stub: the same
  void Enter();
  void Leave();
  void Reset();
  void ReplacementMonitorEnable(bool) {}  // stub: lets the player change what stands in the world and what is worn
  void ReplacementMonitorAttachToLocation() {}  // stub: the same, once the location is back
  void Pause(bool) {}                           // stub: what waits for the player's return

  void OpenHud();
  void CloseHud();
  void PlayM3(LevelSequence& sequence, std::function<void()> on_cancel = {});
  void PlayM3Bonus(BonusLevels& levels, std::function<void()> on_cancel = {});
  void ShowMoreLives();
  void ShowBankWithoutRemindAboutActiveSpecialOffer() {}  // stub: the bank
  void RemindOfLives() {}                                 // stub: once the HUD is there

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  Ref<IdleCameraControl> camera_control;  // stub: moves the world's camera
  Ref<GameModeM3> m3_mode;
  QuestSystem* quests = nullptr;
  std::uint32_t env_cutscene_id = 0;  // stub: the scene that the house is in
  bool entered = false;
  int cycle = 0;  // stub: counts the returns from a level

 private:
  void OnM3ModeUpdate(const GameModeM3::EventData& event);
  void OnM3OutroDone(bool out_of_lives);

  Ref<SceneObject> room_;  // stub: the world
  LocationTexturesManager loc_assets_;
  engine::Subscription m3_events_;
};

class CompetitiveActivitiesLimiter {
 public:
  explicit CompetitiveActivitiesLimiter(int) {}
  void Consider(const MesaManager&) {}  // stub: how many activities begin in a session
  void Reset() {}                       // stub: the same

  bool enabled = false;
};

class Limiter {
 public:
  explicit Limiter(int) {}  // stub: how many windows open at a time
};

}  // namespace game
