// Tweens lead a scene object's values to a target over time. They run by themselves, several on one object if
// need be, whatever becomes of the code or component that started them.
//
//   Tweens::Get().MoveTo(icon, target, 0.5f, {.easing = Easing::QuadraticEaseOut, .then = [](auto icon) { ...
//   }});
//
// Nothing is written before the delay has passed. The last step writes the end exactly, then `then` is called
// once. If the object is destroyed on the way, the tween ends in its next step and calls `then` with a
// reference that is gone.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/base/easing.h"
#include "engine/scene/scene_object.h"

namespace engine {

struct TweenOptions {
  float delay = 0;
  Easing easing = Easing::QuarticEaseIn;
  std::function<void(Ref<SceneObject>)> then = {};
  int round_trips = 0;  // above 0: goes there and back that many times
};

enum class TweenEnd { Here, AtTarget, AtTargetWithCall };

class Tweens {
 public:
  static Tweens& Get();
  Tweens();
  ~Tweens();

  // The functions that start a tween answer its id, never 0. Targets are absolute.
  int MoveTo(SceneObject& object, Vec3 position, float duration, TweenOptions options = {});
  int MoveLocalTo(SceneObject& object, Vec3 position, float duration, TweenOptions options = {});
  int ScaleTo(SceneObject& object, Vec3 scale, float duration, TweenOptions options = {});
  int RotateTo(SceneObject& object, Vec3 degrees, float duration, TweenOptions options = {});  // the shorter way round
  // ColorTo changes the material that the first renderer on or below the object shows.
  int ColorTo(SceneObject& object, Color color, float duration, TweenOptions options = {});
  int Run(SceneObject& object, float duration, std::function<void(SceneObject&, float progress)> step,
          TweenOptions options = {});

  bool IsActive(int id) const { return Find(id) != nullptr; }
  bool IsAnyOn(const SceneObject& object) const;
  void Stop(int id, TweenEnd end = TweenEnd::Here);
  void StopAllOn(const SceneObject& object);

  void Step(float delta);  // once a frame, by the scene

 private:
  struct Tween {
    int id = 0;  // 0 once it has ended
    Ref<SceneObject> object;
    float elapsed = 0, duration = 0;
    TweenOptions options;
    std::function<void(SceneObject&, float)> step;

    float Length() const {
      return options.round_trips > 0 ? duration * 2 * static_cast<float>(options.round_trips) : duration;
    }
    void Write(float at);
    void End(bool calls);
  };
  Tween* Find(int id) const;

  std::vector<std::unique_ptr<Tween>> tweens_, ended_;  // ended ones are used again
  int last_id_ = 0;
};

// TweenTimeline is a sequence of steps with their own start and length, moved on by its owner.
class TweenTimeline {
 public:
  void Add(float start, float duration, Easing easing, std::function<void(float progress)> step);
  std::function<void()> then;  // once, when all are over

  void Tick(float delta);
  void Stop() { running_ = false; }
  bool IsRunning() const { return running_; }

 private:
  struct Part {
    float start, duration;
    Easing easing;
    std::function<void(float)> step;
    bool over = false;
  };
  std::vector<Part> parts_;
  float time_ = 0;
  bool running_ = true;
};

}  // namespace engine
