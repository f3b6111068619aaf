/*
 * Drives scenes frame by frame and turns paths into pointer input. An action finds its object,
 * asks the camera that shows it for a screen point, feeds the shared Input and then steps, so that
 * the scene reacts before the call returns. Input and Screen outlive a harness, which is why the
 * constructor resets them.
 */
#include "testing/harness.h"

#include <algorithm>

#include "engine/base/error.h"
#include "engine/base/task.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect_transform.h"
#include "engine/device/program.h"
#include "engine/device/screen.h"
#include "engine/device/stage.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/renderer.h"
#include "engine/input/event_system.h"
#include "engine/input/input.h"

namespace engine {
namespace {

Vec3 MiddleOf(const SceneObject& object) {
  // Corners 0 and 2 lie opposite each other, so their mean is the middle whatever the pivot or
  // rotation.
  if (const auto* rectangle = object.Get<RectTransform>()) {
    const auto corners = rectangle->WorldCorners();
    return (corners[0] + corners[2]) / 2;
  }
  const auto* renderer = object.GetInChildren<Renderer>();
  if (!renderer) return object.transform.Position();
  const Vec2 middle = renderer->Bounds().Center();
  return {middle.x, middle.y, object.transform.Position().z};
}

// An object under a canvas uses that canvas's camera, even if it is null; others take the first
// camera without a target that sees them.
const Camera* CameraOf(const SceneObject& object) {
  if (const auto* canvas = object.GetInParents<Canvas>()) return canvas->GetCamera();
  for (const Camera* camera : Stage::Get().cameras)
    if (!camera->target && camera->Sees(object)) return camera;
  return nullptr;
}

}  // namespace

Harness::Harness() {
  Input::Get().Reset();
  Screen::Get().Resize(1334, 750);
  listening = ListenToLog([this](const LogEvent& event) {
    if (event.kind == LogKind::Error || event.kind == LogKind::Exception) log.push_back(event);
  });
}

Harness::~Harness() {
  // Runs before the members go, so that work in progress ends while the scenes still exist.
  FinishWorkers();
}

SceneObject& Harness::AddInterface() {
  SceneObject& root = SceneObject::Create("interface");
  root.Add<EventSystem>();
  SceneObject& eye = SceneObject::Create("camera", &root);
  // The width cancels out, which leaves 375 / 76, about 4.93.
  eye.Add<Camera>().SetSize(1334 * 0.5f / (1334.0f / 750 * 76));
  eye.Add<ColliderRaycaster>();
  eye.transform.SetPosition({0, 0, -200});
  return eye;
}

void Harness::Step(float seconds) {
  // Rounds to whole frames, with at least one: 0.1 s makes 6, and 0 still makes 1.
  for (int frames = std::max(1, int(seconds / FRAME + 0.5f)); frames > 0; --frames) {
    FinishWorkers();
    Input::Get().NextFrame();
    scenes.Step(FRAME);
  }
}

bool Harness::StepUntil(const std::function<bool()>& test, float seconds) {
  // Tests before each frame and once after the last, so zero seconds test without stepping.
  for (float passed = 0; passed < seconds; passed += FRAME) {
    if (test()) return true;
    Step();
  }
  return test();
}

SceneObject* Harness::Find(std::string_view path) const {
  if (SceneObject* found = scenes.Find(path)) return found;
  const std::size_t slash = path.find('/');
  SceneObject* start = scenes.Find(path.substr(0, slash));
  return start && slash != path.npos ? start->Find(path.substr(slash + 1)) : nullptr;
}

SceneObject& Harness::Get(std::string_view path) const {
  SceneObject* found = Find(path);
  if (!found) throw Error("There is no object " + std::string(path));
  return *found;
}

bool Harness::IsShown(std::string_view path) const {
  const SceneObject* object = Find(path);
  return object && object->IsActive();
}

std::string Harness::Text(std::string_view path) const {
  const auto* label = Get(path).GetInChildren<Label>(Search::AlsoInactive);
  if (!label) throw Error("There is no text on " + std::string(path));
  return label->text;
}

Vec2 Harness::ScreenPoint(const SceneObject& object) {
  const Camera* camera = CameraOf(object);
  if (!camera) throw Error("No camera sees " + object.Name());
  return camera->WorldToScreen(MiddleOf(object)).XY();
}

void Harness::Tap(std::string_view path) {
  Tap(ScreenPoint(path));
}

void Harness::Tap(Vec2 screen) {
  Hold(screen, 2 * FRAME);
}

void Harness::Hold(Vec2 screen, float seconds) {
  Input& input = Input::Get();
  input.MovePointer(screen);
  input.PressButton();
  Step(seconds);
  input.ReleaseButton();
  // Gives the scene frames to handle the release; a tap thus takes four frames in all.
  Step(2 * FRAME);
}

void Harness::Drag(std::string_view from, std::string_view to) {
  // Both points are fixed before the pointer moves, so a target that shifts during the drag is not
  // followed.
  Drag(ScreenPoint(from), ScreenPoint(to));
}

void Harness::Drag(Vec2 from, Vec2 to) {
  constexpr int STEPS = 6;
  Input& input = Input::Get();
  input.MovePointer(from);
  input.PressButton();
  Step(2 * FRAME);
  for (int i = 1; i <= STEPS; ++i) {
    // The last step lands exactly on the goal: from 0 to 60 the pointer visits 10, 20 and so on.
    input.MovePointer(from + (to - from) * (float(i) / STEPS));
    Step();
  }
  input.ReleaseButton();
  Step(2 * FRAME);
}

void Harness::PressBack() {
  Input::Get().PressKey(Key::Back);
  Step();
}

void Harness::SavePicture(const std::string& file) {
  if (!DrawPicture().SavePng(file)) throw Error("The picture can't be written to " + file);
}

}  // namespace engine
