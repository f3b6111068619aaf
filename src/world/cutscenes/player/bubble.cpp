#include "world/cutscenes/player/bubble.h"

#include <algorithm>

#include "common/object_tree.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect_transform.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "progression/pets.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/place.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "world/characters/puppet.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/cutscenes/model/cutscene_nodes.h"
#include "world/hud/ui_idle_hud.h"
#include "world/quests/windows/ui_quest_marker.h"
#include "world/quests/windows/ui_quest_new_task_label.h"

namespace game {
namespace {

constexpr float ARROW_OFFSET = 0.12f;
constexpr float ARROW_MARGIN = 0.04f;     // of the screen's height
constexpr float EDGE_MARGIN = 0.025f;     // the same
constexpr float COUNTERS_HEIGHT = 0.13f;  // the same
constexpr float ICONS_WIDTH = 0.175f;     // the same

void Mirror(SceneObject& object, bool is_flip) {
  const Vec3 scale = object.transform.LocalScale();
  object.transform.SetLocalScale({is_flip ? -1.0f : 1.0f, scale.y, scale.z});
}

// Box is upright, on the canvas of the bubbles.
struct Box {
  float left = 1e9f, bottom = 1e9f, right = -1e9f, top = -1e9f;

  void Include(Vec3 point) {
    left = std::min(left, point.x), right = std::max(right, point.x);
    bottom = std::min(bottom, point.y), top = std::max(top, point.y);
  }
  float CommonWith(const Box& other) const {  // an area
    const float width = std::min(right, other.right) - std::max(left, other.left);
    const float height = std::min(top, other.top) - std::max(bottom, other.bottom);
    return std::max(0.f, width) * std::max(0.f, height);
  }
};

Box BoxOf(SceneObject& object) {
  Box box;
  for (const Vec3 corner : AsComponent<RectTransform>(object).WorldCorners())
    box.Include(corner);  // it may be mirrored
  return box;
}

}  // namespace

// View leads from the world to the canvas on which the bubbles are.
struct Bubble::View {
  const Camera& of_world;
  const Camera& of_canvas;

