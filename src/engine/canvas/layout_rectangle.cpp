/*
 * Translates between the short form of a rectangle in a layout and the fields that RectTransform
 * reads. Both directions search the same table of named anchors; members that they don't translate
 * are passed on as they are.
 */
#include "engine/canvas/layout_rectangle.h"

#include <algorithm>

#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/scene/field_values.h"

namespace engine {
namespace {

struct Anchor {
  std::string_view name;
  Vec2 min, max;
};
// "center" must stay first: ShortenRectangle takes the first entry for the default and leaves its
// name out.
constexpr Anchor ANCHORS[] = {
    {"center", {0.5f, 0.5f}, {0.5f, 0.5f}}, {"left", {0, 0.5f}, {0, 0.5f}},   {"right", {1, 0.5f}, {1, 0.5f}},
    {"top", {0.5f, 1}, {0.5f, 1}},          {"bottom", {0.5f, 0}, {0.5f, 0}}, {"top_left", {0, 1}, {0, 1}},
    {"top_right", {1, 1}, {1, 1}},          {"bottom_left", {0, 0}, {0, 0}},  {"bottom_right", {1, 0}, {1, 0}},
    {"left_edge", {0, 0}, {0, 1}},          {"right_edge", {1, 0}, {1, 1}},   {"top_edge", {0, 1}, {1, 1}},
    {"bottom_edge", {0, 0}, {1, 0}}};

}  // namespace

Data SpellOutRectangle(const Data& rect) {
  Data full = Data::Record();
  for (const auto& [name, value] : rect.Members()) {
    Insets inside;
    const auto* anchor = std::find_if(std::begin(ANCHORS), std::end(ANCHORS),
                                      [&](const Anchor& a) { return name == "anchor" && value.Text() == a.name; });
    if (anchor != std::end(ANCHORS)) {
      full.Put("anchor_min", WriteValue({}, anchor->min));
      full.Put("anchor_max", WriteValue({}, anchor->max));
    } else if (name == "fill" && ReadValue(value, {}, inside)) {
      // Works for a pivot in the middle. With 10 on the left and 30 on the right, the size is -40
      // and the position (10 - 30) / 2 = -10.
      full.Put("anchor_min", WriteValue({}, Vec2{0, 0}));
      full.Put("anchor_max", WriteValue({}, Vec2{1, 1}));
      full.Put("size", WriteValue({}, Vec2{-inside.Width(), -inside.Height()}));
      full.Put("position", WriteValue({}, Vec2{(inside.left - inside.right) / 2, (inside.bottom - inside.top) / 2}));
    } else {
      // An anchor with an unknown name and a fill that can't be read end up here too, and keep
      // their short form.
      full.Put(name, value);
    }
  }
  return full;
}

Data ShortenRectangle(const Data& rect) {
  // Starts from the centre, which is also where a new RectTransform has its anchors.
  Vec2 min{0.5f, 0.5f}, max = min;
  ReadValue(rect["anchor_min"], {}, min);
  ReadValue(rect["anchor_max"], {}, max);
  const auto* anchor = std::find_if(std::begin(ANCHORS), std::end(ANCHORS),
                                    [&](const Anchor& a) { return a.min == min && a.max == max; });
  // Anchors without a name, such as those of a filling rectangle, leave the record as it was.
  if (anchor == std::end(ANCHORS)) return rect;
  Data brief = Data::Record();
  if (anchor != ANCHORS) brief.Put("anchor", anchor->name);
  for (const auto& [name, value] : rect.Members())
    if (name != "anchor_min" && name != "anchor_max") brief.Put(name, value);
  return brief;
}

const Data& FillingRectangle() {
  // Parsed at the first call and shared from then on.
  static const Data fill = Data::Parse(R"({"anchor_min": [0, 0], "anchor_max": [1, 1], "size": [0, 0]})");
  return fill;
}

bool HasRectangle(const SceneObject& object) {
  return object.Get<RectTransform>() || object.Get<Canvas>();
}

}  // namespace engine
