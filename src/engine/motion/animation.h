// AnimationClip leads values of the objects below an animated one through keys, and names events on the way.
// Pose is where an animated object's values are written. docs/layouts.md tells how clips are written.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/data.h"
#include "engine/base/easing.h"
#include "engine/base/math.h"
#include "engine/scene/object.h"
#include "engine/scene/scene_object.h"

namespace engine {

class ComponentField;

// AnimationListener is a component of an animated object that hears its animation events, in whatever order it joined.
class AnimationListener {
 public:
  virtual void OnAnimationEvent(const std::string& name) = 0;

 protected:
  ~AnimationListener() = default;
};

// QueueAnimationEvent tells an animated object's listeners of an event once all animations have run; the keeper owns
// the name.
void QueueAnimationEvent(SceneObject& object, std::shared_ptr<const void> keeper, const std::string& name);
// Events of one animator can be sent ahead of the others': those queued since the count was so many.
std::size_t QueuedAnimationEvents();
void SendAnimationEvents(std::size_t since = 0);

// AnimationTarget is what a track leads: a property of the object at a path below the animated one ("" is itself).
struct AnimationTarget {
  std::string path, property;
  bool operator==(const AnimationTarget&) const = default;
};

// AnimationValue has as many numbers as the property; rotations are quaternions. NaN leaves a number as it was
// authored.
using AnimationValue = std::array<float, 4>;

class AnimationClip final : public Object {
 public:
  struct Key {
    float time;
    AnimationValue value;
    Easing easing;  // on the way to this key
  };
  struct Track {
    AnimationTarget target;
    std::vector<Key> keys;  // at least one, by time
    bool turns = false;     // its keys are angles

    AnimationValue At(float time) const;
  };
  struct Event {
    float time;
    std::string name;
  };

  std::string name;
  float length = 0;  // seconds
  bool loops = false;
  std::vector<Track> tracks;
  std::vector<Event> events;  // by time

  // `Read` throws an Error that says what is wrong.
  static std::shared_ptr<const AnimationClip> Read(const Data& data, std::string name);
  // `Load` reads a file below content/animations/; it gives none if the file is absent or broken, which is reported
  // once.
  static std::shared_ptr<const AnimationClip> Load(std::string_view path);

  // EventsBetween calls for the events within (from, to]; a time below 0 as from takes those at 0 along.
  template <class Call>
  void EventsBetween(float from, float to, Call call) const {
    for (const Event& event : events)
      if (event.time > from && event.time <= to) call(event);
  }
};

class Pose {
 public:
  // `Add` gives the place of a target; equal targets have the same.
  int Add(const AnimationTarget& target);
  // Bind finds the targets and notes what they are now, as authored. Those that are missing are reported once and
  // skipped.
  void Bind(SceneObject& owner, const std::string& name);
  bool IsBound() const { return bound_; }
  void Unbind() { bound_ = false; }
  void Rebind(const CloneMap& map);  // in a copy: the authored values stay

  int Count() const { return static_cast<int>(slots_.size()); }
  const AnimationValue& Authored(int index) const { return slots_[Index(index)].authored; }
  const AnimationValue& Shown(int index) const { return slots_[Index(index)].shown; }
  void Write(int index, const AnimationValue& value);
  // Mix gives a value between two values of a target; rotations turn the shorter way.
  AnimationValue Mix(int index, const AnimationValue& from, const AnimationValue& to, float share) const;

 private:
  enum class Kind { Missing, Position, Offset, Rotation, Scale, Active, Field, Alpha };
  struct Slot {
    AnimationTarget target;
    Kind kind = Kind::Missing;
    Ref<SceneObject> object;
    Ref<Component> component;
    const ComponentField* field = nullptr;
    AnimationValue authored{}, shown{};
    AnimationValue base{};  // where offsets start
  };
  static std::size_t Index(int index) { return static_cast<std::size_t>(index); }
  static bool Find(SceneObject& owner, Slot& slot);
  static bool FindAlpha(Slot& slot);
  static bool FindField(Slot& slot, std::string_view component, std::string_view field);
  static AnimationValue Read(const Slot& slot);
  static void Set(Slot& slot, const AnimationValue& value);

  std::vector<Slot> slots_;
  bool bound_ = false;
};

}  // namespace engine
