/*
 * Turns touches and the mouse into pointer events for scene objects. Each frame Update hands every
 * touch, or the mouse if there is none, to Process, which casts into the scene and then runs
 * hover, press, drag and release in that order on the pointer's record. Raycast lists canvas hits
 * before colliders, and the first hit is the one that counts. Events go to the nearest object at
 * or above the hit with a running handler of the right kind. The enabled systems share one list,
 * and just its first member works.
 */
#include "engine/input/event_system.h"

#include <algorithm>
#include <utility>

#include "engine/base/log.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/graphic.h"
#include "engine/device/stage.h"
#include "engine/drawing/camera.h"
#include "engine/input/clicks.h"
#include "engine/input/collider_2d.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

constexpr int MOUSE = -1;

std::vector<EventSystem*>& Enabled() {
  static std::vector<EventSystem*> systems;
  return systems;
}

// HandlerAbove finds the nearest object at or above this one that handles such events.
template <class Handler>
SceneObject* HandlerAbove(SceneObject* object) {
  // Components that aren't running are passed over, so an object whose handlers are all stopped
  // lets the event go on to its parent.
  for (; object; object = object->Parent())
    for (const auto& component : object->Components())
      if (component->IsRunning() && dynamic_cast<Handler*>(component.get())) return object;
  return nullptr;
}

int answers = 0;
// Counts the hooks being run, nested ones included. The destructor lowers the count even when a
// handler throws, so IsAnswering can't get stuck on true.
struct Answering {
  Answering() { ++answers; }
  ~Answering() { --answers; }
};

template <class Handler>
void Tell(SceneObject* object, void (Handler::*hook)(PointerEvent&), PointerEvent& event) {
  if (!object) return;
  const auto& components = object->Components();
  // A hook may add components to its own object. An index and a fresh size() on each turn cope
  // with that, where iterators could become invalid.
  for (std::size_t i = 0; i < components.size(); ++i) {
    auto* handler = components[i]->IsRunning() ? dynamic_cast<Handler*>(components[i].get()) : nullptr;
    if (!handler) continue;
    const AtWork author(components[i].get());
    const Answering answering;
    // An exception is caught for each handler and passed to ReportFailure along with the object's
    // path.
    try {
      (handler->*hook)(event);
    } catch (...) {
      ReportFailure(object, std::current_exception(), "Pointer event of " + object->Path());
    }
  }
}

template <class Handler>
SceneObject* TellAbove(SceneObject* object, void (Handler::*hook)(PointerEvent&), PointerEvent& event) {
  SceneObject* handler = HandlerAbove<Handler>(object);
  Tell(handler, hook, event);
  return handler;
}

}  // namespace

bool EventSystem::IsAnswering() {
  return answers > 0;
}

EventSystem* EventSystem::Current() {
  return Enabled().empty() ? nullptr : Enabled().front();
}

void EventSystem::OnEnabled() {
  Enabled().push_back(this);
}

// The pointers are only marked here. A handler may disable the system while Process still holds a
// reference to one of them, so Update clears them at its next turn.
void EventSystem::OnDisabled() {
  std::erase(Enabled(), this);
  forgets_pointers_ = true;
}

// Hits are added in order of precedence: canvases first, then the colliders seen by each camera.
// Cameras that draw into a target are left out, since their picture isn't at this place on the
// screen.
void EventSystem::Raycast(Vec2 screen, std::vector<PointerHit>& hits) const {
  hits.clear();
  static std::vector<Canvas*> canvases;
  Stage::Get().CollectCanvases(canvases);
  for (const Canvas* canvas : canvases)
    if (const Raycaster* raycaster = canvas->Owner().Get<Raycaster>()) AddHits(*raycaster, *canvas, screen, hits);

  static std::vector<const ColliderRaycaster*> eyes;
  eyes.clear();
  for (const Camera* camera : Stage::Get().cameras)
    if (const auto* eye = camera->Owner().Get<ColliderRaycaster>(); eye && eye->IsRunning() && !camera->target)
      eyes.push_back(eye);
  // The camera with the greater depth comes first, so its colliders win.
  std::sort(eyes.begin(), eyes.end(), [](const auto* a, const auto* b) {
    return a->Owner().template Get<Camera>()->depth > b->Owner().template Get<Camera>()->depth;
  });
  static std::vector<Collider2D*> colliders;
  for (const ColliderRaycaster* eye : eyes) {
    Camera* camera = eye->Owner().Get<Camera>();
    if (!camera->PixelRect().Contains(screen)) continue;
    // A collider's layer must be in both masks: 6 and 3 leave 2, which is layer 1 alone.
    Collider2D::FindAll(camera->ScreenToWorld({screen.x, screen.y, 0}), camera->Placement().Forward(), colliders,
                        camera->layer_mask & eye->event_mask);
    for (const Collider2D* collider : colliders)
      hits.push_back({&collider->Owner(), camera, const_cast<ColliderRaycaster*>(eye)});
  }
}

