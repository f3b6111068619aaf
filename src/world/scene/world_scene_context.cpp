/*
 * Moves the game from one scene to the next and owns the world and the player in between.
 * SwitchToScene picks a loading task for the transition; the tasks come back for LoadWorld and
 * CreatePlayer and then run the request's callbacks. LoadWorldEx passes the old world's objects on
 * if the places stay the same, and disposes of them first if they change. Dispose, Reset and the
 * destructor may all interrupt a load, so the state it leaves, such as taken_over and
 * loading_location_ids, is cleaned up outside it as well.
 */
#include "world/scene/world_scene_context.h"

#include <algorithm>

#include "analytics/measurements/loading_time_measurement.h"
#include "assets/sprite_atlas_cellar.h"
#include "common/g.h"
#include "common/game_loop.h"
#include "core/log.h"
#include "core/text/format.h"
#include "core/time/profiling_timer.h"
#include "engine/drawing/camera.h"
#include "records/world/cutscenes.h"
#include "records/world/locations.h"
#include "save/known_records.h"
#include "ui/loading/ui_loading_blackout.h"
#include "ui/loading/ui_loading_fan.h"
#include "world/camera/idle_camera_control.h"
#include "world/cutscenes/cutscene_decor.h"
#include "world/cutscenes/cutscene_decor_manager.h"
#include "world/cutscenes/cutscene_loader.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/festival/festival_zone_registry.h"
#include "world/idle/game_mode_idle.h"
#include "world/idle/location_textures_manager.h"
#include "world/locations/location.h"
#include "world/scene/loading_task_world.h"
#include "world/scene/loading_task_world_new_chapter.h"
#include "world/scene/loading_task_world_seamless.h"
#include "world/scene/world_scene.h"

