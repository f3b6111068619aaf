// WorldSceneContext owns the world that is on the screen and the player of its cutscene. Every change of scene goes
// through SwitchToScene, which queues a loading task with the transition that was asked for.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "records/progression/stories_enums.h"
#include "ui/sound/background_music.h"

namespace game {

class CharacterStateManager;
class Configs;
class CutsceneDecor;
class CutsceneDecorManager;
class CutscenePlayer;
class LoadingTasksManager;
class Location;
class LocationTexturesManager;
class SpriteAtlasCellar;
class WorldScene;
struct CutsceneProtoScene;
struct ProtoLocation;

// IdleSceneSetupMethod tells how a scene is prepared for the time between levels.
enum class IdleSceneSetupMethod : std::int32_t { None = 0, Standard = 1, Instant = 2 };

class WorldSceneContext {
 public:
  using Action = std::function<void()>;

  struct SwitchRequest {
    void InvokeAllCallbacks() const;  // all but the one before loading, in this order

    std::uint32_t cutscene_id = 0;
    Action do_in_background_before_loading = {};  // behind a fan or a black-out only
    Action do_in_background_after_loading = {};   // the new world and its player are there
    Action on_ui_dismiss = {};
    Action on_loading_complete = {};
    EnumSceneTransitionMode transition = EnumSceneTransitionMode::Fan;
    bool force = false;  // load also the scene that is there
    IdleSceneSetupMethod idle_setup = IdleSceneSetupMethod::None;
    float preserve_camera_size = 0;        // above 0: the new world's camera begins with it. Fan and black-out only
    std::int32_t loading_delay_ticks = 0;  // frames before loading. The same
  };

  WorldSceneContext(Configs& conf, LoadingTasksManager& loader, CharacterStateManager& character_states,
                    CutsceneDecorManager& cutscene_decor_states);
  ~WorldSceneContext();

  // Changing the scene
  void SwitchToScene(SwitchRequest request);
  static void CompleteTransitionNow(const SwitchRequest& request) { request.InvokeAllCallbacks(); }
  void SetCutsceneId(std::uint32_t id) { cutscene_id = id; }  // without loading
  // LoadWorld builds the world of the requested scene. Without load_location it uses the locations that are there.
  Task<void> LoadWorld(bool load_location = true);
  Task<void> LoadWorldSplashScreen() { return LoadWorld(); }
  void CreateWorld(CutsceneProtoScene& new_scene);
  void Dispose();
  void Reset();

  // Player of the cutscene
  void CreatePlayer();
  void RewindPlayer();
  void SetupForIdleMode();  // the world as the cutscene leaves it
  void SetupForIdleModeInstant();

  // Visibility
  void SetActive(bool active);
  void EnableLocationRendering(bool enable);
  void HideCharacters(const CutsceneProtoScene& scene, bool for_bp);  // those that the scene has no use for
  void HideCharactersAndDecor(const CutsceneProtoScene& scene);
  void ReturnCharactersAndDecor();  // as the save has them
  bool CutsceneDecoreWithoutCutscene(const CutsceneDecor& decor) const;
  void RemoveCutesceneDecorWithoutCutscene();  // from the world's list; their objects stay

  // Questions
  Location* current_location() const;  // the last of the world's; none without one
  bool HasLocations() const;
  bool IsInLocation() const { return is_active && HasLocations(); }
  bool IsLoading() const { return is_loading; }
  float GetLoadingProgress() const;
  CutsceneProtoScene& GetCutsceneProto() const;
  SpriteAtlasCellar& sprite_cellar() const;

  // Given by the root: the title screen, while it turns to a new chapter.
  struct ChapterScreen {
    std::function<void(Action on_open, Action on_complete)> show;
    Action close;
  };
  inline static ChapterScreen chapter_screen;

  std::shared_ptr<CutscenePlayer> cutscene_player;
  std::shared_ptr<WorldScene> world;                // its load keeps it, too
  std::vector<std::uint32_t> loading_location_ids;  // while a load brings other locations
  bool is_active = true;
  const std::unique_ptr<LocationTexturesManager> loc_assets;
  BackgroundMusicManager bgm;
  std::uint32_t cutscene_id = 0;  // of the scene that is there or on its way

 private:
  using Places = std::vector<const ProtoLocation*>;

  Task<void> LoadWorldEx(bool load_location);
  Places GetPlaces(const CutsceneProtoScene& scene, bool load_location) const;
  bool IsSameLocations(const Places& places) const;
  bool ShowsProgressBar(std::uint32_t target_id) const;
  void SetLocationActive(bool active);
  void RecoverSprites(SceneObject& location) const;

  Configs& conf;
  CharacterStateManager& character_states;
  CutsceneDecorManager& cutscene_decor_states;
  LoadingTasksManager& loader;
  bool is_loading = false;
  Task<void> loading;
  std::shared_ptr<WorldScene> taken_over;  // while a world loads that goes on with the objects of this one
};

}  // namespace game
