/*
 * Frees the sprites of the current location and restores them later. UnloadLocation shelves them
 * in the sprite cellar and then unloads unused assets; ReloadLocation starts a routine that
 * fetches missing content, takes the sprites off the shelf and switches the world back on. The two
 * halves meet in the context's cellar, where the location's id is the key.
 */
#include "world/idle/location_textures_manager.h"

#include "assets/asset_loading.h"
#include "assets/assets.h"
#include "assets/sprite_atlas_cellar.h"
#include "common/g.h"
#include "core/time/profiling_timer.h"
#include "engine/base/numbers.h"
#include "net/content/dlc_dependencies.h"
#include "records/world/cutscenes.h"
#include "world/cutscenes/cutscene_decor.h"
#include "world/cutscenes/lasting_props.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"

namespace game {

void LocationTexturesManager::UnloadLocation() {
  G::self->idle_mode->ForceStopEventCutscene();
  ReleaseSprites();
  Assets::UnloadUnused(0, AssetUnloadMode::Everything);
}

void LocationTexturesManager::ReleaseSprites() {
  WorldSceneContext& context = *G::self->location_context;
  context.SetActive(false);
  const Location& location = *context.current_location();
  SpriteAtlasCellar& cellar = context.sprite_cellar();
  cellar.ShelvePrepare(location.proto->id);
  cellar.ShelveSprites(location.Owner());
  // Empty entries are skipped, and decor that outlives its scene keeps its sprites.
  for (const Ref<CutsceneDecor>& decor : context.world->decors)
    if (decor && !OutlivesItsScene(*decor->proto)) cellar.ShelveSprites(decor->Owner());
}

void LocationTexturesManager::ReloadLocation(std::uint32_t location_id, std::function<void()> before_loading) {
  // Keeping the routine lets IsReloadingLocation ask about it and the destructor stop it.
  reloading = G::self->StartRoutine(Reload(location_id, std::move(before_loading)));
}

// A coroutine that takes its arguments by value: they live in its frame and survive each
// suspension, even after the caller has returned.
Task<void> LocationTexturesManager::Reload(std::uint32_t location_id, std::function<void()> before_loading) {
  using Approach = AssetLoading::AtlasLateBindingApproach;
  if (DLCDependencies& content = *G::self->dlc_dependencies; !content.CheckEssentialsForLocReload()) {
    co_await content.SyncEssentialWithUI().ToItsEnd();
  }
  if (before_loading) before_loading();

  // Started after the content sync, so that waiting for a download does not count as loading time.
  const ProfilingTimer timer("Reloading world textures");
  WorldSceneContext& context = *G::self->location_context;
  AssetLoadingPerformance::HintBackground();
  Assets::loader().preferred_atlas_late_binding_approach = Approach::Sync;
  // The sprites return before the world is switched on, so it does not appear without them.
  context.sprite_cellar().RestoreSprites(location_id);
  context.SetActive(true);
  AssetLoadingPerformance::HintForeground();
  // Synchronous binding stays on for two more frames, which covers atlases requested just after
  // the activation.
  co_await NextFrame{};
  co_await NextFrame{};
  last_loading_time.Update(ToInt(timer.elapsed()));
  Assets::loader().preferred_atlas_late_binding_approach = Approach::Async;
}

}  // namespace game
