/*
 * Builds makeshift windows and pieces out of small JSON layouts and extends them as code asks for
 * children and components. MakeStandIn marks the root with a StandIn, and the other functions look
 * for that mark among an object's parents to learn whether they may add anything. DressStandIn
 * applies a look and then lets Place choose a spot from the counters and flags kept in the
 * StandIn, so the order of requests decides the arrangement. When saving is switched on, the
 * result is written as a layout each time the StandIn is disabled.
 */
#include "engine/content/stand_in.h"

#include <algorithm>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/content/layout.h"
#include "engine/scene/component_class.h"

namespace engine {
namespace {

bool saves_layouts = false;
constexpr int COLUMNS = 3;

// LOOKS says what each component looks like; $ is the object's name.
constexpr std::pair<std::string_view, const char*> LOOKS[] = {
    {"button",
     R"({"image": "ui/button_green", "button": {}, "children": {"stand_in_name": {"text": {"text": "$", "size": 24}}}})"},
    {"toggle",
     R"({"image": "ui/button_blue", "toggle": {}, "children": {"stand_in_name": {"text": {"text": "$", "size": 24}}}})"},
    {"text", R"({"text": {"text": "$", "size": 26, "min_size": 12, "color": "#6b4226"}})"},
    {"image",
     R"({"image": "ui/panel_inner", "children": {"stand_in_name": {"text": {"text": "$", "size": 16, "color": "#b08d6a", "valign": "bottom"}}}})"},
    {"raw_image", R"({"raw_image": {"color": "#c9b79c"}})"},
    {"input_field", R"({"image": "ui/panel_inner", "input_field": {"label": "txt"},
                        "children": {"txt": {"text": {"text": "", "color": "#6b4226"}}}})"},
    {"scroll_bar",
     R"({"image": "ui/bar_back", "scroll_bar": {"handle": "handle"}, "children": {"handle": {"image": "ui/bar_fill"}}})"},
    {"scroll_view",
     R"({"image": "ui/panel_inner", "rect_mask": {}, "scroll_view": {"content": "content"}, "children": {"content": {}}})"},
    {"animator", R"({"animator": "stand-in"})"},
};

constexpr const char* WINDOW = R"({
  "canvas": {}, "canvas_scaler": {}, "raycaster": {}, "canvas_group": {}, "animator": "stand-in",
  "children": {"stand_in_panel": {"rect": {"size": [1060, 680]}, "image": "ui/panel",
    "children": {"name": {"rect": {"anchor": "bottom_edge", "position": [0, 26], "size": [0, 24]}, "text": {"text": "$", "size": 16, "color": "#b08d6a"}}}}}
})";
constexpr const char* PIECE = R"({
  "animator": "stand-in",
  "children": {"stand_in_picture": {"position": [0, 0], "sprite": {"sprite": "ui/panel_inner", "size": [0.9, 0.9]}}}
})";
// This goes over the look of a button that has been applied already: it hides the name label made
// there and puts a cross in its stead.
constexpr const char* WAY_OUT = R"({"image": "ui/button_red", "children": {
  "stand_in_name": {"active": false}, "stand_in_cross": {"rect": {"size": [34, 34]}, "image": {"sprite": "ui/cross", "takes_pointer": false}}}})";
constexpr const char* FILLING = R"({"rect": {"fill": 0}})";

// Replaces the first $ only. The name is printed as a JSON string and loses its outer quotes, so
// that a name such as a"b enters the text as a\"b and can still be parsed.
Data Named(std::string json, const std::string& name) {
  const std::size_t at = json.find('$');
  if (at != json.npos) {
    const std::string quoted = Data(name).Print();
    json.replace(at, 1, quoted.substr(1, quoted.size() - 2));
  }
  return Data::Parse(json);
}

// Looks for the words anywhere in the name and minds the case: "btn_close" holds "close",
// "btn_Close" does not.
bool Holds(std::string_view name, std::initializer_list<std::string_view> words) {
  return std::any_of(words.begin(), words.end(), [&](std::string_view word) { return name.find(word) != name.npos; });
}

// The middle of a row comes first, then its sides in turn.
float FromMiddle(int index) {
  // Indexes 0, 1, 2 give 0, 1, -1; times 320 these are the middle, right and left columns.
  return static_cast<float>(index % 2 ? (index + 1) / 2 : -index / 2);
}

// The search begins at the object itself and climbs to the top; a null object is in no cell.
bool IsInCell(const StandIn& stand_in, const SceneObject* object) {
  for (; object; object = object->Parent())
    for (const auto& cell : stand_in.cells)
      if (cell == object) return true;
  return false;
}

