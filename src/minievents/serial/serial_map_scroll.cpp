/*
 * Scrolls the serial's map sideways, stops it at the last available step and lets the landscape
 * layers follow. Positions in content units become shares, from 0 to 1, of the room that the
 * content has to move, and map and layers are matched by these shares alone. Init has to come
 * first, since SetScrollPos and Centred use the map it stores. Clouds work apart from this: each
 * group shares the edges at which its clouds wrap round.
 */
#include "minievents/serial/serial_map_scroll.h"

#include <algorithm>

#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/base/easing.h"
#include "engine/canvas/graphic.h"
#include "engine/scene/scene.h"
#include "ui/place.h"

namespace game {
namespace {

float Width(const RectTransform& rect) {
  return rect.Size().x;
}

// Room returns how far the content can move at all.
float Room(const ScrollView& scroll) {
  return Width(*scroll.content) - Width(scroll.View());
}

// With content 3000 wide in a view of 1000 the room is 2000, and position 500 gives 0.25. Content
// that fits into its view gives 0 instead of a division by zero.
float Share(const ScrollView& scroll, float position) {
  return Room(scroll) <= 0 ? 0 : Clamp01(position / Room(scroll));
}

}  // namespace

void SerialMapScroll::Init(ScrollView& map, std::vector<ScrollView*> layers, float content_right) {
  scroll = &map;
  max_available_content_right = content_right;
  for (ScrollView* layer : layers) {
    // Layers neither scroll by themselves nor take the pointer, so they don't get in the way of a
    // drag meant for the map.
    layer->SetEnabled(false);
    for (Graphic* picture : GetComponentsRecursive<Graphic>(layer->Owner())) picture->takes_pointer = false;
    secondary_scrolls.push_back(layer);
  }
  // The listener keeps this, so the object must stay at its address as long as the map can call
  // it.
  scroll->on_moved.Add([this](Vec2) { OnScroll(); });
}

float SerialMapScroll::GetAvailableShare() const {
  return Share(*scroll, max_available_content_right - Width(scroll->View()));
}

void SerialMapScroll::OnScroll() const {
  // The limit comes first, so that the layers take the corrected share.
  if (scroll->HorizontalPosition() > GetAvailableShare()) scroll->SetHorizontalPosition(GetAvailableShare());
  for (const Ref<ScrollView>& layer : secondary_scrolls) layer->SetHorizontalPosition(scroll->HorizontalPosition());
}

void SerialMapScroll::SetScrollPos(float position) const {
  scroll->SetHorizontalPosition(std::min(Share(*scroll, position), GetAvailableShare()));
  OnScroll();
}

float SerialMapScroll::Centred(const SceneObject& step) const {
  const RectTransform& content = *scroll->content;
  // Taking off the rect's left edge makes x count from there, wherever the pivot is. A step at
  // 1500 in a view of 1000 then gives 1000.
  const float x = content.Owner().transform.PointToLocal(step.transform.Position()).x - content.LocalRect().x;
  return x - Width(scroll->View()) / 2;
}

Task<void> SerialMapScroll::SetScrollPosAnimated(Ref<ScrollView> map, float position, float duration) {
  const float from = map->HorizontalPosition(), to = Share(*map, position);
  for (float elapsed = 0; elapsed < duration; co_await NextFrame{}) {
    // The map may have gone while the task waited for the next frame.
    if (!map) co_return;
    elapsed += Scenes::Get().clock.delta;
    map->SetHorizontalPosition(Lerp(from, to, Ease(Easing::QuadraticEaseInOut, Clamp01(elapsed / duration))));
  }
}

void SerialCloud::SetupAll(Place root) {
  for (int i = 1; i <= root->ChildCount(); ++i) {
    const Place group = root.Find(Format("{0:00}", {i}));
    if (!group) continue;
    std::vector<SerialCloud*> clouds;
    Vec3 min_right, max_left;
    for (int j = 0; j < group->ChildCount(); ++j) {
      const Place cloud = group.Find(Format("cloud_{0:00}", {j}));
      if (!cloud) continue;
      const Vec3 at = cloud->transform.LocalPosition();
      const Rect area = cloud.As<RectTransform>().LocalRect();
      if (at.x + area.Right() < min_right.x) min_right = {at.x + area.Right(), at.y, at.z};
      if (at.x + area.x > max_left.x) max_left = {at.x + area.x, at.y, at.z};
      clouds.push_back(&cloud->Add<SerialCloud>());
    }
    for (SerialCloud* cloud : clouds) {
      cloud->min_right = min_right;
      cloud->max_left = max_left;
      cloud->speed = -group->transform.LocalPosition().z;  // those in front are faster
    }
  }
}

void SerialCloud::Update() {
  Transform& place = Placement();
  const Rect area = AsComponent<RectTransform>(Owner()).LocalRect();
  place.SetLocalPosition(place.LocalPosition() + Vec3{speed * Scenes::Get().clock.delta, 0, 0});
  // A cloud reaching from -50 to 50 around its pivot, with max_left.x at 300, is put at 350, so
  // that its left edge is at 300 again.
  if (place.LocalPosition().x + area.Right() < min_right.x)
    place.SetLocalPosition({max_left.x + area.Right(), max_left.y, max_left.z});
  else if (place.LocalPosition().x + area.x > max_left.x)
    place.SetLocalPosition({min_right.x + area.x, min_right.y, min_right.z});
}

}  // namespace game