  Vec3 Find(Vec3 world) const { return of_canvas.ScreenToWorld(of_world.WorldToScreen(world)); }
  Box FindHead(const Puppet& person) const {
    Box head;
    std::vector<SpriteRenderer*> pictures;
    person.neck->CollectInChildren(pictures, Search::ActiveOnly);
    for (const SpriteRenderer* picture : pictures) {
      const Rect area = picture->LocalBounds();
      for (const Vec2 corner :
           {Vec2{area.x, area.y}, {area.x, area.Top()}, {area.Right(), area.y}, {area.Right(), area.Top()}})
        head.Include(Find(picture->Placement().ToWorld().Point(corner)));
    }
    return head;
  }
};

// The camera follows who speaks in the story. Between tasks the player may have moved it elsewhere, or is being told
// something else, and a bubble would shine through the dimmed screen behind a window.
bool Bubble::IsHeard(const SceneObject& character, const Camera& scene_camera, bool is_small_talk) {
  if (UI::Exists<UIQuestNewTaskLabel>()) return false;
  if (!is_small_talk && !UI::Exists<UIIdleHud>()) return true;
  if (UI::HaveOpenWindowOrDialog() || UI::Exists<UITutorialBubble>()) return false;
  const Vec3 point = scene_camera.WorldToViewport(character.transform.Position());
  return point.x > 0 && point.x < 1 && point.y > 0 && point.y < 1;
}

void Bubble::UpdateState(CutsceneTimelineBubble& bubble, const SceneObject& character, const Camera& camera,
                         const Camera& scene_camera, Configs& configs) {
  const bool is_new = shown != &bubble;
  if (is_new) Show(bubble, configs);
  const auto player = user.lock();
  Owner().SetActive(IsHeard(character, scene_camera, player && player->lets_finish));
  const View view{scene_camera, camera};
  const Vec3 anchor = character.transform.Position() + Vec3{bubble.offset_x, bubble.offset_y, -bubble.offset_x};
  if (is_new) ChoosePlace(character, view, view.Find(anchor));
  Stand(place, character, view, view.Find(anchor));
  PointAt(view.Find(anchor).x + (bubble.is_flip ? ARROW_OFFSET : -ARROW_OFFSET));
}

// Where there is no room above the speaker, or somebody else has their head, the bubble would hide a face. The mark of
// a task is worth as much.
void Bubble::ChoosePlace(const SceneObject& speaker, const View& view, Vec3 point) {
  std::vector<Puppet*> people;
  std::vector<UIQuestMarker*> marks;
  Scenes::Get().Collect(people);
  Scenes::Get().Collect(marks);
  std::vector<Box> worth_seeing;
  for (const Puppet* person : people) worth_seeing.push_back(view.FindHead(*person));
  for (UIQuestMarker* mark : marks) worth_seeing.push_back(BoxOf(mark->ButtonAnimator().Owner()));
  float least = 1e9f;
  reaches_over_head.reset();
  for (const PlaceAtHead candidate : {PlaceAtHead::Above, PlaceAtHead::Left, PlaceAtHead::Right}) {
    Stand(candidate, speaker, view, point);
    const Box own = BoxOf(Owner());
    float hidden = 0;
    for (const Box& box : worth_seeing) hidden += own.CommonWith(box);
    if (hidden >= least) continue;
    least = hidden;
    place = candidate;
  }
}

void Bubble::Stand(PlaceAtHead where, const SceneObject& speaker, const View& view, Vec3 point) {
  Placement().SetPosition({point.x, point.y, Placement().Position().z});
  FitToScreen();
  const auto* person = where == PlaceAtHead::Above ? nullptr : speaker.GetInChildren<Puppet>();
  if (!person) return;
  // From above the head it reaches over it, so that its arrow points there and not at a neighbour.
  const Box head = view.FindHead(*person), own = BoxOf(Owner());
  if (!reaches_over_head) reaches_over_head = own.bottom > head.top;
  const float overlap = *reaches_over_head ? (head.right - head.left) / 2 + ArrowMargin() : 0;
  const float shift = where == PlaceAtHead::Left ? head.left + overlap - own.right : head.right - overlap - own.left;
  Placement().SetPosition(Placement().Position() + Vec3{shift, 0, 0});
  FitToScreen();
}

float Bubble::ArrowMargin() const {
  const Box screen = BoxOf(Owner().GetInParents<Canvas>()->Owner());
  return ARROW_MARGIN * (screen.top - screen.bottom);
}

void Bubble::PointAt(float x) {
  const Box own = BoxOf(Owner());
  const float margin = ArrowMargin();
  Transform& arrow = Place(Owner())["speech_bubble_arrow"]->transform;
  arrow.SetPosition({std::clamp(x, own.left + margin, own.right - margin), arrow.Position().y, arrow.Position().z});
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

// FitToScreen keeps a bubble that is too large at the right and the bottom edge. It leaves the HUD's counters free, and
// each side of the screen on which the HUD has icons.
void Bubble::FitToScreen() {
  Box room = BoxOf(Owner().GetInParents<Canvas>()->Owner());
  const Box own = BoxOf(Owner());
  const float height = room.top - room.bottom;
  auto* const hud = UI::Find<UIIdleHud>(UI::Any);
  room.left += height * (hud && hud->GetLeftIconsCount() > 0 ? ICONS_WIDTH : EDGE_MARGIN);
  room.right -= height * (hud && hud->HasRightIcons() ? ICONS_WIDTH : EDGE_MARGIN);
  room.top -= height * (hud ? COUNTERS_HEIGHT : EDGE_MARGIN);
  room.bottom += height * EDGE_MARGIN;
  Vec3 shift;
  if (own.left < room.left) shift.x = room.left - own.left;
  if (own.right > room.right) shift.x = room.right - own.right;
  if (own.top > room.top) shift.y = room.top - own.top;
  if (own.bottom < room.bottom) shift.y = room.bottom - own.bottom;
  Placement().SetPosition(Placement().Position() + shift);
}

}  // namespace game
