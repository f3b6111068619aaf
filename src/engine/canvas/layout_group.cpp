/*
 * Gives rectangles the size of their content and places children in rows, columns and grids.
 * Enabled Layouters stand in one shared list, and a pass over it has two halves. Fit runs from the
 * deepest object upwards, since outer sizes are made from inner ones; Arrange runs from the top
 * down, since an outer group may resize an inner one before that places its own children. Groups
 * read their children through Items, measure with Room and write through Put.
 */
#include "engine/canvas/layout_group.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

std::vector<Layouter*>& Running() {
  static std::vector<Layouter*> layouters;
  return layouters;
}

int DepthOf(const SceneObject& object) {
  int depth = 0;
  for (const SceneObject* above = object.Parent(); above; above = above->Parent()) ++depth;
  return depth;
}

}  // namespace

void Layouter::OnEnabled() {
  Running().push_back(this);
}
void Layouter::OnDisabled() {
  std::erase(Running(), this);
}

// The first Layouter of the frame serves them all.
void Layouter::BeforeDraw() {
  static int served = -1;
  // exchange stores the present frame and returns the one served before, so the first call in a
  // frame finds a difference and later ones find none.
  if (std::exchange(served, Scenes::Get().clock.frame) != served) RunAll();
}

void Layouter::RunAll() {
  // Keeps its memory between calls. RunAll must therefore not be called from a Fit or an Arrange,
  // which would clear the list under the running loop.
  static std::vector<std::pair<int, Layouter*>> deepest_first;
  deepest_first.clear();
  for (Layouter* layouter : Running()) deepest_first.emplace_back(-DepthOf(layouter->Owner()), layouter);
  // Depths are stored as negative numbers, so 3 becomes -3 and sorts before -2. InstanceId settles
  // ties, which keeps the order independent of when a Layouter was enabled.
  std::sort(deepest_first.begin(), deepest_first.end(), [](const auto& a, const auto& b) {
    return a.first != b.first ? a.first < b.first : a.second->InstanceId() < b.second->InstanceId();
  });
  for (const auto& [depth, layouter] : deepest_first) layouter->Fit();
  for (auto next = deepest_first.rbegin(); next != deepest_first.rend(); ++next) next->second->Arrange();
}

// Serves the Layouters of other canvases too, and leaves BeforeDraw's frame number alone, so the
// pass before drawing still takes place.
void Canvas::ForceUpdate() {
  Layouter::RunAll();
}

// Rebuilds one buffer at each call, so a later call overwrites what an earlier reference shows.
// The Arrange methods work on copies.
const std::vector<LayoutGroup::Item>& LayoutGroup::Items() const {
  items_.clear();
  for (int i = 0; i < Owner().ChildCount(); ++i) {
    const SceneObject& child = Owner().Child(i);
    auto* rectangle = child.IsActiveSelf() && !child.IsGone() ? child.Get<RectTransform>() : nullptr;
    if (!rectangle) continue;
    Vec2 size = rectangle->Size();
    bool takes_rest = false;
    if (const auto* element = child.Get<LayoutElement>()) {
      if (element->ignored) continue;
      takes_rest = element->takes_rest;
      // The axes are separate: {200, -1} asks for a width of 200 and keeps the rectangle's height.
      if (element->preferred.x >= 0) size.x = element->preferred.x;
      if (element->preferred.y >= 0) size.y = element->preferred.y;
    }
    items_.push_back({rectangle, size, takes_rest});
  }
  return items_;
}

Rect LayoutGroup::Room() const {
  const Rect own = Owner().GetOrAdd<RectTransform>().LocalRect();
  return {own.x + padding.left, own.y + padding.bottom, own.width - padding.Width(), own.height - padding.Height()};
}

Vec2 LayoutGroup::AlignFactor() const {
  // Relies on Corner's order, three to a row. Right is 5: 5 % 3 = 2 gives 1 across, and 5 / 3 = 1
  // gives 0.5 down.
  return {float(int(align) % 3) / 2, float(int(align) / 3) / 2};
}

void LayoutGroup::Put(const Item& item, Vec2 from_top_left) const {
  RectTransform& rectangle = *item.rectangle;
  // Unchanged sizes and positions are not written again, which spares a settled layout needless
  // refreshes.
  if (rectangle.Size().x != item.size.x || rectangle.Size().y != item.size.y) rectangle.SetSize(item.size);
  const Rect room = Room();
  const Vec2 pivot = rectangle.Pivot();
  Transform& placement = rectangle.Placement();
  // The offset counts downwards, y upwards. With the room's top at 100, an offset of 20, a height
  // of 40 and a pivot of 0.5, y is 100 - 20 - 20 = 60, and the item spans 40 to 80.
  const Vec3 wanted{room.x + from_top_left.x + pivot.x * item.size.x,
                    room.Top() - from_top_left.y - (1 - pivot.y) * item.size.y, placement.LocalPosition().z};
  if (!(placement.LocalPosition() == wanted)) placement.SetLocalPosition(wanted);
}