namespace game {
namespace {

// Makes action run what it held before, if anything, and then the new step. The old function is
// moved into the new one, so repeated calls build a chain that runs in the order of the calls.
void Append(std::function<void()>& action, std::function<void()> then) {
  action = [first = std::move(action), then = std::move(then)] {
    if (first) first();
    then();
  };
}

bool Lists(const CutsceneProtoScene& scene, std::uint32_t location_id) {
  return std::ranges::find(scene.locations, location_id) != scene.locations.end();
}

IdleCameraControl* FindCameraControl() {
  return G::self->Owner().Get<IdleCameraControl>();
}

}  // namespace

// For a transition without a window: nothing would be dismissed there, so on_ui_dismiss is called
// here, between the background work and the completion.
void WorldSceneContext::SwitchRequest::InvokeAllCallbacks() const {
  if (do_in_background_after_loading) do_in_background_after_loading();
  if (on_ui_dismiss) on_ui_dismiss();
  if (on_loading_complete) on_loading_complete();
}

WorldSceneContext::WorldSceneContext(Configs& conf, LoadingTasksManager& loader,
                                     CharacterStateManager& character_states,
                                     CutsceneDecorManager& cutscene_decor_states)
    : loc_assets(std::make_unique<LocationTexturesManager>()),
      conf(conf),
      character_states(character_states),
      cutscene_decor_states(cutscene_decor_states),
      loader(loader) {}

WorldSceneContext::~WorldSceneContext() {
  // A load that is under way goes on with members of this context, so it must not outlive it.
  loading.Cancel();
}

void WorldSceneContext::SwitchToScene(SwitchRequest request) {
  using enum EnumSceneTransitionMode;
  // This is a reference into the request, so what is appended reaches the task with it. It has to
  // be appended before the request is handed over below.
  Action& after_loading = request.do_in_background_after_loading;
  if (request.idle_setup == IdleSceneSetupMethod::Instant) Append(after_loading, [this] { SetupForIdleModeInstant(); });
  if (request.idle_setup == IdleSceneSetupMethod::Standard) Append(after_loading, [this] { SetupForIdleMode(); });
  if (!request.force && request.cutscene_id == cutscene_id) {
    // A game that was killed in a chapter's first scene begins right there, without turning its page.
    if (request.transition == NewChapter) LoadingTaskWorldNewChapter::ClearStage(*this);
    return CompleteTransitionNow(request);
  }

  // LoadWorldEx finds its record by this id, so it is set before a task is submitted. From here on
  // an unforced request for the same scene counts as already there, even while the load runs.
  cutscene_id = request.cutscene_id;
  switch (request.transition) {
    case NewChapter: return loader.Submit(std::make_shared<LoadingTaskWorldNewChapter>(*this, request));
    case SplashScreen: return loader.Submit(std::make_shared<LoadingTaskWorldSplashScreen>(*this, request));
    case Seamless: return loader.Submit(std::make_shared<LoadingTaskWorldSeamless>(*this, request));
    case Blackout:
      // Appended last, so the rewind follows the request's own work and any idle setup. It needs a
      // player by then.
      Append(after_loading, [this] { RewindPlayer(); });
      return loader.Submit(
          std::make_shared<LoadingTaskWorld>(WindowClass::Of<UILoadingBlackout>(), *this, request, false));
    default:
      return loader.Submit(std::make_shared<LoadingTaskWorld>(WindowClass::Of<UILoadingFan>(), *this, request,
                                                              ShowsProgressBar(cutscene_id)));
  }
}

// The ways to the theatre and back are the long ones.
bool WorldSceneContext::ShowsProgressBar(std::uint32_t target_id) const {
  if (GameModeIdle::IsGoToMansion(target_id)) return true;
  const auto* target = conf.Find<CutsceneProtoScene>(target_id);
  // An unknown target gets no bar, and neither does a scene in the theatre when the player is
  // there already.
  return target && Lists(*target, std::uint32_t(EnumLocation::theatre)) && !G::self->IsInTheatre();
}

Task<void> WorldSceneContext::LoadWorld(bool load_location) {
  // The task is kept in loading so that Reset and the destructor can cancel it.
  return loading = LoadWorldEx(load_location);
}

Task<void> WorldSceneContext::LoadWorldEx(bool load_location) {
  const ProfilingTimer timer("Load world total", LoadingTimeMeasurement(EnumGameLoadingInterval::LocationLoadTotal));
  is_loading = true;
  CutsceneProtoScene& proto = GetCutsceneProto();
  const Places places = GetPlaces(proto, load_location);
  // Taken before CreateWorld sets world. On the very first load IsSameLocations is true, for there
  // is nothing to compare with, and only this flag gets the festival zones attached.
  const bool from_scratch = !world;
  const bool same_location = IsSameLocations(places);
  if (!same_location) {
    if (const Location* old = current_location()) G::self->festival_zones->DetachFromLocation(*old);
    for (const ProtoLocation* place : places) loading_location_ids.push_back(place->id);
    Dispose();
    co_await NextFrame{};
  }
  // Locations are left here only if the places are the same. The new world takes the objects over
  // by name, and taken_over keeps the old world at hand until the load ends, so that a Dispose in
  // between clears its objects, too.
  if (HasLocations()) taken_over = world;
  CreateWorld(proto);
  // The world must outlive its load, and Dispose may reset the member while this waits; the local
  // pointer keeps it alive.
  const std::shared_ptr<WorldScene> loaded = world;
  co_await loaded->LoadWorldAsync(proto, places);
  if (!same_location) SetLocationActive(true);  // the props are as the scene needs them
  Location* const shown = current_location();   // none when the world was disposed of meanwhile
  if (shown && (from_scratch || !same_location)) co_await G::self->festival_zones->AttachToLocation(shown, true);
  taken_over = nullptr;
  loading_location_ids.clear();
  is_loading = false;
}

void WorldSceneContext::CreateWorld(CutsceneProtoScene& new_scene) {
  if (world) world->SetupCharacterFromStates(character_states, false);
  world = CutsceneLoader::CreateWorld(conf, new_scene, character_states, cutscene_decor_states);
}

void WorldSceneContext::Dispose() {
  if (!world) return;
  if (IdleCameraControl* control = FindCameraControl()) control->SavePosition();
  // While a world loads, the player is still that of the one before, which is gone.
  if (cutscene_player) cutscene_player->Close(cutscene_player->scene.world == world.get());
  world->Dispose();
  if (const auto before = std::exchange(taken_over, nullptr)) before->Dispose();
  cutscene_player = nullptr;
  world = nullptr;
}

// A load that is under way ends first: the managers that it would go on with are about to go.
void WorldSceneContext::Reset() {
  loading.Cancel();
  // A cancelled load does not reach its own last lines, so its marks are removed here.
  loading_location_ids.clear();
  is_loading = false;
  Dispose();
  // Without this, a later request for the same scene would complete at once instead of loading it
  // anew.
  cutscene_id = 0;
}

void WorldSceneContext::CreatePlayer() {
  cutscene_player = CutsceneLoader::CreatePlayer(*world, {}, false);
}

void WorldSceneContext::RewindPlayer() {
  cutscene_player->Rewind(0);
}

void WorldSceneContext::SetupForIdleMode() {
  // A player that is closed already has nothing left to end, so a second call does nothing.
  if (cutscene_player->is_closed) return;
  cutscene_player->End();
  cutscene_player->HideDialogForce();
  cutscene_player->Close(false);
}

void WorldSceneContext::SetupForIdleModeInstant() {
  SetupForIdleMode();
  if (const IdleCameraControl* control = FindCameraControl())
    WorldScene::InitCameraSize(*world->camera_component, control->FocusTargetSize);
}

void WorldSceneContext::SetActive(bool active) {
  if (!HasLocations()) return;
  SetLocationActive(active);
  // Hiding hides all decor, but showing brings back only what its saved state calls active.
  for (const Ref<CutsceneDecor>& decor : world->decors)
    if (decor) decor->Owner().SetActive(active && cutscene_decor_states.IsActive(*decor));
}

void WorldSceneContext::SetLocationActive(bool active) {
  Location* const location = current_location();
  if (!location) return;
  is_active = active;
  // The sprites are recovered while the location may still be hidden, before it is shown.
  if (active) RecoverSprites(location->Owner());
  location->Owner().SetActive(active);
}

void WorldSceneContext::RecoverSprites(SceneObject& location) const {
  // A failure here is only logged, with the location and the game mode; the location is shown all
  // the same.
  try {
    MissingSpriteRecovery::RecoverMissingSprites(location);
  } catch (const std::exception& error) {
    const std::string what = Format("Failed to recover missing sprites ({0}), {1}: '{2}', ",
                                    {"SetActive", BareName(typeid(error)), error.what()});
    const std::string where = Format("current location: '{0}', game mode: '{1}'",
                                     {location.Name(), NameOf(G::self->game_loop->current_mode())});
    Log::ErrorRemote(what + where).Forget();
  }
}

void WorldSceneContext::EnableLocationRendering(bool enable) {
  if (world) world->camera_component->SetEnabled(enable);
}

void WorldSceneContext::HideCharacters(const CutsceneProtoScene& scene, bool for_bp) {
  world->HideIrrelevantCharacters(scene, for_bp);
}

void WorldSceneContext::HideCharactersAndDecor(const CutsceneProtoScene& scene) {
  HideCharacters(scene, true);
  world->HideIrrelevantDecor(scene);
}

void WorldSceneContext::ReturnCharactersAndDecor() {
  world->SetupCharacterFromStates(character_states, true);
  world->SetupCutsceneDecor(cutscene_decor_states);
}

bool WorldSceneContext::CutsceneDecoreWithoutCutscene(const CutsceneDecor& decor) const {
  return cutscene_decor_states.GetCutsceneId(decor) == 0;
}

void WorldSceneContext::RemoveCutesceneDecorWithoutCutscene() {
  // Empty references go as well, and are tested first because the second test dereferences them.
  std::erase_if(world->decors,
                [this](const Ref<CutsceneDecor>& decor) { return !decor || CutsceneDecoreWithoutCutscene(*decor); });
}

Location* WorldSceneContext::current_location() const {
  // Of several places the last is the current one: with A and B it is B. The result is null while
  // no location is loaded.
  return HasLocations() ? world->locations.back().Get() : nullptr;
}

bool WorldSceneContext::HasLocations() const {
  return world && world->IsLoaded();
}

// A scene without a place plays where the player is, or at home.
WorldSceneContext::Places WorldSceneContext::GetPlaces(const CutsceneProtoScene& scene, bool load_location) const {
  Places places;
  if (load_location) places = KnownRecords<ProtoLocation>(conf, scene.locations);
  // A place without prefabs has nothing to show, so it counts as no place and lets the fallbacks
  // below apply.
  std::erase_if(places, [](const ProtoLocation* place) { return place->prefabs.empty(); });
  // With load_location false the list is always empty here, so a loaded world keeps its places and
  // LoadWorldEx disposes of nothing.
  if (places.empty() && world)
    for (const Ref<Location>& location : world->locations) places.push_back(location->proto);
  if (places.empty()) places.push_back(&conf.Get<ProtoLocation>(std::uint32_t(EnumLocation::mansion)));
  return places;
}

bool WorldSceneContext::IsSameLocations(const Places& places) const {
  const auto is_listed = [&](const Ref<Location>& location) { return std::ranges::count(places, location->proto) > 0; };
  // Order does not matter: A, B matches B, A, but A alone does not match A, B. With no location
  // loaded the answer is true, as there is nothing to clear away.
  return !HasLocations() ||
         (world->locations.size() == places.size() && std::ranges::all_of(world->locations, is_listed));
}

float WorldSceneContext::GetLoadingProgress() const {
  if (!world) return 0;
  return HasLocations() ? 1 : world->GetLoadingProgress();
}

CutsceneProtoScene& WorldSceneContext::GetCutsceneProto() const {
  return conf.Get<CutsceneProtoScene>(cutscene_id);
}

SpriteAtlasCellar& WorldSceneContext::sprite_cellar() const {
  return AddComponentOnce<SpriteAtlasCellar>(G::self->Owner());
}

}  // namespace game
