#include "engine/layout.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <memory>

#include "engine/canvas.h"
#include "engine/component_class.h"
#include "engine/error.h"
#include "engine/files.h"
#include "engine/layers.h"
#include "engine/log.h"
#include "engine/rect_transform.h"
#include "engine/stand_in.h"

namespace engine {
namespace {

constexpr int kDeepestNesting = 16;  // of layouts within layouts

// Files read so far; none for those that are absent or broken.
std::map<std::string, std::shared_ptr<const Data>, std::less<>> files;

std::string FileOf(std::string_view path) {
  return ContentFile("layouts", path);
}

std::shared_ptr<const Data> ReadLayout(std::string_view path) {
  const std::string file = FileOf(path);
  if (const auto known = files.find(file); known != files.end()) return known->second;
  std::shared_ptr<const Data> layout;
  if (HasLayout(path)) {
    try {
      layout = std::make_shared<const Data>(Data::Load(file));
      if (!layout->IsRecord()) throw Error("a layout is a record");
    } catch (const Error& error) {
      layout = nullptr;
      ReportOnce(LogKind::Error, "Layout " + std::string(path) + " is broken: " + error.what(), file);
    }
  }
  return files[file] = layout;
}

const Data& FillingRectangle() {
  static const Data fill = Data::Parse(R"({"anchor_min": [0, 0], "anchor_max": [1, 1], "size": [0, 0]})");
  return fill;
}

// Canvases make theirs when they are created.
bool HasRectangle(const SceneObject& object) {
  return object.Get<RectTransform>() || object.Get<Canvas>();
}

// The short ways to hang a rectangle on its parent's: "anchor" by name, "fill" with distances from the sides.
Data SpellOutRectangle(const Data& rect) {
  struct Anchor {
    std::string_view name;
    Vec2 min, max;
  };
  static constexpr Anchor anchors[] = {
      {"center", {0.5f, 0.5f}, {0.5f, 0.5f}}, {"left", {0, 0.5f}, {0, 0.5f}},
      {"right", {1, 0.5f}, {1, 0.5f}},        {"top", {0.5f, 1}, {0.5f, 1}},
      {"bottom", {0.5f, 0}, {0.5f, 0}},       {"top_left", {0, 1}, {0, 1}},
      {"top_right", {1, 1}, {1, 1}},          {"bottom_left", {0, 0}, {0, 0}},
      {"bottom_right", {1, 0}, {1, 0}},       {"left_edge", {0, 0}, {0, 1}},
      {"right_edge", {1, 0}, {1, 1}},         {"top_edge", {0, 1}, {1, 1}},
      {"bottom_edge", {0, 0}, {1, 0}}};
  Data full = Data::Record();
  for (const auto& [name, value] : rect.Members()) {
    Insets inside;
    const auto anchor = std::find_if(std::begin(anchors), std::end(anchors), [&](const Anchor& a) {
      return name == "anchor" && value.Text() == a.name;
    });
    if (anchor != std::end(anchors)) {
      full.Put("anchor_min", WriteValue({}, anchor->min));
      full.Put("anchor_max", WriteValue({}, anchor->max));
    } else if (name == "fill" && ReadValue(value, {}, inside)) {
      full.Put("anchor_min", WriteValue({}, Vec2{0, 0}));
      full.Put("anchor_max", WriteValue({}, Vec2{1, 1}));
      full.Put("size", WriteValue({}, Vec2{-inside.Width(), -inside.Height()}));
      full.Put("position",
               WriteValue({}, Vec2{(inside.left - inside.right) / 2, (inside.bottom - inside.top) / 2}));
    } else {
      full.Put(name, value);
    }
  }
  return full;
}

// Builds the tree first and sets the fields afterwards, so that these may name any object of the layout.
class Builder {
 public:
  Builder(SceneObject& top, std::string name) : top_(top), name_(std::move(name)) {}

  void Build(SceneObject& object, const Data& node, SceneObject& root, int depth = 0) {
    if (!node.IsRecord()) return Complain(object, "is no record");
    if (const Data& base = node["layout"]; !base.IsNone()) BuildOn(object, base, depth);
    for (const auto& [key, value] : node.Members()) {
      if (key == "children" || key == "layout") continue;
      if (!SetOwn(object, key, value)) AddComponent(object, key, value, root);
    }
    if (!HasRectangle(object) && node["position"].IsNone() && object.Parent() &&
        HasRectangle(*object.Parent()))
      AddComponent(object, "rect", FillingRectangle(), root);
    for (const auto& [path, child] : node["children"].Members())
      Build(Child(object, path), child, root, depth);
  }

