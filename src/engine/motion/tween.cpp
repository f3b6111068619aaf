/*
 * Changes values of scene objects a little each frame until they reach a target. The starting
 * functions read the present value, wrap it with the target in a step function and hand that to
 * Run; Step then advances every tween, which writes through Write and finishes through End. An id
 * of 0 marks a tween as ended wherever that happens, and only Step takes it out of the list and
 * lays it by for Run to use again. TweenTimeline stands apart: it keeps its own clock and moves
 * only when its owner calls Tick.
 */
#include "engine/motion/tween.h"

#include <algorithm>
#include <cmath>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/drawing/renderer.h"

namespace engine {
namespace {

// Set by the constructor and cleared by the destructor, so there should be one Tweens at a time.
Tweens* running = nullptr;

// `Between` doesn't clamp, since easings overshoot, and is exact at both ends.
Vec3 Between(Vec3 from, Vec3 to, float progress) {
  // Rounding can make from + (to - from) miss the target, hence the case for 1.
  return progress == 1 ? to : from + (to - from) * progress;
}

// The result lies between -180 and 180: from 0 to 350 it is -10, from 350 to 10 it is 20.
float ShorterWay(float from, float to) {
  return std::remainder(to - from, 360.0f);
}

}  // namespace

Tweens& Tweens::Get() {
  if (!running) throw Error("No scenes are running");
  return *running;
}

Tweens::Tweens() {
  running = this;
}
Tweens::~Tweens() {
  running = nullptr;
}

int Tweens::Run(SceneObject& object, float duration, std::function<void(SceneObject&, float)> step,
                TweenOptions options) {
  std::unique_ptr<Tween> tween;
  if (ended_.empty()) {
    tween = std::make_unique<Tween>();
  } else {
    tween = std::move(ended_.back());
    ended_.pop_back();
  }
  tween->id = ++last_id_;
  tween->object = &object;
  // A negative time counts the delay down. It must be read before the options are moved away
  // below.
  tween->elapsed = -options.delay;
  tween->duration = std::max(duration, 0.0f);
  tween->options = std::move(options);
  tween->step = std::move(step);
  tweens_.push_back(std::move(tween));
  return last_id_;
}

int Tweens::MoveTo(SceneObject& object, Vec3 position, float duration, TweenOptions options) {
  // The start is read now and not after the delay, so whatever moves the object in between is
  // overwritten by the first step.
  const auto step = [from = object.transform.Position(), position](SceneObject& o, float progress) {
    o.transform.SetPosition(Between(from, position, progress));
  };
  return Run(object, duration, step, std::move(options));
}

int Tweens::MoveLocalTo(SceneObject& object, Vec3 position, float duration, TweenOptions options) {
  const auto step = [from = object.transform.LocalPosition(), position](SceneObject& o, float progress) {
    o.transform.SetLocalPosition(Between(from, position, progress));
  };
  return Run(object, duration, step, std::move(options));
}

int Tweens::ScaleTo(SceneObject& object, Vec3 scale, float duration, TweenOptions options) {
  const auto step = [from = object.transform.LocalScale(), scale](SceneObject& o, float progress) {
    o.transform.SetLocalScale(Between(from, scale, progress));
  };
  return Run(object, duration, step, std::move(options));
}

int Tweens::RotateTo(SceneObject& object, Vec3 degrees, float duration, TweenOptions options) {
  const Vec3 from = object.transform.Euler();
  const Vec3 turn{ShorterWay(from.x, degrees.x), ShorterWay(from.y, degrees.y), ShorterWay(from.z, degrees.z)};
  const auto step = [from, turn, degrees](SceneObject& o, float progress) {
    // The last step writes the degrees that were asked for: from 0 to 350 the turn ends at -10,
    // the same angle by another number.
    o.transform.SetEuler(progress == 1 ? degrees : from + turn * progress);
  };
  return Run(object, duration, step, std::move(options));
}

int Tweens::ColorTo(SceneObject& object, Color color, float duration, TweenOptions options) {
  // The renderer is looked up once. If there is none, or it goes on the way, nothing is written
  // but the tween still runs its time and calls `then`.
  const Ref<Renderer> renderer = object.GetInChildren<Renderer>(Search::AlsoInactive);
  const Color from = renderer ? renderer->SharedMaterial().GetColor() : Color();
  const auto step = [renderer, from, color](SceneObject&, float progress) {
    const auto mix = [progress](float a, float b) { return progress == 1 ? b : a + (b - a) * progress; };
    if (renderer)
      renderer->OwnMaterial().SetColor(
          "_Color", {mix(from.r, color.r), mix(from.g, color.g), mix(from.b, color.b), mix(from.a, color.a)});
  };
  return Run(object, duration, step, std::move(options));
}

bool Tweens::IsAnyOn(const SceneObject& object) const {
  // Ended tweens stay in the list until the next Step, so the id has to be checked as well.
  return std::any_of(tweens_.begin(), tweens_.end(), [&](const auto& t) { return t->id && t->object == &object; });
}

Tweens::Tween* Tweens::Find(int id) const {
  for (const auto& tween : tweens_)
    if (tween->id == id && id != 0) return tween.get();
  return nullptr;
}

void Tweens::Stop(int id, TweenEnd end) {
  Tween* tween = Find(id);
  if (!tween) return;
  // With round trips the full length leads back to the start, so that is what gets written here. A
  // delay that is still running is skipped.
  if (end != TweenEnd::Here) tween->Write(tween->Length());
  tween->End(end == TweenEnd::AtTargetWithCall);
}

void Tweens::StopAllOn(const SceneObject& object) {
  // Only the id is cleared, since the step function may be the very one that is calling; Step
  // releases it later.
  for (const auto& tween : tweens_)
    if (tween->object == &object) tween->id = 0;
}

// Callbacks may start and stop tweens; new ones take their first step in the next frame.
void Tweens::Step(float delta) {
  // Tweens that callbacks add land behind this count. The index holds when the vector grows, and
  // so does the reference below, as each tween has its own place in memory.
  const std::size_t count = tweens_.size();
  for (std::size_t i = 0; i < count; ++i) {
    Tween& tween = *tweens_[i];
    if (tween.id == 0) continue;
    const float length = tween.Length();
    tween.elapsed = std::min(tween.elapsed + delta, length);
    // Nothing is written at exactly 0 unless the tween has no length. A gone object passes here
    // even during the delay, so that End comes at once.
    if (tween.object && (tween.elapsed < 0 || (tween.elapsed == 0 && length > 0))) continue;
    if (tween.object) tween.Write(tween.elapsed);
    if (!tween.object || tween.elapsed >= length) tween.End(true);
  }
  std::size_t kept = 0;
  for (auto& tween : tweens_) {
    if (tween->id != 0) {
      // Living tweens move to the front in their order. The ended ones gather behind them, emptied
      // so that what their functions captured isn't held while they wait.
      std::swap(tweens_[kept++], tween);
      continue;
    }
    tween->step = nullptr;
    tween->options = {};
  }
  std::move(tweens_.begin() + static_cast<std::ptrdiff_t>(kept), tweens_.end(), std::back_inserter(ended_));
  tweens_.resize(kept);
}

void Tweens::Tween::Write(float at) {
  float share = duration > 0 ? at / duration : 1;
  if (options.round_trips > 0) {
    // With a duration of 0.25, a time of 0.375 gives 1.5 and so 0.5 on the way back; 0.5 gives 2,
    // which becomes 0, the start.
    share = duration > 0 ? std::fmod(share, 2.0f) : 0;
    if (share > 1) share = 2 - share;
  }
  const AtWork author(object.Get());
  try {
    if (object) step(*object, Ease(options.easing, share));
  } catch (...) {
    ReportFailure(object.Get(), std::current_exception(), "a tween");
  }
}

void Tweens::Tween::End(bool calls) {
  if (id == 0) return;  // its own last step stopped it
  // Cleared before the call, so that `then` finds this tween ended and cannot end it a second
  // time.
  id = 0;
  if (!calls || !options.then) return;
  const AtWork author(object.Get());
  try {
    options.then(object);
  } catch (...) {
    ReportFailure(object.Get(), std::current_exception(), "the end of a tween");
  }
}

void TweenTimeline::Add(float start, float duration, Easing easing, std::function<void(float)> step) {
  parts_.push_back({start, duration, easing, std::move(step)});
}

void TweenTimeline::Tick(float delta) {
  if (!running_) return;
  time_ += delta;
  bool over = true;
  for (std::size_t i = 0; i < parts_.size() && running_; ++i) {
    Part& part = parts_[i];
    if (!part.over && time_ >= part.start) {
      // A part that one long tick passes over entirely still gets its last step, at its full
      // duration.
      const float elapsed = std::min(time_ - part.start, part.duration);
      part.over = elapsed >= part.duration;
      part.step(Ease(part.easing, elapsed, part.duration));
    }
    over &= part.over;
  }
  // A step that called Stop keeps `then` from being called. Without any parts the first Tick is
  // the end.
  if (!running_ || !over) return;
  running_ = false;
  if (then) then();
}

}  // namespace engine