void EventSystem::Raycast(const Raycaster& raycaster, Vec2 screen, std::vector<PointerHit>& hits) {
  hits.clear();
  if (const Canvas* canvas = raycaster.Owner().GetInParents<Canvas>()) AddHits(raycaster, *canvas, screen, hits);
}

// Adds to the list without clearing it, so that Raycast can gather several canvases; both Raycast
// methods clear it first.
void EventSystem::AddHits(const Raycaster& raycaster, const Canvas& canvas, Vec2 screen,
                          std::vector<PointerHit>& hits) {
  Camera* camera = canvas.GetCamera();
  if (!raycaster.IsRunning() || !canvas.IsRunning() || !camera || camera->target) return;
  static std::vector<Graphic*> graphics;
  canvas.CollectHits(screen, graphics);
  for (const Graphic* graphic : graphics)
    hits.push_back({&graphic->Owner(), camera, const_cast<Raycaster*>(&raycaster)});
}

void EventSystem::Update() {
  if (Current() != this) return;
  // exchange reads the mark and takes it back in one step, so the records are dropped once.
  if (std::exchange(forgets_pointers_, false)) pointers_.clear();
  const Input& input = Input::Get();
  // A cancelled touch counts as gone up as well, so it still passes through Release, but without a
  // click or a drop.
  for (const Touch& touch : input.Touches())
    Process(PointerFor(touch.id), touch.position, touch.phase == TouchPhase::Began,
            touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled,
            touch.phase == TouchPhase::Cancelled);
  if (input.Touches().empty())
    Process(PointerFor(MOUSE), input.PointerPosition(), input.ButtonWentDown(), input.ButtonWentUp(), false);
}

// A record stays after its touch has ended and is used again when the same id returns.
EventSystem::Pointer& EventSystem::PointerFor(int id) {
  for (Pointer& pointer : pointers_)
    if (pointer.event.pointer == id) return pointer;
  pointers_.emplace_back().event.pointer = id;
  return pointers_.back();
}

// The order matters. Press sets is_down, so a press and a release in the same frame both take
// effect, and Drag runs before Release so that the last movement isn't lost.
void EventSystem::Process(Pointer& pointer, Vec2 position, bool went_down, bool went_up, bool cancelled) {
  PointerEvent& event = pointer.event;
  const Vec2 wheel = Input::Get().Wheel();
  // A mouse that rests meets what comes to lie below it only when it moves.
  const bool rests = !went_down && !went_up && !pointer.is_down && position == event.position && wheel == Vec2();
  if (rests) return;
  // A new touch has no way behind it. If the last one ended at (10, 10) and this one lands at
  // (300, 200), the delta is 0 and not (290, 190).
  event.delta = went_down ? Vec2{} : position - event.position;
  event.position = position;
  event.scroll = wheel;
  Raycast(position, hits_);
  event.hit = hits_.empty() ? nullptr : hits_.front().object;
  event.camera = hits_.empty() ? nullptr : hits_.front().camera;
  MoveOver(pointer, HandlerAbove<PointerEnterHandler>(event.hit.Get()));
  if (went_down) Press(pointer);
  if (pointer.is_down) Drag(pointer);
  // A release without a known press, as after the records were cleared, is passed over.
  if (went_up && pointer.is_down) Release(pointer, cancelled);
  // A lifted finger is over nothing, while the mouse keeps its place and what it has entered.
  if (went_up && event.pointer != MOUSE) MoveOver(pointer, nullptr);
  if (event.scroll.x != 0 || event.scroll.y != 0) TellAbove(event.hit.Get(), &ScrollHandler::OnScroll, event);
}

