/*
 * Holds up loading until one chosen sprite of the location has its texture, looking again in each
 * frame. Real time limits the wait and also feeds the progress estimate, which therefore shows
 * time passed and not pictures loaded.
 */
#include "world/scene/atlas_binding_awaiter.h"

#include "common/object_tree.h"
#include "core/log.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/scene/scene.h"
#include "records/world/locations.h"
#include "world/locations/location.h"

namespace game {

Task<void> WorldScene::AtlasBindingAwaiter::AwaitEssential(Ref<Location> location) {
  done = false;
  start_time = Scenes::Get().clock.real_time;
  const std::string& path = location->proto->sprite_binding_indicator;
  const SceneObject* const indicator = FindChild(location->Owner(), path);
  if (!indicator) Log::Error(location->proto->strid + " has no sprite_binding_indicator at " + path);
  // With no indicator or no sprite renderer on it there is nothing to wait for, and a first wait
  // ends without a pause.
  if (const auto* renderer = indicator ? indicator->Get<SpriteRenderer>() : nullptr)
    reference_sprite = renderer->sprite;
  while (EssentialsArePending()) co_await NextFrame{};
  reference_sprite = nullptr;
  done = true;
}

bool WorldScene::AtlasBindingAwaiter::EssentialsArePending() const {
  // Past the limit the wait ends even if the texture has not come; the error is sent without
  // waiting for it.
  if (GetRunningTime() <= MAX_DURATION_SEC) return reference_sprite && !reference_sprite->HasTexture();
  Log::ErrorRemote("AtlasBindingAwaiter.AwaitEssential max time exceeded!").Forget();
  return false;
}

float WorldScene::AtlasBindingAwaiter::GetProgress() const {
  if (done) return 1;
  // After 2.5 seconds this is 2.5 / 5 * 0.99 = 0.495. From five seconds on it stays at 0.99 until
  // done makes it 1.
  return start_time <= 0 ? 0 : Clamp01(GetRunningTime() / ESTIMATED_DURATION_SEC) * 0.99f;
}

float WorldScene::AtlasBindingAwaiter::GetRunningTime() const {
  return float(Scenes::Get().clock.real_time - start_time);
}

}  // namespace game
