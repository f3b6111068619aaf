/*
 * Animates a bird along a chain of curved paths inside a scrolling view. Follow and Fall share
 * nestling_current_path, the index of the next path to fly: the first moves it on by one, the
 * second sets it back to 0. While is_follow is false, PlaceBirds pins the bird to its path in
 * every frame; while it is true, the running flight moves it. Start has to come before either,
 * since it finds the shadow and the blackout that they trigger.
 */
#include "minievents/nestling/mesa_nestling_behaviour.h"

#include <algorithm>

#include "common/object_tree.h"
#include "engine/base/easing.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "ui/place.h"
#include "ui/sound/sound.h"

namespace game {
namespace {

constexpr float DEPTH_OF_FALL = 200;
constexpr const char* BIRD_AT_REST = "little_yellow_bird_idle";

void Trigger(SceneObject& object, const char* name) {
  AsComponent<Animator>(object).SetTrigger(name);
}

float EaseInOut(float elapsed, float duration) {
  return Ease(Easing::QuadraticEaseInOut, Clamp01(elapsed / duration));
}

Vec3 Middle(Vec3 a, Vec3 b) {
  return (a + b) * 0.5f;
}

}  // namespace

void MesaNestlingBehaviour::Start() {
  shadow = Place(Owner())["shadow"];
  blackout = Place(Owner())["blackout"];
  shadow->SetActive(true);
  Trigger(*shadow, "open");
}

void MesaNestlingBehaviour::Rebind(const CloneMap& copy) {
  // A copied scene must point at its own objects. The shadow and the blackout need no entry here,
  // as Start looks them up by name.
  for (Ref<SceneObject>* object : {&nestling, &veraz_nestling, &nest_front, &nest_front_in_scroll})
    *object = copy(*object);
  veraz_nestling_position = copy(veraz_nestling_position);
  nestling_fall = copy(nestling_fall);
  scroll_rect = copy(scroll_rect);
  for (Ref<MesaNestlingPath>& path : paths) path = copy(path);
}

// The tree moves below the birds, so they are put in their places anew in every frame.
void MesaNestlingBehaviour::PlaceBirds() {
  if (!is_follow) {
    // With 5 paths Last() is 4: index 2 gives the start of path 2, while index 5, home, gives the
    // end of path 4. The reset also readies the path for Follow, which does not rewind it itself.
    VisualPath& path = Path(std::min(nestling_current_path, Last())).visual_path();
    path.Reset();
    PlaceBird(*nestling, path, path.PointAlongPath(nestling_current_path > Last() ? 1 : 0));
  }
  PlaceBird(*veraz_nestling, *veraz_nestling_position, veraz_nestling_position->PointAlongPath(0));
  nest_front->transform.SetPosition(nest_front_in_scroll->transform.Position());
  if (!shadow) return;
  shadow->transform.SetPosition(nestling->transform.Position());
  shadow->SetActive(nestling_current_path < Last());
}

void MesaNestlingBehaviour::PlaceBird(SceneObject& bird, const VisualPath& path, Vec3 point) const {
  bird.transform.SetPosition(path.Owner().Parent()->transform.PointToWorld(point));
  bird.transform.SetRotation(path.Owner().transform.Rotation());
}

Task<void> MesaNestlingBehaviour::ScrollFocusOnProgress(float to, float duration) {
  const float from = scroll_rect->VerticalPosition();
  // Time is added before it is used, so the last pass is clamped to 1 and lands exactly on the
  // target: 0.49 + 0.02 over 0.5 counts as 1. A duration of 0 leaves the view where it is.
  for (float elapsed = 0; elapsed < duration; co_await NextFrame{}) {
    elapsed += Scenes::Get().clock.delta;
    scroll_rect->SetVerticalPosition(Lerp(from, to, EaseInOut(elapsed, duration)));
  }
}

void MesaNestlingBehaviour::Focus() {
  scroll_rect->SetVerticalPosition(Path(std::clamp(nestling_current_path - 1, 0, Last())).scroll_normalized_position);
}

Task<void> MesaNestlingBehaviour::NestlingFly(Ref<VisualPath> path) {
  while (path->GetNormalizedTime() < 1) {
    PlaceBird(*nestling, *path, path->Follow(Scenes::Get().clock.delta));
    co_await NextFrame{};
  }
}

Task<void> MesaNestlingBehaviour::NestlingRotate(Quat from, Quat to, float duration) {
  for (float elapsed = 0; elapsed < duration; co_await NextFrame{}) {
    elapsed += Scenes::Get().clock.delta;
    nestling->transform.SetRotation(Quat::Slerp(from, to, EaseInOut(elapsed, duration)));
  }
}

Task<void> MesaNestlingBehaviour::Follow() {
  if (nestling_current_path > Last()) co_return;
  MesaNestlingPath& path = Path(nestling_current_path);
  co_await ScrollFocusOnProgress(path.scroll_normalized_position, 0.5f);
  // Set only once the scroll is over: until then PlaceBirds has to keep the bird on its leaf while
  // the tree moves.
  is_follow = true;
  Trigger(*shadow, "close");
  Trigger(*nestling, "fly");
  Sound::PlayOnceAt("sound/ui/nestling/wings_flapping");
  co_await Seconds{0.25f};
  co_await NestlingFly(&path.visual_path());
  // The index still names the path just flown. With 5 paths the shadow reopens after path 2 but
  // not after path 3, which agrees with PlaceBirds hiding it from index 4 on.
  if (nestling_current_path < Last() - 1) Trigger(*shadow, "open");
  Trigger(*nestling, "landed");
  Sound::PlayOnceAt("sound/ui/nestling/landing1");
  co_await Seconds{0.22f};
  if (path.target_leaf) Trigger(*path.target_leaf, "jump");
  Sound::PlayOnceAt("sound/cutscene/nestling/chirps/chirp1");
  if (nestling_current_path < Last())
    co_await NestlingRotate(path.Owner().transform.Rotation(),
                            Path(nestling_current_path + 1).Owner().transform.Rotation(), 0.25f);
  while (!AsComponent<Animator>(*nestling).IsIn(BIRD_AT_REST)) co_await NextFrame{};
  // No await may come between these two lines: a frame that saw the flag cleared with the old
  // index would put the bird back at the start of the path it has just flown.
  is_follow = false;
  ++nestling_current_path;
}

Task<void> MesaNestlingBehaviour::Hug() {
  Trigger(*nestling, "hug");
  Sound::PlayOnceAt("sound/ui/nestling/landing_final");
  Trigger(*veraz_nestling, "hug");
  co_await Seconds{5.5f};
}

// BuildFall leads along the way that the bird was about to take, and down.
void MesaNestlingBehaviour::BuildFall() {
  const MesaNestlingPath& from = Path(std::min(nestling_current_path, Last()));
  auto curve = from.visual_path().path.curves.front();
  const auto was = curve;
  // The first two control points stay, so the fall sets out like the real flight. The end lies
  // halfway along and 200 lower: heights 0 and 100 give 50 - 200 = -150.
  curve.p2 = Middle(was.p1, was.p2) - Vec3{0, DEPTH_OF_FALL, 0};
  curve.p3 = Middle(was.p0, was.p3) - Vec3{0, DEPTH_OF_FALL, 0};
  nestling_fall->path.curves = {curve};
  nestling_fall->time_length = 0.5f;
  nestling_fall->Owner().transform.SetRotation(from.Owner().transform.Rotation());
  nestling_fall->UpdatePath();
  nestling_fall->Reset();
}

Task<void> MesaNestlingBehaviour::ShowBlackoutLater(float wait) {
  co_await Seconds{wait};
  blackout->SetActive(true);
  Trigger(*blackout, "open");
}

Task<void> MesaNestlingBehaviour::Fall() {
  if (nestling_current_path == 0) co_return;
  co_await ScrollFocusOnProgress(Path(std::min(nestling_current_path, Last())).scroll_normalized_position, 0.5f);
  co_await Seconds{0.2f};
  BuildFall();
  is_follow = true;
  Trigger(*shadow, "close");
  Trigger(*nestling, "fly");
  Sound::PlayOnceAt("sound/cutscene/nestling/chirps/chirp2");
  co_await Seconds{0.25f};
  // Started without an await, so that the blackout opens 0.4 seconds into the fall instead of
  // after it.
  StartRoutine(ShowBlackoutLater(0.4f));
  co_await NestlingFly(nestling_fall);
  co_await Seconds{0.25f};
  // The flag is still set, so the bird stays where it fell until PlaceBirds takes it to the first
  // path.
  nestling_current_path = 0;
  co_await NestlingRotate(nestling_fall->Owner().transform.Rotation(), Path(0).Owner().transform.Rotation(), 0.25f);
  co_await ScrollFocusOnProgress(Path(0).scroll_normalized_position, 0.5f);
  Trigger(*shadow, "open");
  Trigger(*nestling, "sad");
  co_await Seconds{0.3f};
  Trigger(*blackout, "close");
  is_follow = false;
  Sound::PlayOnceAt("sound/cutscene/drama_appear_sfx");
  co_await Seconds{2.5f};
  blackout->SetActive(false);
}

}  // namespace game