// What counts is the object that handles the event, so moving between two children of the same
// handler tells nobody. The old object hears its exit before the new one hears its enter.
void EventSystem::MoveOver(Pointer& pointer, SceneObject* object) {
  if (pointer.entered == object) return;
  Tell(pointer.entered.Get(), &PointerExitHandler::OnPointerExit, pointer.event);
  pointer.entered = object;
  Tell(object, &PointerEnterHandler::OnPointerEnter, pointer.event);
}

void EventSystem::Press(Pointer& pointer) {
  PointerEvent& event = pointer.event;
  SceneObject* hit = event.hit.Get();
  pointer.is_down = pointer.may_click = true;
  // The targets of click and drag are settled at the press and may be two different objects.
  // Release compares the first with what lies under the pointer then.
  pointer.click_target = HandlerAbove<PointerClickHandler>(hit);
  pointer.drag_target = HandlerAbove<DragHandler>(hit);
  event.press_position = event.position;
  event.is_dragging = false;
  event.dragged = nullptr;
  // A press anywhere but on the selected object ends the selection, before the handlers of the
  // press run.
  if (selected_ && selected_ != pointer.click_target) Select(nullptr);
  SceneObject* pressed = TellAbove(hit, &PointerDownHandler::OnPointerDown, event);
  // If nothing handles the press itself, the click target counts as pressed and gets the release
  // later.
  event.pressed = pressed ? pressed : pointer.click_target.Get();
}

void EventSystem::Drag(Pointer& pointer) {
  PointerEvent& event = pointer.event;
  SceneObject* target = pointer.drag_target.Get();
  if (!target) return;
  if (!event.is_dragging) {
    // Squares are compared, which saves the root: with a threshold of 10, a way of (6, 7) gives 85
    // and waits, (6, 8) gives 100 and starts the drag.
    if ((event.position - event.press_position).SqrLength() < drag_threshold * drag_threshold) return;
    event.is_dragging = true;
    event.dragged = target;
    // The click may be another's than the press: a list hears the press, and its window the click.
    pointer.may_click = event.pressed == target && pointer.click_target == target;
    // The pressed object lets go when something around it is dragged.
    if (event.pressed != target) {
      Tell(event.pressed.Get(), &PointerUpHandler::OnPointerUp, event);
      event.pressed = nullptr;
    }
    Tell(target, &BeginDragHandler::OnBeginDrag, event);
  }
  // In the frame in which a drag begins, OnDrag follows OnBeginDrag with that frame's movement
  // alone, not the way covered before. The target is fetched again because OnBeginDrag has run in
  // between.
  if (event.delta.x != 0 || event.delta.y != 0) Tell(pointer.drag_target.Get(), &DragHandler::OnDrag, event);
}

// The pressed object hears its release first, then comes a click or a drop, and the end of the
// drag is last. The event's fields are cleared after that, so the handlers can still read them.
void EventSystem::Release(Pointer& pointer, bool cancelled) {
  PointerEvent& event = pointer.event;
  pointer.is_down = false;
  Tell(event.pressed.Get(), &PointerUpHandler::OnPointerUp, event);
  SceneObject* under = HandlerAbove<PointerClickHandler>(event.hit.Get());
  // A click needs the same handler under the pointer as at the press and no drag that has taken it
  // away.
  if (under && pointer.may_click && !cancelled && pointer.click_target == under) {
    // An empty std::function throws when it is called, hence the test.
    if (before_click) before_click(*under);
    Tell(under, &PointerClickHandler::OnPointerClick, event);
  } else if (event.is_dragging && !cancelled) {
    TellAbove(event.hit.Get(), &DropHandler::OnDrop, event);
  }
  if (event.is_dragging) Tell(pointer.drag_target.Get(), &EndDragHandler::OnEndDrag, event);
  event.is_dragging = false;
  event.pressed = event.dragged = nullptr;
}

}  // namespace engine
