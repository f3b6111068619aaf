// WorldScene is the world of one cutscene: the camera, the locations that its record lists, and the characters and
// props in them (world_scene_population.cpp). It makes nothing that the engine's scene holds already, so the world of
// the next cutscene in the same place takes everything over by name.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"
#include "records/world/locations_enums.h"

namespace engine {
class Camera;
}

namespace game {

class AsyncAssetPreloadRequest;
class Character;
class CharacterStateManager;
class Configs;
class CutsceneDecor;
class CutsceneDecorManager;
class Location;
class LocationObject;
struct ConfBase;
struct CutsceneProtoScene;
struct DataCharacterState;
struct ProtoCharacter;
struct ProtoCutsceneDecor;
struct ProtoLocation;

class WorldScene {
 public:
  class AtlasBindingAwaiter;

  WorldScene(Configs& configs, CharacterStateManager& character_states, CutsceneDecorManager& cutscene_decor);
  ~WorldScene();

  // LoadWorldAsync is called once in the world's life, with the places to play in. The world must outlive the task.
  Task<void> LoadWorldAsync(const CutsceneProtoScene& initial_cutscene, std::vector<const ProtoLocation*> places);
  bool IsLoaded() const { return !locations.empty(); }
  float GetLoadingProgress() const;
  void Dispose();  // also while it loads, which ends then
  Vec3 GetOffset(CutscenePoint preview_point) const;

  // Gives location objects their saved states.
  static void PrepareLocationObject(LocationObject* object);
  static void PrepareLocationObjects(const SceneObject& root);  // hidden ones, too
  static void PrepareLocationObjects(const std::vector<Ref<Location>>& locations);

  static SceneObject* GetCutsceneRootUI() { return root_cutscene_ui.Get(); }
  static void InitCameraSize(Camera& camera, float size);
  static int default_layer();

  // Characters and the props of cutscenes
  Character& LoadIdleCharacter(const ProtoCharacter& proto);
  void InitCharacterHandsEquipment(const CutsceneProtoScene* scene);
  void HideIrrelevantCharacters(const CutsceneProtoScene& scene, bool for_bp);
  void HideIrrelevantDecor(const CutsceneProtoScene& scene);
  void SetupCharacterFromStates(CharacterStateManager& states, bool refresh_state);
  void SetupCutsceneDecor(CutsceneDecorManager& manager);
  void InstantiateCharactersFromStates();
  void InstantiateCutsceneDecorFromStates();
  void CharactersShow(bool show);
  static void ShowCharacter(Character& character, bool show);
  SceneObject* CutsceneDecorFindMarker(std::uint32_t decor_id) const;
  SceneObject* CharacterFindHead(std::uint32_t character_id) const;

  inline static float REFERENCE_CAM_ORTH_SIZE = 2.5f;  // of a new world's camera

  Configs& configs;
  Ref<SceneObject> camera;  // it outlives the world, as the focus does
  Ref<Camera> camera_component;
  Ref<SceneObject> focus;
  std::vector<Ref<Location>> locations;
  std::vector<Ref<Character>> characters;
  std::vector<Ref<CutsceneDecor>> decors;
  const CutsceneProtoScene* scene_proto = nullptr;

 private:
  // Loading
  void InitView();
  Task<void> LoadPrefabs();
  Task<void> AwaitTextures();
  void FillWorldMetaInfo(const CutsceneProtoScene& initial_cutscene);
  void FillPrefabDeps();
  Task<void> PreloadPrefabs(std::string log_tag);
  void InstantiateLocations();
  void InstantiateProps(const CutsceneProtoScene& initial_cutscene);
  static void InstantiateCutsceneRootUI();

  // The root object of this name, shown or not; none if there is none.
  static SceneObject* FindRoot(std::string_view name);
  static SceneObject* ActivateRootOf(const ConfBase& proto);
  static void MoveToLayer(SceneObject& object, int layer);  // but for its lights; nothing for a layer below 0
  // ResolveExisting returns what an earlier world has left of the record.
  template <class T>
  static T* ResolveExisting(const ConfBase& proto, int layer = -1) {
    const SceneObject* object = ActivateRootOf(proto);
    T* component = object ? object->Get<T>() : nullptr;
    if (!component || !component->IsEnabled()) return nullptr;
    MoveToLayer(component->Owner(), layer);
    return component;
  }

  // Characters and props
  void InstantiateCharacters();
  void InstantiateCutsceneDecor();
  Character& ResolveOrLoadCharacter(const ProtoCharacter& proto);
  void InitCharacter(Character& character, const ProtoCharacter& proto,
                     const std::function<void(Character&)>& after_setup, bool init_group);
  void AddCharacterAfterInstantiate(Character& character);
  void AddCharacterAfterInstantiateFromState(Character& character, const DataCharacterState& row);
  bool HasCutsceneDecorInTimeline(const ProtoCutsceneDecor& proto, bool check_child) const;

  inline static Ref<SceneObject> root_cutscene_ui;

  std::map<std::uint32_t, std::size_t> character_id2character, decor_id2decor;  // those that this world has
  std::vector<const ProtoLocation*> proto_locations;
  std::vector<const ProtoCharacter*> proto_characters;
  std::vector<const ProtoCutsceneDecor*> proto_decor;
  std::vector<std::string> prefab_deps;
  std::unique_ptr<AsyncAssetPreloadRequest> preload_request;
  std::unique_ptr<AtlasBindingAwaiter> atlas_binding;
  std::shared_ptr<CancelSource> running_preload_request;  // until the load ends
  CharacterStateManager& character_states;
  CutsceneDecorManager& cutscene_decor;
};

}  // namespace game