void RowGroup::Arrange() {
  auto items = Items();
  // Without this, items.size() - 1 below would wrap round, as it is unsigned.
  if (items.empty()) return;
  const Rect room = Room();
  const auto along = [this](Vec2 v) { return is_level_ ? v.x : v.y; };
  const Vec2 inside{room.width, room.height};
  const float gap = along(spacing);
  float used = gap * float(items.size() - 1);
  if (stretch) {
    const float share = std::max(0.f, (along(inside) - used) / float(items.size()));
    for (Item& item : items) item.size = is_level_ ? Vec2{share, room.height} : Vec2{room.width, share};
  }
  for (const Item& item : items) used += along(item.size);
  // The first such item gets the rest; others keep their size. In a room of 300 with gaps of 10
  // and lengths of 50, 80 and 60, used is 210. The others and the gaps need 130, so the 80 becomes
  // 170 and used 300.
  if (const auto item = std::ranges::find_if(items, &Item::takes_rest); item != items.end()) {
    float& length = is_level_ ? item->size.x : item->size.y;
    const float rest = std::max(0.f, along(inside) - (used - length));
    used += rest - length;
    length = rest;
  }
  const Vec2 factor = AlignFactor();
  // Negative where the items are too long for the room: a centred row then sticks out at both
  // ends.
  float at = (along(inside) - used) * along(factor);
  for (const Item& item : items) {
    const Vec2 free = inside - item.size;
    Put(item, is_level_ ? Vec2{at, free.y * factor.y} : Vec2{free.x * factor.x, at});
    at += along(item.size) + gap;
  }
}

Vec2 RowGroup::PreferredSize() const {
  const auto& items = Items();
  Vec2 all;
  for (const Item& item : items)
    all = is_level_ ? Vec2{all.x + item.size.x, std::max(all.y, item.size.y)}
                    : Vec2{std::max(all.x, item.size.x), all.y + item.size.y};
  const float gaps = items.empty() ? 0 : float(items.size() - 1);
  (is_level_ ? all.x : all.y) += gaps * (is_level_ ? spacing.x : spacing.y);
  return all + Vec2{padding.Width(), padding.Height()};
}

int GridGroup::ColumnsFor(int items) const {
  if (columns > 0) return columns;
  const float pitch = cell_size.x + spacing.x;
  // n columns have n - 1 gaps, hence the added spacing: a room of 320 with cells of 100 and gaps
  // of 10 gives 330 / 110 = 3. The 0.01 keeps rounding from making that 2.
  const int fitting = pitch > 0 ? int((Room().width + spacing.x + 0.01f) / pitch) : 1;
  return std::clamp(fitting, 1, std::max(items, 1));
}

void GridGroup::Arrange() {
  const auto items = Items();
  if (items.empty()) return;
  const int across = ColumnsFor(int(items.size())), down = (int(items.size()) + across - 1) / across;
  const Vec2 pitch = cell_size + spacing, factor = AlignFactor();
  const Rect room = Room();
  const Vec2 start{(room.width - (float(across) * pitch.x - spacing.x)) * factor.x,
                   (room.height - (float(down) * pitch.y - spacing.y)) * factor.y};
  const int in_last_row = int(items.size()) - (down - 1) * across;
  for (int i = 0; i < int(items.size()); ++i) {
    // Shifts a last row that isn't full. With 7 items in 3 columns it lacks 2, so centring moves
    // its one item by 2 * 0.5 = 1 column.
    const int missing = i / across == down - 1 ? across - in_last_row : 0;
    Put({items[std::size_t(i)].rectangle, cell_size},
        {start.x + (float(i % across) + float(missing) * factor.x) * pitch.x, start.y + float(i / across) * pitch.y});
  }
}

Vec2 GridGroup::PreferredSize() const {
  const int count = int(Items().size());
  // With columns at 0, across depends on the width that the rectangle has now. Without items down
  // is 0, and the max below keeps the height from going negative by a gap.
  const int across = ColumnsFor(count), down = (count + across - 1) / across;
  return {float(across) * (cell_size.x + spacing.x) - spacing.x + padding.Width(),
          std::max(0.f, float(down) * (cell_size.y + spacing.y) - spacing.y) + padding.Height()};
}

void SizeFitter::Fit() {
  auto& rectangle = Owner().GetOrAdd<RectTransform>();
  Vec2 wanted = rectangle.Size();
  // The first of group, label and image decides, and without any the size stays. A label is asked
  // with 0 where its width is to be fitted, otherwise with the present width, which its height
  // follows from.
  if (const auto* group = Owner().Get<LayoutGroup>())
    wanted = group->PreferredSize();
  else if (const auto* label = Owner().Get<Label>())
    wanted = label->PreferredSize(fits_width ? 0 : wanted.x);
  else if (const auto* image = Owner().Get<Image>(); image && image->sprite)
    wanted = image->sprite->Size();
  const Vec2 now = rectangle.Size();
  const Vec2 fitted{fits_width ? wanted.x : now.x, fits_height ? wanted.y : now.y};
  if (!(fitted == now)) rectangle.SetSize(fitted);
}

}  // namespace engine
