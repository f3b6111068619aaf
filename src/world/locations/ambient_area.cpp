/*
 * Turns the box colliders of an object into world bounds once, then sets the volume of a looping
 * sound each frame by the listener's distance from the nearest box. LateUpdate either plays or
 * stops, and snd records whether this area has a source of its own.
 */
#include "world/locations/ambient_area.h"

#include "common/g.h"
#include "common/game_loop.h"
#include "engine/input/collider_2d.h"
#include "ui/sound/sound.h"
#include "world/camera/game_camera.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

Vec3 Magnitudes(Vec3 v) {
  return {std::abs(v.x), std::abs(v.y), std::abs(v.z)};
}

}  // namespace

float AmbientArea::Box::DistanceTo(Vec3 point) const {
  // Per axis, how far the point lies outside of the box; negative means within. With a half size
  // of 2 on each axis, a point at (5, 1, 0) from the middle gives (3, -1, -2), so the distance is
  // 3. Inside it is 0.
  const Vec3 beyond = Magnitudes(point - middle) - half_size;
  return Vec3{std::max(beyond.x, 0.0f), std::max(beyond.y, 0.0f), std::max(beyond.z, 0.0f)}.Length();
}

void AmbientArea::Start() {
  guard = &GameCamera::FindListener();
  for (BoxCollider2D* collider : GetComponentsRecursive<BoxCollider2D>(Owner())) {
    const Rect local = collider->LocalBounds();
    const Affine& to_world = collider->Placement().ToWorld();
    // Adds up the extents of both turned sides, which gives the upright box around the collider.
    // One of 4 by 2, turned by 90 degrees about x, measures (4, 0, 2). The bounds are taken once,
    // so they don't follow a collider that moves later.
    const Vec3 size = Magnitudes(to_world.x * local.width) + Magnitudes(to_world.y * local.height);
    all_bounds.push_back({to_world.Point(local.Center()), size / 2});
    collider->SetEnabled(false);
  }
}

void AmbientArea::LateUpdate() {
  if (!G::InGame() || !guard) return;
  if (MayPlay())
    Play(VolumeAt(guard->Placement().Position()));
  else
    StopPlay();
}

bool AmbientArea::MayPlay() {
  const GameMode mode = G::self->game_loop->current_mode();
  if (mode == GameMode::TitleScreen || mode == GameMode::M3) return false;
  return Sound::enable_sfx && !G::self->location_context->IsLoading();
}

float AmbientArea::VolumeAt(Vec3 listener) const {
  float volume = 0;
  // The loudest box wins; volumes are not added. With a max_length of 3, a distance of 1.5 gives
  // 0.5, and beyond 3 the negative result loses to the initial 0.
  for (const Box& box : all_bounds) volume = std::max(volume, 1 - box.DistanceTo(listener) / max_length);
  return volume;
}

// Other areas may play the same sound, so each keeps its own source.
void AmbientArea::Play(float volume) {
  if (!snd && Sound::PlayAmbientMusic(prefab)) {
    Sound::ActiveSound& started = *Sound::GetActiveSound(prefab);
    snd = started.aus;
    loudest = started.max_volume;
    started.on_stop = [area = Ref<AmbientArea>(this), source = snd] {
      // The area may be gone, or may already play a newer source, when the old one stops. Only the
      // source that is still its own is cleared.
      if (area && area->snd == source) area->snd = nullptr;
    };
  }
  if (snd) snd->SetVolume(Clamp01(volume) * loudest);
}

void AmbientArea::StopPlay() {
  // LateUpdate comes here each frame while nothing may play; the exchange lets the fade start only
  // once.
  if (std::exchange(snd, nullptr)) Sound::StopFadeOut(prefab, 0.5f);
}

}  // namespace game
