/*
 * Builds the world of one cutscene and takes it down again. The constructor finds or makes the
 * camera and its focus; LoadWorldAsync then gathers the records, preloads the prefabs of what the
 * engine's scene does not hold yet, creates locations, characters and props, and waits for the
 * textures. Objects are found again by the names of their roots, which is how one world takes over
 * from another. Dispose may come in the middle of a load: it cancels the preload, and the load
 * then ends without creating anything.
 */
#include "world/scene/world_scene.h"

#include "analytics/measurements/loading_time_measurement.h"
#include "assets/async_asset_preload_request.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "core/time/profiling_timer.h"
#include "engine/canvas/canvas.h"
#include "engine/drawing/camera.h"
#include "engine/input/event_system.h"
#include "engine/scene/scene.h"
#include "progression/record_names.h"
#include "records/world/characters.h"
#include "records/world/cutscenes.h"
#include "records/world/locations.h"
#include "save/known_records.h"
#include "ui/ui.h"
#include "ui/windows/layer.h"
#include "world/camera/location_camera_space_choreographer.h"
#include "world/characters/character.h"
#include "world/cutscenes/cutscene_camera_focus.h"
#include "world/cutscenes/cutscene_decor.h"
#include "world/cutscenes/model/cutscene_scene.h"
#include "world/locations/location.h"
#include "world/locations/location_object.h"
#include "world/locations/location_object_manager.h"
#include "world/scene/atlas_binding_awaiter.h"