// Titles stand on top, buttons below, the way out in the corner, all else in rows between them.
void Place(StandIn& stand_in, SceneObject& object, std::string_view component) {
  // The root keeps its place, and so does whatever lies inside a cell, since it moves with that
  // cell.
  if (&object == &stand_in.Owner() || IsInCell(stand_in, object.Parent())) return;
  const std::string& name = object.Name();
  const bool is_button = component == "button";
  Vec2 size{290, 78}, at;
  // The flag is exchanged last in the condition, so only a button with a fitting name can claim
  // the corner. A second "close" button finds the flag set and goes into the button rows.
  if (is_button && Holds(name, {"close", "exit", "cross"}) && !std::exchange(stand_in.has_way_out, true)) {
    size = {76, 76};
    at = {505, 315};
    ApplyLayout(object, Data::Parse(WAY_OUT), stand_in.layout);
  } else if (component == "text" && Holds(name, {"title", "caption", "header"}) &&
             !std::exchange(stand_in.has_title, true)) {
    size = {800, 60};
    at = {0, 285};
  } else if (is_button) {
    const int index = stand_in.buttons++;
    // Button rows grow upwards: index 4 is column 1 of row 1, at x 320 and y -235 + 88 = -147.
    at = {FromMiddle(index % COLUMNS) * 320, -235 + static_cast<float>(index / COLUMNS) * 88};
  } else {
    const int index = stand_in.others++;
    // These rows grow downwards instead: index 4 stands at x 320 and y 200 - 88 = 112.
    at = {FromMiddle(index % COLUMNS) * 320, 200 - static_cast<float>(index / COLUMNS) * 88};
  }
  stand_in.cells.push_back(&object);
  Data rect = Data::Record();
  rect.Put("anchor", "center");
  rect.Put("size", WriteValue(FieldScope{}, size));
  rect.Put("position", WriteValue(FieldScope{}, at));
  ApplyLayout(object, Data::Record({{"rect", rect}}), stand_in.layout);
}

}  // namespace

void SetSavesLayouts(bool saves) {
  saves_layouts = saves;
}

// A stand-in writes itself again each time it leaves, since windows ask for more as they are used.
void StandIn::OnDisabled() {
  if (!saves_layouts || (!is_saved && HasLayout(layout))) return;
  SaveLayout(Owner(), layout);
  if (!std::exchange(is_saved, true))
    Report(LogKind::Info, "Layout " + layout + " was written as the start of a real one");
}

// Names that begin with "ui/" get a window with a canvas; others get a piece with a sprite.
void MakeStandIn(SceneObject& root, const std::string& layout) {
  root.Add<StandIn>().layout = layout;
  ApplyLayout(root, Named(layout.starts_with("ui/") ? WINDOW : PIECE, layout), layout);
}

// Each call handles one step of the path: "a/b" finds or makes "a", then calls itself with "b". A
// path that ends in a slash gives null, though the objects before the slash have been made by
// then.
SceneObject* StandInChild(SceneObject& from, std::string_view path) {
  const auto* stand_in = from.GetInParents<StandIn>();
  if (!stand_in || path.empty()) return nullptr;
  const std::size_t slash = path.find('/');
  const std::string name(path.substr(0, slash));
  SceneObject* child = from.Find(name);
  if (!child) {
    child = &SceneObject::Create(name, &from);
    // A child gets a filling rectangle only beneath a rectangle or a canvas; elsewhere it stays a
    // plain object.
    if (from.Get<RectTransform>() || from.Get<Canvas>()) ApplyLayout(*child, Data::Parse(FILLING), stand_in->layout);
  }
  return slash == path.npos ? child : StandInChild(*child, path.substr(slash + 1));
}

bool DressStandIn(SceneObject& object, std::string_view component) {
  auto* stand_in = object.GetInParents<StandIn>();
  if (!stand_in) return false;
  const ComponentClass* known = ComponentClass::Find(component);
  // A component that is there already isn't dressed again, which would lay the look over its
  // present state and use up another place.
  if (!known || known->on(object)) return true;
  const auto* looks =
      std::find_if(std::begin(LOOKS), std::end(LOOKS), [&](const auto& look) { return look.first == component; });
  if (looks == std::end(LOOKS)) return true;
  ApplyLayout(object, Named(looks->second, object.Name()), stand_in->layout);
  // An animator has nothing to show, so it takes no place in the rows.
  if (component != "animator") Place(*stand_in, object, component);
  // A button with a text of its own needs no name.
  for (SceneObject* above = object.Parent(); above && component == "text"; above = above->Parent())
    if (SceneObject* label = above->Find("stand_in_name")) label->SetActive(false);
  return true;
}

}  // namespace engine
