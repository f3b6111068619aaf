#include "world/cutscenes/player/bubble.h"

#include <algorithm>

#include "common/object_tree.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect_transform.h"
#include "engine/drawing/camera.h"
#include "progression/pets.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/place.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "world/cutscenes/model/cutscene_nodes.h"
#include "world/hud/ui_idle_hud.h"
#include "world/quests/windows/ui_quest_new_task_label.h"

namespace game {
namespace {

constexpr float ARROW_OFFSET = 0.12f;
constexpr float ARROW_MARGIN = 0.04f;      // of the screen's height
constexpr float HEAD = 0.195f;             // half of one, of the screen's height where the camera's size is 1
constexpr float LEAST_ROOM = 0.03f;        // of the screen's height that a bubble may come down over its speaker
constexpr float COUNTERS_HEIGHT = 0.155f;  // of the screen's
enum Corner { BOTTOM_LEFT, TOP_LEFT, TOP_RIGHT, BOTTOM_RIGHT };

void Mirror(SceneObject& object, bool is_flip) {
  const Vec3 scale = object.transform.LocalScale();
  object.transform.SetLocalScale({is_flip ? -1.0f : 1.0f, scale.y, scale.z});
}

}  // namespace

// The camera follows who speaks in the story. Between tasks the player may have moved it elsewhere, or is being told
// something else, and a bubble would shine through the dimmed screen behind a window.
bool Bubble::IsHeard(const SceneObject& character, const Camera& scene_camera) {
  if (UI::Exists<UIQuestNewTaskLabel>()) return false;
  if (!UI::Exists<UIIdleHud>()) return true;
  if (UI::HaveOpenWindowOrDialog() || UI::Exists<UITutorialBubble>()) return false;
  const Vec3 point = scene_camera.WorldToViewport(character.transform.Position());
  return point.x > 0 && point.x < 1 && point.y > 0 && point.y < 1;
}

void Bubble::UpdateState(CutsceneTimelineBubble& bubble, const SceneObject& character, const Camera& camera,
                         const Camera& scene_camera, Configs& configs) {
  if (shown != &bubble) Show(bubble, configs);
  Owner().SetActive(IsHeard(character, scene_camera));
  const Vec3 anchor = character.transform.Position() + Vec3{bubble.offset_x, bubble.offset_y, -bubble.offset_x};
  const Vec3 point = camera.ScreenToWorld(scene_camera.WorldToScreen(anchor));
  Placement().SetPosition({point.x, point.y, Placement().Position().z});
  const auto above = AsComponent<RectTransform>(Owner()).WorldCorners();
  FitToScreen();
  const auto own = AsComponent<RectTransform>(Owner()).WorldCorners();
  const auto screen = AsComponent<RectTransform>(Owner().GetInParents<Canvas>()->Owner()).WorldCorners();
  const float height = screen[TOP_LEFT].y - screen[BOTTOM_LEFT].y;
  float left = std::min(own[BOTTOM_LEFT].x, own[TOP_RIGHT].x), right = std::max(own[BOTTOM_LEFT].x, own[TOP_RIGHT].x);
  if (above[TOP_LEFT].y - own[TOP_LEFT].y > LEAST_ROOM * height) {  // beside the head, away from the screen's middle
    const float head = HEAD * height / scene_camera.Size();
    const float to_left = point.x - head - right, to_right = point.x + head - left;
    const bool is_right = 2 * point.x > screen[BOTTOM_LEFT].x + screen[TOP_RIGHT].x
                              ? right + to_right < screen[TOP_RIGHT].x
                              : left + to_left < screen[BOTTOM_LEFT].x;
    const float shift = is_right ? to_right : to_left;
    Placement().SetPosition(Placement().Position() + Vec3{shift, 0, 0});
    left += shift, right += shift;
  }
  Transform& arrow = Place(Owner())["speech_bubble_arrow"]->transform;
  const float arrow_x = point.x + (bubble.is_flip ? ARROW_OFFSET : -ARROW_OFFSET);
  arrow.SetPosition({std::clamp(arrow_x, left + ARROW_MARGIN * height, right - ARROW_MARGIN * height),
                     arrow.Position().y, arrow.Position().z});
}

void Bubble::Show(CutsceneTimelineBubble& bubble, Configs& configs) {
  shown = &bubble;
  Label& label = Place(Owner())["text"].As<Label>();
  label.text = Pets::ApplyPetNames(configs, bubble.proto->text());
  // In the house people talk all the time.
  if (!std::exchange(bubble.is_play, true) && !UI::Exists<UIIdleHud>()) Sound::PlayOnceAt("sound/ui/speech_bubble");
  Owner().SetActive(true);
  Mirror(Owner(), bubble.is_flip);
  Mirror(label.Owner(), bubble.is_flip);
  Canvas::ForceUpdate();  // it takes the size of its text
}

void Bubble::Hide() {
  Owner().SetActive(false);
  shown = nullptr;
}

// FitToScreen keeps a bubble that is too large at the right and the bottom edge. The counters of the HUD stay free.
void Bubble::FitToScreen() {
  const auto screen = AsComponent<RectTransform>(Owner().GetInParents<Canvas>()->Owner()).WorldCorners();
  const auto own = AsComponent<RectTransform>(Owner()).WorldCorners();
  const auto [left, right] = std::minmax(own[BOTTOM_LEFT].x, own[TOP_RIGHT].x);  // it may be mirrored
  const float height = screen[TOP_LEFT].y - screen[BOTTOM_LEFT].y;
  const float top = screen[TOP_LEFT].y - (UI::Exists<UIIdleHud>() ? COUNTERS_HEIGHT * height : 0);
  Vec3 shift;
  if (left < screen[BOTTOM_LEFT].x) shift.x = screen[BOTTOM_LEFT].x - left;
  if (right > screen[TOP_RIGHT].x) shift.x = screen[TOP_RIGHT].x - right;
  if (own[TOP_LEFT].y > top) shift.y = top - own[TOP_LEFT].y;
  if (own[BOTTOM_RIGHT].y < screen[BOTTOM_RIGHT].y) shift.y = screen[BOTTOM_RIGHT].y - own[BOTTOM_RIGHT].y;
  Placement().SetPosition(Placement().Position() + shift);
}

}  // namespace game