namespace game {
namespace {

constexpr const char* CUTSCENE_ROOT_ASSET = "ui/ui_cutscene_root";

}  // namespace

WorldScene::WorldScene(Configs& configs, CharacterStateManager& character_states, CutsceneDecorManager& cutscene_decor)
    : configs(configs),
      atlas_binding(std::make_unique<AtlasBindingAwaiter>()),
      character_states(character_states),
      cutscene_decor(cutscene_decor) {
  InitView();
}

WorldScene::~WorldScene() = default;

void WorldScene::InitView() {
  camera = FindRoot("default_camera");
  if (!camera) camera = Assets::Request("main/orthographic_camera");
  // This is the name that the next world's FindRoot looks for.
  camera->SetName("default_camera");
  // The Dispose of an earlier world has switched a camera that is found here off.
  camera->SetActive(true);
  PrepareLocationObject(GetFirstComponent<LocationObject>(*camera));
  camera_component = &AsComponent<Camera>(*camera);
  LocationCameraSpaceChoreographer::Setup(*camera_component);

  InitCameraSize(*camera_component, REFERENCE_CAM_ORTH_SIZE);
  focus = FindRoot("camera_focus");
  if (!focus) focus = &SceneObject::Create("camera_focus");
  AddComponentOnce<CutsceneCameraFocus>(*focus).Init(*camera_component);
  focus->SetActive(true);
}

void WorldScene::InitCameraSize(Camera& camera, float size) {
  camera.SetSize(size);
}

int WorldScene::default_layer() {
  return Layer::world;
}

Task<void> WorldScene::LoadWorldAsync(const CutsceneProtoScene& initial_cutscene,
                                      std::vector<const ProtoLocation*> places) {
  scene_proto = &initial_cutscene;
  proto_locations = std::move(places);
  const ProfilingTimer timer("Total: Loading world async for scene " + scene_proto->strid);
  // EndOfLoad clears the requests however the load ends: a world that has failed to load can be disposed of, too.
  struct EndOfLoad {
    ~EndOfLoad() {
      world.preload_request.reset();
      world.running_preload_request.reset();
    }
    WorldScene& world;
  } const end{*this};
  co_await LoadPrefabs();
  // After a cancelled preload locations is still empty, so there is nothing to wait for here.
  co_await AwaitTextures();
}

Task<void> WorldScene::LoadPrefabs() {
  const ProfilingTimer timer("Location: Loading prefabs for scene " + scene_proto->strid,
                             LoadingTimeMeasurement(EnumGameLoadingInterval::LocationLoadPrefabs));
  // This comes first, because FillPrefabDeps goes over the characters and decor that it looks up.
  FillWorldMetaInfo(*scene_proto);
  FillPrefabDeps();
  co_await PreloadPrefabs("location");
  prefab_deps.clear();
  if (running_preload_request->IsCancelled()) co_return;  // nobody would ever destroy what is made now
  InstantiateLocations();
  for (const Ref<Location>& location : locations) location->Activate(true);
  InstantiateProps(*scene_proto);
}

Task<void> WorldScene::AwaitTextures() {
  const ProfilingTimer timer("Location: Awaiting textures for scene " + scene_proto->strid,
                             LoadingTimeMeasurement(EnumGameLoadingInterval::LocationAwaitTextures));
  // Dispose can empty locations while this waits. The index is checked against the current size
  // each time, so the loop just ends then, whereas an iterator would dangle.
  for (std::size_t i = 0; i < locations.size(); ++i) co_await atlas_binding->AwaitEssential(locations[i]);
}

void WorldScene::FillWorldMetaInfo(const CutsceneProtoScene& initial_cutscene) {
  proto_characters = KnownRecords<ProtoCharacter>(configs, initial_cutscene.characters);
  proto_decor = KnownRecords<ProtoCutsceneDecor>(configs, initial_cutscene.decor);
}

// Lists what has to be preloaded: the root of the cutscene UI in any case, and the rest only where
// ResolveExisting finds nothing to take over. That search is not a mere look: it also activates
// the root object that it finds.
void WorldScene::FillPrefabDeps() {
  prefab_deps = {CUTSCENE_ROOT_ASSET};
  for (const ProtoLocation* proto : proto_locations)
    if (!ResolveExisting<Location>(*proto)) Location::AddDeps(prefab_deps, *proto);
  for (const ProtoCharacter* proto : proto_characters)
    if (!ResolveExisting<Character>(*proto)) prefab_deps.push_back(proto->prefab);
  for (const ProtoCutsceneDecor* proto : proto_decor)
    if (!ResolveExisting<CutsceneDecor>(*proto)) prefab_deps.push_back(proto->prefab);
}

Task<void> WorldScene::PreloadPrefabs(std::string log_tag) {
  const ProfilingTimer timer(
      Format("Loading {0} for scene {1} - {2} objects", {log_tag, scene_proto->strid, prefab_deps.size()}));
  // The source is there before the first wait, so that Dispose can cancel the preload at any point
  // of it.
  running_preload_request = std::make_shared<CancelSource>();
  preload_request = std::make_unique<AsyncAssetPreloadRequest>(prefab_deps);
  co_await preload_request->Run(running_preload_request).ToItsEnd();
}

// Fills locations in the order of proto_locations, whose last entry WorldSceneContext treats as
// the current one. If A exists already and B does not, locations becomes A, B, while created holds
// B alone, and only B's objects are given their saved states.
void WorldScene::InstantiateLocations() {
  locations.clear();
  std::vector<Ref<Location>> created;
  for (const ProtoLocation* proto : proto_locations) {
    Location* existing = ResolveExisting<Location>(*proto);
    locations.push_back(existing ? existing : &Location::Create(*proto));
    if (!existing) created.push_back(locations.back());
  }
  PrepareLocationObjects(created);
  // Locations that were taken over are asked as well, since this scene may need other rooms than
  // the one before.
  for (const Ref<Location>& location : locations) location->EnsureRequiredRooms(*scene_proto);
  // The camera may stand just where it stood in the world before; the new rooms must hear of it all the same.
  if (!created.empty()) LocationCameraSpaceChoreographer::shared->ForceUpdate();
}

void WorldScene::InstantiateProps(const CutsceneProtoScene& initial_cutscene) {
  InstantiateCutsceneRootUI();
  InstantiateCharacters();
  InstantiateCutsceneDecor();
  // Equipment goes into the hands of characters, so they have to exist by now.
  InitCharacterHandsEquipment(&initial_cutscene);
}

void WorldScene::InstantiateCutsceneRootUI() {
  // An instance of the prefab bears this name, so a root that an earlier world has made is found
  // and used again.
  root_cutscene_ui = FindRoot("ui_cutscene_root(Clone)");
  if (!root_cutscene_ui) root_cutscene_ui = Assets::Request(CUTSCENE_ROOT_ASSET);
  root_cutscene_ui->SetActive(true);
  // If the main UI has an event system of its own, those of the cutscene UI are switched off, so
  // that input is not handled twice.
  if (UI::root && UI::root->Get<EventSystem>())
    for (EventSystem* second : GetComponentsRecursive<EventSystem>(*root_cutscene_ui)) second->SetEnabled(false);
  for (const char* canvas : {"cutscene_canvas", "cutscene_bubble_canvas"})
    GetChild<Canvas>(*root_cutscene_ui, canvas).SetCamera(UI::camera.Get());
}

float WorldScene::GetLoadingProgress() const {
  // Prefabs make up 0.7 of the progress and textures 0.3: half of the prefabs and no textures yet
  // give 0.35. Before the preload request exists its share is 0.
  return 0.7f * (preload_request ? preload_request->GetProgress() : 0) + 0.3f * atlas_binding->GetProgress();
}

void WorldScene::Dispose() {
  // The source exists only while a load runs, so for a world that has finished loading there is
  // nothing to cancel.
  if (running_preload_request) running_preload_request->Cancel();
  if (camera) camera->SetActive(false);
  if (focus) focus->SetActive(false);
  const auto destruct = [](auto& all) {
    // The list is emptied before its objects are destructed, so code that runs meanwhile does not
    // meet them in it, and a second Dispose finds nothing left to destruct.
    for (const auto& one : std::exchange(all, {}))
      if (one) one->Destruct();
  };
  destruct(locations);
  destruct(characters);
  destruct(decors);
  Assets::Release(std::exchange(root_cutscene_ui, nullptr).Get());
}

Vec3 WorldScene::GetOffset(CutscenePoint preview_point) const {
  return CutsceneScene::GetOffset(preview_point, locations);
}

void WorldScene::PrepareLocationObject(LocationObject* object) {
  if (!object) return;
  // Outside the game the object's own is_enabled decides whether it shows, instead of the manager.
  if (G::InGame())
    G::self->location_objects->SetupLocationObject(*object);
  else
    object->Owner().SetActive(object->is_enabled);
  object->ShowState();
}

// The list is its own: a placeholder that wakes up prepares the objects of its decor meanwhile, and destroys the old.
void WorldScene::PrepareLocationObjects(const SceneObject& root) {
  for (LocationObject* object : GetComponentsRecursive<LocationObject>(root))
    if (!object->IsGone()) PrepareLocationObject(object);
}

void WorldScene::PrepareLocationObjects(const std::vector<Ref<Location>>& locations) {
  for (const Ref<Location>& location : locations) PrepareLocationObjects(location->Owner());
}

SceneObject* WorldScene::FindRoot(std::string_view name) {
  // Objects already destroyed may still be among the roots. They are skipped, or a new world would
  // take over something that is about to vanish.
  for (const auto& root : Scenes::Get().Active().Roots())
    if (!root->IsGone() && root->Name() == name) return root.get();
  return nullptr;
}

SceneObject* WorldScene::ActivateRootOf(const ConfBase& proto) {
  SceneObject* object = FindRoot(GetSceneName(proto));
  if (object) object->SetActive(true);
  return object;
}

void WorldScene::MoveToLayer(SceneObject& object, int layer) {
  if (layer >= 0) SetLayerRecursive(object, layer, Layer::lighting);
}

}  // namespace game
