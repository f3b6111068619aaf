/*
 * Builds each motion from a few tweens on the same object: one for the place, along a cubic curve
 * or a line, and others for size, turn or colour. Start points are read when a motion or a phase
 * begins. Motions in two legs either chain the second to the end of the first, as KillChip and
 * CollectItem do, or wait in a routine frame by frame, as PickupChip does so that it can be
 * interrupted. The completion callback hangs on one of the tweens or is called by the routine.
 */
#include "ui/motion/tween.h"

#include <utility>

#include "common/object_tree.h"
#include "engine/base/curve.h"
#include "engine/canvas/image.h"
#include "engine/drawing/renderer.h"
#include "engine/motion/tween.h"

namespace game {
namespace {

constexpr Vec3 UP{0, 1, 0}, DOWN{0, -1, 0}, RIGHT{1, 0, 0}, LEFT{-1, 0, 0};

struct Path {
  Vec3 p0, p1, p2, p3;
};

// QuarterSteps bulges by the offset on its way.
Path QuarterSteps(Vec3 from, Vec3 dst, Vec3 offset) {
  // The second inner point takes the offset twice. From x 0 to 4 with an offset of 2, step is 3
  // and the points are 0, 3, 6 and 4, so the curve swings past its end and comes back.
  const Vec3 step = (dst - from) * 0.25f + offset;
  return {from, from + step, from + step * 2, dst};
}

int Follow(SceneObject& object, const Path& path, float duration, Easing easing, Tween::OnComplete then = {}) {
  // The path is copied and each place is worked out from it alone, so whatever else moves the
  // object meanwhile is overwritten.
  const auto step = [path](SceneObject& o, float progress) {
    o.transform.SetPosition(CubicBezier(path.p0, path.p1, path.p2, path.p3, progress));
  };
  return Tweens::Get().Run(object, duration, step, {.easing = easing, .then = std::move(then)});
}

void FadeImage(SceneObject& object, Ref<Image> image, float duration, float delay, Easing easing, bool appears) {
  // The colour is the one at the time of the call, and its alpha is replaced: the fade runs
  // between 0 and 1 whatever the image had. The image is checked in each step because it may go
  // before its object does.
  const auto step = [image, color = image->color, appears](SceneObject&, float progress) {
    if (image) image->color = color.WithAlpha(appears ? progress : 1 - progress);
  };
  Tweens::Get().Run(object, duration, step, {.delay = delay, .easing = easing});
}

}  // namespace

void Tween::Pickup(SceneObject& object, Vec3 dst, float duration, OnComplete onComplete, PickupLooks looks) {
  Tweens& tweens = Tweens::Get();
  Follow(object, QuarterSteps(object.transform.Position(), dst, looks.curvature), duration, Easing::QuadraticEaseInOut);
  if (const Ref<Image> image = object.Get<Image>()) {
    if (looks.fade_duration_in > 0) FadeImage(object, image, looks.fade_duration_in, 0, Easing::QuadraticEaseIn, true);
    // The delay makes the fade end together with the flight: 0.2 s out of 0.5 s begins after 0.3
    // s.
    if (looks.fade_duration_out > 0)
      FadeImage(object, image, looks.fade_duration_out, duration - looks.fade_duration_out, Easing::QuadraticEaseOut,
                false);
  }
  // The turn carries onComplete; it lasts as long as the flight, so the object has arrived by
  // then.
  tweens.RotateTo(object, {0, 0, looks.rotationZ}, duration,
                  {.easing = Easing::QuadraticEaseOut, .then = std::move(onComplete)});
  if (looks.scale >= 0) tweens.ScaleTo(object, Vec3::One() * looks.scale, duration);
}

Task<void> Tween::RoutinePickup(Ref<SceneObject> origin, Ref<SceneObject> dst, float duration, PickupLooks looks,
                                bool hide_origin) {
  // Only the copy flies; the origin stays in its place and, if hidden, is not shown again here.
  const Ref<SceneObject> icon = &CloneTpl(*origin);
  if (hide_origin) origin->SetActive(false);
  Pickup(*icon, dst->transform.Position(), duration, {}, looks);
  co_await Seconds{duration};
  // The copy may have been destroyed during the wait.
  if (icon) icon->Destroy();
}

void Tween::PickupM3Marker(SceneObject& object, float duration) {
  const Vec3 pos = object.transform.Position();
  // The marker dips, leans to the right and ends two units above its start.
  Follow(object, {pos, pos + DOWN * 0.5f, pos + RIGHT * 0.25f, pos + UP * 2}, duration, Easing::QuadraticEaseIn);
  Tweens::Get().ScaleTo(object, Vec3::One() * 2, duration, {.easing = Easing::Linear});
  Renderer* renderer = object.GetInChildren<Renderer>();
  // Without a renderer the marker still moves and grows, but nothing fades.
  if (!renderer) return;
  const Color clear = renderer->SharedMaterial().GetColor().WithAlpha(0);
  // The first half is seen in full, and the fade takes the second.
  Tweens::Get().ColorTo(renderer->Owner(), clear, duration * 0.5f,
                        {.delay = duration * 0.5f, .easing = Easing::Linear});
}

// The parameters are taken by value because the routine goes on after its caller's arguments are
// gone.
Task<void> Tween::PickupChip(Ref<SceneObject> object, Vec3 dst, std::function<bool()> is_interrupted_cb, float duration,
                             float scale, float curvature, OnComplete onComplete) {
  Tweens& tweens = Tweens::Get();
  const float hop = duration * 0.5f;
  Vec3 pos = object->transform.Position();
  const int rise = Follow(*object, {pos, pos + DOWN, pos + RIGHT * 0.5f, pos + UP}, hop, Easing::QuadraticEaseIn);
  while (tweens.IsActive(rise)) {
    if (is_interrupted_cb()) {
      // The chip is put at the end of the hop, one unit above its start, and the flight never
      // begins.
      tweens.Stop(rise, TweenEnd::AtTarget);
      co_return;
    }
    co_await NextFrame{};
  }
  // The chip may have been destroyed during the hop, and the flight needs its position.
  if (!object) co_return;

  // The flight starts from where the hop has ended, not from the first position.
  pos = object->transform.Position();
  const int flight =
      Follow(*object, QuarterSteps(pos, dst, {0, curvature, 0}), duration - hop, Easing::QuadraticEaseOut);
  const int growth = tweens.ScaleTo(*object, Vec3::One() * scale, duration - hop, {.easing = Easing::QuadraticEaseOut});
  while (tweens.IsActive(flight)) {
    if (is_interrupted_cb()) {
      tweens.Stop(flight, TweenEnd::AtTarget);
      // The growth must be stopped as well, or the chip would go on changing size after its jump.
      tweens.Stop(growth, TweenEnd::AtTarget);
      co_return;
    }
    co_await NextFrame{};
  }
  // Only a flight that was not interrupted gets here.
  if (onComplete) onComplete(object);
}

void Tween::SpawnChip(SceneObject& object, Vec3 dst, float duration, Vec3 scale, bool inverse_spawn_direction,
                      OnComplete onComplete) {
  const Vec3 pos = object.transform.Position();
  const Vec3 side = inverse_spawn_direction ? LEFT : RIGHT;
  // The curve drops first, swings to the chosen side and then makes for the target.
  Follow(object, {pos, pos + DOWN, pos + side, dst}, duration, Easing::QuadraticEaseInOut, std::move(onComplete));
  Tweens::Get().ScaleTo(object, scale, duration, {.easing = Easing::QuadraticEaseInOut});
}

void Tween::PickupReward(SceneObject& object, Vec3 dst, float curvature, float duration, Vec3 scale,
                         OnComplete onComplete) {
  // The curvature bends this flight sideways, where that of PickupChip bends it upwards.
  Follow(object, QuarterSteps(object.transform.Position(), dst, {curvature, 0, 0}), duration,
         Easing::QuadraticEaseInOut, std::move(onComplete));
  Tweens::Get().ScaleTo(object, scale, duration, {.easing = Easing::QuadraticEaseOut});
}

void Tween::LinearFlight(SceneObject& object, Vec3 dst, float duration, float scale, OnComplete onComplete) {
  Tweens::Get().MoveTo(object, dst, duration, {.then = std::move(onComplete)});
  Tweens::Get().ScaleTo(object, Vec3::One() * scale, duration, {.easing = Easing::QuadraticEaseInOut});
}

void Tween::KillChip(SceneObject& object, Vec3 dst, float duration, Vec3 scale, OnComplete onComplete) {
  const auto fly = [dst, duration, scale, onComplete = std::move(onComplete)](Ref<SceneObject> chip) {
    // If the chip went during the rise there is no second leg to report it, so the callback is
    // called here.
    if (!chip) {
      if (onComplete) onComplete(chip);
      return;
    }
    Tweens::Get().MoveTo(*chip, dst, duration * 0.6f, {.then = onComplete});
    // The size starts to change with the second leg but takes the whole duration: of 0.5 s, the
    // chip arrives at 0.5 s and its size settles at 0.7 s.
    Tweens::Get().ScaleTo(*chip, scale, duration, {.easing = Easing::QuadraticEaseInOut});
  };
  Tweens::Get().MoveTo(object, object.transform.Position() + UP, duration * 0.4f, {.then = fly});
}

void Tween::CollectItem(Ref<SceneObject> object, Vec3 dst, float duration, Vec3 scale, OnComplete onComplete,
                        float amplitude) {
  const auto fly = [dst, duration, scale, onComplete](Ref<SceneObject> item) {
    if (!item) {
      if (onComplete) onComplete(item);
      return;
    }
    // The legs take 0.3 and 0.7 of the duration, and onComplete comes on arrival, while the size
    // goes on changing for another 0.3 of it.
    Tweens::Get().MoveTo(*item, dst, duration * 0.7f, {.easing = Easing::QuadraticEaseInOut, .then = onComplete});
    Tweens::Get().ScaleTo(*item, scale, duration, {.easing = Easing::QuadraticEaseInOut});
  };
  // No item is treated like one lost on the way: the callback is called before this returns.
  if (!object) return fly(nullptr);
  Tweens::Get().MoveTo(*object, object->transform.Position() + UP * amplitude, duration * 0.3f, {.then = fly});
}

void Tween::ScrollTo(ScrollView& scroll_rect, Vec2 pos, float tween_time, std::function<void()> on_complete) {
  // The tween belongs to the object, so the view is held by a reference that can be checked, in
  // case the component goes first.
  const auto step = [view = Ref(&scroll_rect), from = scroll_rect.NormalizedPosition(), pos](SceneObject&,
                                                                                             float progress) {
    if (view) view->SetNormalizedPosition(from + (pos - from) * progress);
  };
  const auto then = [on_complete = std::move(on_complete)](Ref<SceneObject>) {
    if (on_complete) on_complete();
  };
  Tweens::Get().Run(scroll_rect.Owner(), tween_time, step, {.easing = Easing::QuadraticEaseOut, .then = then});
}

}  // namespace game
