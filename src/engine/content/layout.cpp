#include "engine/content/layout.h"

#include <map>
#include <memory>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/layout_rectangle.h"
#include "engine/canvas/rect_transform.h"
#include "engine/content/content.h"
#include "engine/content/layout_values.h"
#include "engine/content/stand_in.h"
#include "engine/scene/component_class.h"
#include "engine/scene/layers.h"

namespace engine {
namespace {

constexpr int DEEPEST_NESTING = 16;  // of layouts within layouts
constexpr std::size_t LONGEST_PATH = 500;

constexpr const char* TABLE_OF_VARIANTS = "variants";
const Data AS_IT_COMES = true;

// `files` has what was read so far; none for those that are broken.
std::map<std::string, std::shared_ptr<const Data>, std::less<>> files;

std::string FileOf(std::string_view path) {
  return FindContent("layouts", path);
}

std::shared_ptr<const Data> ReadFile(std::string_view path) {
  const std::string file = FileOf(path);
  if (const auto known = files.find(file); known != files.end()) return known->second;
  if (!HasContent(file)) return nullptr;
  std::shared_ptr<const Data> layout;
  try {
    layout = std::make_shared<const Data>(Data::Load(file));
    if (!layout->IsRecord()) throw Error("a layout is a record");
  } catch (const Error& error) {
    layout = nullptr;
    ReportOnce(LogKind::Error, "Layout " + std::string(path) + " is broken: " + error.what(), file);
  }
  return files[file] = layout;
}

// "a/b/c" may be the row "c" of the table in a/b/, or the row "b/c" of that in a/. A damaged layout may name a path of
// a thousand folders, and looking for a table in each takes seconds.
std::shared_ptr<const Data> FindVariant(std::string_view path) {
  if (path.size() > LONGEST_PATH) return nullptr;
  for (std::size_t slash = path.rfind('/'); slash != path.npos && slash > 0; slash = path.rfind('/', slash - 1)) {
    const auto table = ReadFile(std::string(path.substr(0, slash + 1)) + TABLE_OF_VARIANTS);
    if (!table) continue;
    if (const Data& row = (*table)[path.substr(slash + 1)]; row.IsRecord()) return {table, &row};
  }
  return nullptr;
}

std::shared_ptr<const Data> ReadLayout(std::string_view path) {
  auto layout = ReadFile(path);
  return layout ? layout : FindVariant(path);
}

// ReadBase asks for a base that is absent: it may lie in another package than the layout that takes after it, and that
// need not be open yet.
std::shared_ptr<const Data> ReadBase(const std::string& path) {
  auto layout = ReadLayout(path);
  const bool has_come = !layout && request_absent_layout && request_absent_layout(path);
  return has_come ? ReadLayout(path) : layout;
}

// Builder builds the tree first and sets the fields afterwards, so that these may name any object of the layout.
class Builder {
 public:
  Builder(SceneObject& top, std::string name) : top_(top), name_(std::move(name)) {}

  void Build(SceneObject& object, const Data& node, SceneObject& root, LayoutValues values = {}, int depth = 0) {
    if (!node.IsRecord()) return Complain(object, "is no record");
    values.Set(Fill(object, node["values"], values));
    values.SetDefaults(Fill(object, node["defaults"], values));
    if (const Data& base = node["layout"]; !base.IsNone()) {
      // An object with a rectangle of its own must not fill its parent because its base says nothing of one.
      if (!node["rect"].IsNone()) AddComponent(object, "rect", AS_IT_COMES, root);
      BuildOn(object, Fill(object, base, values), values, depth);
    }
    for (const auto& [key, written] : node.Members()) {
      if (key == "children" || key == "layout" || key == "values" || key == "defaults") continue;
      const Data& value = Fill(object, written, values);
      if (!SetOwn(object, key, value)) AddComponent(object, key, value, root);
    }
    if (!HasRectangle(object) && node["position"].IsNone() && object.Parent() && HasRectangle(*object.Parent()))
      AddComponent(object, "rect", FillingRectangle(), root);
    for (const auto& [written, child] : node["children"].Members()) {
      const std::string path = Fill(object, written, values).Text();
      Build(Child(object, path), child, root, values.ForChild(), depth);
    }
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

  void BuildOn(SceneObject& object, const Data& base, LayoutValues& values, int depth) {
    auto layout = base.IsText() && depth < DEEPEST_NESTING ? ReadBase(base.Text()) : nullptr;
    if (!layout) return Complain(object, "takes after a layout that is not there: " + base.Text());
    kept_.push_back(layout);
    Build(object, *layout, object, values, depth + 1);
    values.SetDefaults(Fill(object, (*layout)["defaults"], values));
  }

  // `Fill` puts the values that the data names in their places.
  const Data& Fill(const SceneObject& object, const Data& data, const LayoutValues& values) {
    if (!LayoutValues::AreNamedIn(data)) return data;
    try {
      return *kept_.emplace_back(std::make_shared<const Data>(values.PutInto(data)));
    } catch (const Error& error) {
      Complain(object, error.what());
      return data;
    }
  }

  // Child takes "a/b/c" for nested objects; those that exist are added to.
  SceneObject& Child(SceneObject& parent, std::string_view path) {
    const std::size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    SceneObject* child = parent.Find(name);
    if (!child) child = &SceneObject::Create(std::string(name), &parent);
    if (slash == path.npos) return *child;
    if (!HasRectangle(*child) && HasRectangle(parent)) AddComponent(*child, "rect", FillingRectangle(), *child);
    return Child(*child, path.substr(slash + 1));
  }

  bool SetOwn(SceneObject& object, std::string_view key, const Data& value) {
    const FieldScope scope;
    Transform& transform = object.transform;
    bool fits = true;
    if (key == "active") {
      // The top object itself waits until everything is in place.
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
    const auto label = [&] { return pending.known->name + (name.empty() ? "" : "." + name); };
    if (field) {
      if (!field->Read(component, data, scope)) Complain(component.Owner(), label() + " can't be " + data.Print());
    } else if (name == "enabled" && data.IsBool()) {
      component.SetEnabled(data.Bool());
    } else {
      Complain(component.Owner(), "there is no " + label() + " " + data.Print().substr(0, 80));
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

}  // namespace

bool HasLayout(std::string_view path) {
  const std::string file = FileOf(path);
  return files.contains(file) || HasContent(file) || FindVariant(path);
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

}  // namespace engine