  void SetFields() {
    for (const Pending& pending : pending_) {
      const ComponentClass& known = *pending.known;
      const Data& data = *pending.data;
      const FieldScope scope{pending.root};
      if (!known.whole_field.empty()) {
        SetField(pending, known.whole_field, data, scope);
      } else if (!data.IsRecord()) {
        if (!data.IsBool()) SetField(pending, known.short_field, data, scope);
      } else {
        for (const auto& [name, value] : data.Members()) SetField(pending, name, value, scope);
      }
    }
  }

 private:
  struct Pending {
    Component* component;
    const ComponentClass* known;
    const Data* data;
    SceneObject* root;
  };

  void BuildOn(SceneObject& object, const Data& base, int depth) {
    auto layout = base.IsText() && depth < kDeepestNesting ? ReadLayout(base.Text()) : nullptr;
    if (!layout) return Complain(object, "takes after a layout that is not there: " + base.Text());
    kept_.push_back(layout);
    Build(object, *layout, object, depth + 1);
  }

  // "a/b/c" stands for nested objects; those that exist are added to.
  SceneObject& Child(SceneObject& parent, std::string_view path) {
    const std::size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    SceneObject* child = parent.Find(name);
    if (!child) child = &SceneObject::Create(std::string(name), &parent);
    if (slash == path.npos) return *child;
    if (!HasRectangle(*child) && HasRectangle(parent))
      AddComponent(*child, "rect", FillingRectangle(), *child);
    return Child(*child, path.substr(slash + 1));
  }

  bool SetOwn(SceneObject& object, std::string_view key, const Data& value) {
    const FieldScope scope;
    Transform& transform = object.transform;
    bool fits = true;
    if (key == "active") {
      // The top itself waits until everything is in place.
      bool active = true;
      if ((fits = ReadValue(value, scope, active)) && &object != &top_) object.SetActive(active);
    } else if (key == "layer") {
      const int layer = RenderLayer(value.Text());
      if ((fits = layer >= 0)) object.SetLayer(layer);
    } else if (key == "position") {
      Vec3 position;
      if ((fits = value.IsList() && ReadValue(value, scope, position))) transform.SetLocalPosition(position);
    } else if (key == "rotation") {
      Vec3 angles{0, 0, static_cast<float>(value.Number())};
      if ((fits = value.IsNumber() || ReadValue(value, scope, angles))) transform.SetLocalEuler(angles);
    } else if (key == "scale") {
      Vec3 scale = Vec3::One();
      if ((fits = ReadValue(value, scope, scale))) transform.SetLocalScale(scale);
    } else {
      return false;
    }
    if (!fits) Complain(object, "\"" + std::string(key) + "\" can't be " + value.Print());
    return true;
  }

  void AddComponent(SceneObject& object, const std::string& name, const Data& data, SceneObject& root) {
    const ComponentClass* known = ComponentClass::Find(name);
    if (!known) return Complain(object, "no component is called \"" + name + "\"");
    Component* component = known->on(object);
    if (!component) component = &object.Attach(known->type->make(), *known->type);
    const Data* fields = &data;
    if (name == "rect" && data.IsRecord()) {
      kept_.push_back(std::make_shared<const Data>(SpellOutRectangle(data)));
      fields = kept_.back().get();
    }
    pending_.push_back({component, known, fields, &root});
  }

  void SetField(const Pending& pending, const std::string& name, const Data& data, const FieldScope& scope) {
    Component& component = *pending.component;
    const ComponentField* field = pending.known->Field(name);
    const std::string label = pending.known->name + (name.empty() ? "" : "." + name);
    if (field) {
      if (!field->Read(component, data, scope))
        Complain(component.Owner(), label + " can't be " + data.Print());
    } else if (name == "enabled" && data.IsBool()) {
      component.SetEnabled(data.Bool());
    } else {
      Complain(component.Owner(), "there is no " + label);
    }
  }

  void Complain(const SceneObject& object, const std::string& text) {
    ReportOnce(LogKind::Error, "Layout " + name_ + ", " + object.Path() + ": " + text, FileOf(name_));
  }

