// The world that the player walks in: its locations, what stands in them and who is there.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "assets/asset_loading.h"
#include "core/owned.h"
#include "engine/base/engine_ns.h"
#include "engine/drawing/camera.h"
#include "records/progression/stories_enums.h"
#include "records/world/characters_enums.h"
#include "records/world/presentation_enums.h"
#include "ui/sound/background_music.h"

namespace game {

class Configs;
class LoadingTasksManager;
class LocationObject;
struct ConfLockPartUUIDs;

class LocationObjectManager {  // stub: the states of what can be restored
 public:
  void SaveLocationObjectState(const LocationObject&) {}  // stub: the same
};
class CharacterStateManager {};  // stub: who is where
class CutsceneDecorManager {};   // stub: what cutscenes have left in place
class CharacterFacts {           // stub: what the player has learned of the characters
 public:
  explicit CharacterFacts(Configs&) {}
};
class FestivalZone {
 public:
  std::vector<std::uint32_t> GetAvailableThemes() const { return {}; }  // stub: what it can look like
};
class FestivalZoneRegistry {
 public:
  void ForeachZone(const std::function<void(const FestivalZone&)>&) const {}  // stub: the zones of festivals
};
class EquipmentManager {
 public:
  explicit EquipmentManager(Configs&) {}
  void Reset() {}                                                  // stub: who wears what
  std::uint32_t GetStoredDress(EnumCharacter) const { return 0; }  // stub: the same
};
class SpriteAtlasLateBindingFilterBasedOnLockedRooms {
 public:
  SpriteAtlasLateBindingFilterBasedOnLockedRooms(std::function<LocationObjectManager*()> /*objects*/,
                                                 const ConfLockPartUUIDs&) {}
  AssetLoading::AssetFilterStatus CheckStatusForAtlas(const std::string&) const {
    return AssetLoading::AssetFilterStatus::ShouldLoad;  // stub: those of rooms that are still locked wait
  }
};
class LightBuffer final : public Component {
 public:
  void MatchCamera() {}  // stub: the light as its camera sees it now
};
class SpriteAtlasCellar {
 public:
  void AttributeAtlasToLocation(std::uint32_t /*location*/, const std::string& /*atlas*/) {
  }  // stub: shelves a location's pictures
};
class IdleCameraControl : public Component {
 public:
  void SetStage(EnumCameraBoundsStage stage) { current_stage = stage; }  // stub: how far the player can look

  inline static EnumCameraBoundsStage current_stage =
      EnumCameraBoundsStage::Default;  // for the next one. stub: kept on the device
  Ref<Camera> camera;
};

// What the player has put in each place that can be decorated.
struct DecorState {
  class Storage {};  // stub: kept in the save
  inline static Owned<Storage> storage;
};
struct FestiveDecorState {
  class Storage {  // stub: the same
   public:
    explicit Storage(Configs&) {}
  };
  inline static Owned<Storage> storage;
};
struct BattlePassDecorState {
  class Storage {  // stub: the same
   public:
    explicit Storage(Configs&) {}
  };
  inline static Owned<Storage> storage;
};

// How a scene is prepared for the time between levels.
enum class IdleSceneSetupMethod : std::int32_t { None = 0, Standard = 1, Instant = 2 };

class WorldSceneContext {
 public:
  struct SwitchRequest {
    std::uint32_t cutscene_id = 0;
    EnumSceneTransitionMode transition = EnumSceneTransitionMode::Fan;
    IdleSceneSetupMethod idle_setup = IdleSceneSetupMethod::None;
    bool force = false;
    std::function<void()> do_in_background_after_loading;
    std::function<void()> on_loading_complete;
  };

  WorldSceneContext(Configs&, LoadingTasksManager&, CharacterStateManager&, CutsceneDecorManager&) {}

  void SwitchToScene(SwitchRequest request) {  // stub: loads the scene's location
    request.do_in_background_after_loading();
    request.on_loading_complete();
  }
  float GetLoadingProgress() const { return 1; }  // stub: of the location that is on its way
  void EnableLocationRendering(bool) {}           // stub: the world's camera
  bool IsInLocation() const { return false; }     // stub: whether one is shown
  bool IsInTheatre() const { return false; }      // stub: whether that is the theatre
  void PrepareLocationObjects() {}                // stub: takes the objects' states over
  void Reset() {}                                 // stub: leaves the world

  bool is_loading = false;                          // stub: while a location is on its way
  std::uint32_t current_location_id = 0;            // stub: the one that is shown
  std::uint32_t current_location = 0;               // stub: the same
  std::vector<std::uint32_t> loading_location_ids;  // stub: those that are on their way
  SpriteAtlasCellar sprite_cellar;
  BackgroundMusicManager bgm;
  Ref<Camera> camera;  // stub: of the world
};

}  // namespace game
