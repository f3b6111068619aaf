/*
 * Builds placeholder objects from small JSON templates, so that code which looks up children and
 * components finds something to work with. MakeStandIn marks a root with a StandIn and gives it a
 * window or a piece. StandInChild then creates the objects on a requested path, and DressStandIn
 * gives an object the looks for a component; both find the StandIn through the parents and do
 * nothing outside one. When saving is switched on, OnDisabled writes the result out as a layout.
 */
#include "engine/stand_in.h"

#include <algorithm>

#include "engine/component_class.h"
#include "engine/error.h"
#include "engine/layout.h"
#include "engine/log.h"

namespace engine {
namespace {

bool saves_layouts = false;

constexpr int kColumns = 5;
constexpr Vec2 kCell{250, 92};

// What each component looks like; %s is the object's name.
constexpr std::pair<std::string_view, const char*> kLooks[] = {
    {"button", R"({"image": {"color": "#e9a13b"}, "button": {}})"},
    {"toggle", R"({"image": {"color": "#7fb069"}, "toggle": {}})"},
    {"text", R"({"text": {"text": "%s", "size": 24, "color": "#4a2c1a"}})"},
    {"image", R"({"image": {"color": "#c9b79c"}})"},
    {"raw_image", R"({"raw_image": {"color": "#c9b79c"}})"},
    {"input_field", R"({"image": {"color": "#ffffff"}, "input_field": {}})"},
    {"scroll_bar", R"({"image": {"color": "#8a6d52"}, "scroll_bar": {"handle": "handle"},
                       "children": {"handle": {"image": {"color": "#e9a13b"}}}})"},
    {"scroll_view", R"({"rect_mask": {}, "scroll_view": {"content": "content"}, "children": {"content": {}}})"},
    {"animator", R"({"animator": "stand-in"})"},
};

constexpr const char* kWindow = R"({
  "canvas": {}, "canvas_scaler": {}, "raycaster": {}, "canvas_group": {}, "animator": "stand-in",
  "children": {
    "stand_in_back": {"rect": {"size": [1290, 700]}, "image": {"color": "#f3e4cbf0"}},
    "stand_in_name": {"rect": {"size": [1200, 40], "position": [0, 325]}, "text": {"text": "%s", "size": 26, "color": "#8a6d52"}}
  }
})";
constexpr const char* kPiece = R"({
  "animator": "stand-in",
  "children": {"stand_in_picture": {"position": [0, 0], "sprite": {"size": [0.9, 0.9], "color": "#c9b79c"}}}
})";

// The name goes through Data's printer so that quotes and the like come out escaped; its outer
// quotes are cut because the template has its own. Only the first %s is filled.
Data Named(std::string json, const std::string& name) {
  const std::size_t at = json.find("%s");
  if (at != json.npos) {
    const std::string quoted = Data(name).Print();
    json.replace(at, 2, quoted.substr(1, quoted.size() - 2));
  }
  return Data::Parse(json);
}

bool IsCell(const StandIn& stand_in, const SceneObject& object) {
  return std::any_of(stand_in.cells.begin(), stand_in.cells.end(), [&](const auto& cell) { return cell == &object; });
}

bool IsInCell(const StandIn& stand_in, const SceneObject* object) {
  while (object && !IsCell(stand_in, *object)) object = object->Parent();
  return object != nullptr;
}

// An object outside all cells becomes the next cell of a grid with five columns; one within a cell
// fills its parent instead, so that nested parts stay together. Index 7 gives column 2 and row 1,
// so it sits at x = (2 - 2) * 250 = 0 and y = 250 - 92 = 158.
void Place(StandIn& stand_in, SceneObject& object) {
  Data rect = Data::Parse(R"({"anchor_min": [0, 0], "anchor_max": [1, 1], "size": [0, 0]})");
  if (!IsInCell(stand_in, object.Parent())) {
    const int index = static_cast<int>(stand_in.cells.size());
    const Vec2 at{static_cast<float>(index % kColumns - kColumns / 2) * kCell.x, 250 - static_cast<float>(index / kColumns) * kCell.y};
    stand_in.cells.push_back(&object);
    rect = Data::Record();
    rect.Put("size", WriteValue(FieldScope{}, kCell * 0.9f));
    rect.Put("position", WriteValue(FieldScope{}, at));
  }
  ApplyLayout(object, Data::Record({{"rect", rect}}), stand_in.layout);
}

}  // namespace

void SetSavesLayouts(bool saves) { saves_layouts = saves; }

void StandIn::OnDisabled() {
  // The order matters: is_saved is set only while saving is on, and then at once, so the question
  // is settled a single time. An existing layout is never overwritten.
  if (!saves_layouts || std::exchange(is_saved, true) || HasLayout(layout)) return;
  SaveLayout(Owner(), layout);
  Report(LogKind::Info, "Layout " + layout + " was written as the start of a real one");
}

void MakeStandIn(SceneObject& root, const std::string& layout) {
  root.Add<StandIn>().layout = layout;
  ApplyLayout(root, Named(layout.starts_with("ui/") ? kWindow : kPiece, layout), layout);
}

SceneObject* StandInChild(SceneObject& from, std::string_view path) {
  auto* stand_in = from.GetInParents<StandIn>();
  if (!stand_in || path.empty()) return nullptr;
  SceneObject* object = &from;
  while (!path.empty()) {
    const std::size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    path = slash == path.npos ? std::string_view() : path.substr(slash + 1);
    SceneObject* child = object->Find(name);
    if (!child) {
      child = &SceneObject::Create(std::string(name), object);
      if (path.empty()) Place(*stand_in, *child);
      else ApplyLayout(*child, Data::Parse(R"({"rect": {"anchor_min": [0, 0], "anchor_max": [1, 1], "size": [0, 0]}})"), stand_in->layout);
    }
    object = child;
  }
  return object;
}

bool DressStandIn(SceneObject& object, std::string_view component) {
  auto* stand_in = object.GetInParents<StandIn>();
  if (!stand_in) return false;
  const ComponentClass* known = ComponentClass::Find(component);
  if (!known || known->on(object)) return true;
  for (const auto& [name, looks] : kLooks)
    if (name == component) ApplyLayout(object, Named(looks, object.Name()), stand_in->layout);
  // The label borrows row 2 of kLooks, the "text" one, so that row must keep its place.
  if ((component == "button" || component == "toggle") && !object.Find("stand_in_name"))
    ApplyLayout(SceneObject::Create("stand_in_name", &object), Named(kLooks[2].second, object.Name()), stand_in->layout);
  return true;
}

}  // namespace engine
