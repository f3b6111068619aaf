// EventSystem turns the pointer's movements into events for what lies under it. One of them runs at a time.
#pragma once

#include <deque>
#include <vector>

#include "engine/input/input.h"
#include "engine/input/pointer_events.h"
#include "engine/scene/component.h"

namespace engine {

class Canvas;

// A canvas takes the pointer only through a raycaster on its object; one that is off lets it through to what
// is below.
class Raycaster : public Component {
 public:
  static constexpr const char* NAME = "raycaster";
  static void Fields(auto&) {}
};

// ColliderRaycaster stands on a camera and lets the colliders that it sees take the pointer.
class ColliderRaycaster : public Component {
 public:
  static constexpr const char* NAME = "collider_raycaster";
  static void Fields(auto&) {}

  unsigned event_mask = ~0u;  // the layers, of those that the camera sees, that take the pointer
};

struct PointerHit {
  Ref<SceneObject> object;
  Ref<Camera> camera;
  Ref<Component> raycaster;
};

class EventSystem : public Component {
 public:
  static constexpr const char* NAME = "event_system";

  // The one that runs; the first to be enabled.
  static bool IsAnswering();  // what the player has just done
  static EventSystem* Current();

  // Raycast finds all objects that take the pointer at a point of the screen, topmost first.
  void Raycast(Vec2 screen, std::vector<PointerHit>& hits) const;
  // This Raycast looks through one canvas only.
  static void Raycast(const Raycaster& raycaster, Vec2 screen, std::vector<PointerHit>& hits);

  // Typed text and keys go to the selected object.
  SceneObject* Selected() const { return selected_.Get(); }
  void Select(SceneObject* object) { selected_ = object; }

  static void Fields(auto& field) { field("drag_threshold", &EventSystem::drag_threshold); }

  float drag_threshold = 5;  // pixels

  void OnEnabled() override;
  void OnDisabled() override;
  void Update() override;

 private:
  struct Pointer {
    PointerEvent event;
    Ref<SceneObject> entered, click_target, drag_target;
    bool is_down = false, may_click = false;
  };
  static void AddHits(const Raycaster& raycaster, const Canvas& canvas, Vec2 screen, std::vector<PointerHit>& hits);
  Pointer& PointerFor(int id);
  void Process(Pointer& pointer, Vec2 position, bool went_down, bool went_up, bool cancelled);
  void Press(Pointer& pointer);
  void Drag(Pointer& pointer);
  void Release(Pointer& pointer, bool cancelled);
  void MoveOver(Pointer& pointer, SceneObject* object);

  std::deque<Pointer> pointers_;
  std::vector<PointerHit> hits_;
  Ref<SceneObject> selected_;
  bool forgets_pointers_ = false;  // once no event uses them any more
};

}  // namespace engine