  SceneObject& top_;
  std::string name_;
  std::vector<Pending> pending_;
  std::vector<std::shared_ptr<const Data>> kept_;  // pending fields point into these
};

// What a fresh component says of itself; it needs an object to stand on.
Data FreshFields(const ComponentClass& known) {
  SceneObject& object = SceneObject::Create("fresh");
  object.SetActive(false);
  const Component& fresh = object.Attach(known.type->make(), *known.type);
  Data fields = Data::Record();
  for (const auto& field : known.fields) fields.Put(field->name, field->Write(fresh, {&object}));
  object.Destroy();
  return fields;
}

Data DescribeComponent(const Component& component, const ComponentClass& known, SceneObject& root) {
  const Data fresh = FreshFields(known);
  Data fields = Data::Record();
  for (const auto& field : known.fields) {
    Data value = field->Write(component, {&root});
    if (field->name == known.whole_field) return value;
    if (value != fresh[field->name]) fields.Put(field->name, std::move(value));
  }
  if (!component.IsEnabled()) fields.Put("enabled", false);
  if (fields.Members().size() == 1 && fields.Members()[0].first == known.short_field)
    return fields.Members()[0].second;
  return fields;
}

Data Describe(SceneObject& object, SceneObject& root) {
  const FieldScope scope{&root};
  Data node = Data::Record();
  if (!object.IsActiveSelf() && &object != &root) node.Put("active", false);
  if (object.Layer() != 0) node.Put("layer", RenderLayerName(object.Layer()));
  const Transform& transform = object.transform;
  if (!HasRectangle(object) && &object != &root)
    node.Put("position", WriteValue(scope, transform.LocalPosition()));
  if (const Vec3 angles = transform.LocalEuler(); !(angles == Vec3{})) {
    const bool flat = angles.x == 0 && angles.y == 0;
    node.Put("rotation", flat ? WriteValue(scope, angles.z) : WriteValue(scope, angles));
  }
  if (const Vec3 scale = transform.LocalScale(); !(scale == Vec3::One()))
    node.Put("scale", scale == Vec3::One() * scale.x ? WriteValue(scope, scale.x) : WriteValue(scope, scale));
  for (const auto& component : object.Components()) {
    const ComponentClass* known = component->IsGone() ? nullptr : ComponentClass::Of(*component);
    if (known) node.Put(known->name, DescribeComponent(*component, *known, root));
  }
  Data children = Data::Record();
  for (int i = 0; i < object.ChildCount(); ++i)
    if (!object.Child(i).IsGone()) children.Put(object.Child(i).Name(), Describe(object.Child(i), root));
  if (!children.Members().empty()) node.Put("children", std::move(children));
  return node;
}

}  // namespace

bool HasLayout(std::string_view path) {
  return std::filesystem::is_regular_file(FileOf(path));
}

SceneObject& MakeLayout(std::string_view path, SceneObject* parent, bool active) {
  const std::string name(path.substr(path.rfind('/') + 1));
  SceneObject& object = SceneObject::Create(name + "(Clone)", parent);
  object.SetActive(false);
  const auto layout = ReadLayout(path);
  if (layout)
    ApplyLayout(object, *layout, std::string(path));
  else
    MakeStandIn(object, std::string(path));
  const bool hidden = layout && (*layout)["active"].IsBool() && !(*layout)["active"].Bool();
  object.SetActive(active && !hidden);
  return object;
}

void ApplyLayout(SceneObject& object, const Data& layout, const std::string& name) {
  const bool active = object.IsActiveSelf();
  object.SetActive(false);
  Builder builder(object, name);
  builder.Build(object, layout, object);
  builder.SetFields();
  object.SetActive(active);
}

Data DescribeLayout(const SceneObject& root) {
  auto& object = const_cast<SceneObject&>(root);  // only read; the fields' scope wants it so
  return Describe(object, object);
}

void SaveLayout(const SceneObject& root, std::string_view path) {
  const std::string file = FileOf(path);
  if (file.empty()) throw Error("No layout can be called " + std::string(path));
  std::error_code problem;
  std::filesystem::create_directories(std::filesystem::path(file).parent_path(), problem);
  if (!problem) problem = WriteFile(file, DescribeLayout(root).Print() + '\n');
  if (problem) throw Error("Layout " + file + " can't be written: " + problem.message());
}

}  // namespace engine
