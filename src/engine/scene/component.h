// Component is a part of a scene object that does something. A class gets just the frame calls that it
// overrides.
//
//   created     inside the attaching call, or at the first activation if the object is inactive then
//   enabled     every time it becomes active and enabled; disabled: every time it ceases to be
//   Start       once, before its first frame update, never inside attaching or activating; in attach order
//   Update      once a frame, in attach order; the other steps as scene.h lists them
//   destroyed   once, at the end of the frame in which it or its object was destroyed, if it was ever created
//
// A copy of an object copies its components by their copy constructor. A class without one is made anew and
// gets the fields that it declares (fields.h). Overridden hooks must be public: the engine asks for their
// presence when the component is attached. A hook that throws is reported through the log event; the others
// go on.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/scene/object.h"

namespace engine {

class Component;
class Routine;
class SceneObject;
class Transform;
template <class T>
class Task;
enum class Keep;

// ComponentType is what the engine knows of a component class; there is one for each, made by TypeOf<T>().
struct ComponentType {
  using Make = std::unique_ptr<Component>();
  using Copy = std::unique_ptr<Component>(const Component&);

  const char* name;  // as layouts write it; empty for classes that no layout names
  unsigned steps;    // FrameStep bits
  Make* make;        // none for classes without a plain constructor
  Copy* copy;        // none for classes that can't be copied
};

enum FrameStep : unsigned {
  STEP_START = 1,
  STEP_FIXED = 2,
  STEP_UPDATE = 4,
  STEP_ANIMATE = 8,
  STEP_LATE = 16,
  STEP_BEFORE_DRAW = 32,
  STEP_END_OF_FRAME = 64,
};

class Component : public Object {
 public:
  Component();
  Component(const Component& other);
  ~Component() override;

  SceneObject& Owner() const { return *owner_; }
  Transform& Placement() const;
  const ComponentType* Type() const { return type_; }

  bool IsEnabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  bool IsRunning() const { return running_; }  // enabled on an object that is active in the scene

  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}
  virtual void Start() {}
  virtual void FixedUpdate() {}
  virtual void Update() {}
  virtual void Animate() {}  // animators, clip players and particles
  virtual void LateUpdate() {}
  virtual void BeforeDraw() {}  // canvases and renderers bring themselves up to date
  virtual void EndOfFrame() {}
  virtual void OnPause() {}  // the whole program, when it goes to the background
  virtual void OnResume() {}
  virtual void OnQuit() {}
  virtual void OnParentChanged(Keep) {}  // the object's, also while it is inactive

  // Rebind is called after the object was cloned: references into the template become references into the copy.
  virtual void Rebind(const class CloneMap&) {}

  // StartRoutine runs up to the first wait at once, then on with the frames. The routine ends when this component is
  // destroyed or its object ceases to be active; what it throws goes to the log events.
  Routine StartRoutine(Task<void> steps);

 private:
  friend class SceneObject;
  friend class Scenes;

  void Refresh();  // runs the hooks that follow from its flags and its object's
  void StopRoutines();
  std::string Where(const char* step) const;
  void Call(void (Component::*hook)(), const char* name);  // what it throws goes to the log events

  SceneObject* owner_ = nullptr;
  const ComponentType* type_ = nullptr;
  std::vector<Routine> routines_;
  std::int64_t order_ = 0;  // of attaching
  unsigned listed_ = 0;     // FrameStep bits of the lists that hold it
  bool enabled_ = true;
  bool running_ = false;
  bool leaving_ = false;
  bool created_ = false;
  bool start_queued_ = false;
  bool started_ = false;
};

// NewComponent does without make_unique: a smart pointer's class for each of a thousand components would double the
// time of a build.
template <class T, class... Args>
std::unique_ptr<Component> NewComponent(const Args&... args) {
  return std::unique_ptr<Component>(new T(args...));
}

template <class T>
constexpr const char* NameOf() {
  if constexpr (requires { T::NAME; })
    return T::NAME;
  else
    return "";
}

// StepsOf finds the frame calls that a class overrides: a hook that it only inherits has Component's type.
template <class T>
constexpr unsigned StepsOf() {
  unsigned steps = 0;
  const auto add = [&steps]<class Mine>(FrameStep step, Mine) {
    if (!std::is_same_v<Mine, void (Component::*)()>) steps |= step;
  };
  add(STEP_START, &T::Start);
  add(STEP_FIXED, &T::FixedUpdate);
  add(STEP_UPDATE, &T::Update);
  add(STEP_ANIMATE, &T::Animate);
  add(STEP_LATE, &T::LateUpdate);
  add(STEP_BEFORE_DRAW, &T::BeforeDraw);
  add(STEP_END_OF_FRAME, &T::EndOfFrame);
  return steps;
}

template <class T>
constexpr ComponentType::Make* MakerOf() {
  if constexpr (std::is_default_constructible_v<T>)
    return [] { return NewComponent<T>(); };
  else
    return nullptr;
}

template <class T>
constexpr ComponentType::Copy* CopierOf() {
  if constexpr (std::is_copy_constructible_v<T>)
    return [](const Component& source) { return NewComponent<T>(static_cast<const T&>(source)); };
  else
    return nullptr;
}

template <class T>
const ComponentType& TypeOf() {
  static const ComponentType type{NameOf<T>(), StepsOf<T>(), MakerOf<T>(), CopierOf<T>()};
  return type;
}

}  // namespace engine
