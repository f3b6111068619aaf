// Writes objects as layouts.
#include <filesystem>

#include "engine/base/error.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/layout_rectangle.h"
#include "engine/canvas/rect_transform.h"
#include "engine/content/layout.h"
#include "engine/device/files.h"
#include "engine/scene/component_class.h"
#include "engine/scene/layers.h"

namespace engine {
namespace {

// FreshFields tells what a fresh component says of itself; the component needs an object to stand on.
Data FreshFields(const ComponentClass& known) {
  // The object is switched off before the component is attached, so the component is set up on an
  // inactive object.
  SceneObject& object = SceneObject::Create("fresh");
  object.SetActive(false);
  const Component& fresh = object.Attach(known.type->make(), *known.type);
  Data fields = Data::Record();
  // The values are written out before the object is destroyed, since fresh is a reference to a
  // component that stands on it.
  for (const auto& field : known.fields) fields.Put(field->name, field->Write(fresh, {&object}));
  object.Destroy();
  return fields;
}

// Each field is compared with that of a fresh component, and just the differences are kept, so an
// untouched component gives an empty record.
Data DescribeComponent(const Component& component, const ComponentClass& known, SceneObject& root) {
  const Data fresh = FreshFields(known);
  Data fields = Data::Record();
  for (const auto& field : known.fields) {
    Data value = field->Write(component, {&root});
    // A whole field stands for the entire component: its value is returned even if it equals the
    // fresh one, and "enabled" is not written beside it.
    if (field->name == known.whole_field) return value;
    if (value != fresh[field->name]) fields.Put(field->name, std::move(value));
  }
  if (!component.IsEnabled()) fields.Put("enabled", false);
  if (known.name == "rect") return ShortenRectangle(fields);
  // If the short field is the sole difference, its bare value replaces the record. A disabled
  // component has "enabled" as a second member and so keeps the record.
  if (fields.Members().size() == 1 && fields.Members()[0].first == known.short_field) return fields.Members()[0].second;
  return fields;
}

// The position is left out where a rectangle holds it, and for the root, whose place is not part
// of the layout.
void DescribePlacement(const SceneObject& object, bool is_root, Data& node) {
  const FieldScope scope;
  const Transform& transform = object.transform;
  if (!HasRectangle(object) && !is_root) node.Put("position", WriteValue(scope, transform.LocalPosition()));
  if (const Vec3 angles = transform.LocalEuler(); !(angles == Vec3{})) {
    // A turn about z alone becomes one number: (0, 0, 90) is written as 90, while (0, 45, 90)
    // stays a vector.
    const bool flat = angles.x == 0 && angles.y == 0;
    node.Put("rotation", flat ? WriteValue(scope, angles.z) : WriteValue(scope, angles));
  }
  // An even scale becomes one number too: (2, 2, 2) is written as 2, but (2, 2, 1) in full.
  if (const Vec3 scale = transform.LocalScale(); !(scale == Vec3::One()))
    node.Put("scale", scale == Vec3::One() * scale.x ? WriteValue(scope, scale.x) : WriteValue(scope, scale));
}

Data Describe(SceneObject& object, SceneObject& root) {
  Data node = Data::Record();
  if (!object.IsActiveSelf() && &object != &root) node.Put("active", false);
  if (object.Layer() != 0) node.Put("layer", RenderLayerName(object.Layer()));
  const auto* canvas = object.Get<Canvas>();
  const bool follows_camera = canvas && canvas->IsRoot();
  // For a root canvas neither the placement nor, further down, the "rect" component is written.
  if (!follows_camera) DescribePlacement(object, &object == &root, node);
  for (const auto& component : object.Components()) {
    const ComponentClass* known = component->IsGone() ? nullptr : ComponentClass::Of(*component);
    if (!known || (follows_camera && known->name == "rect")) continue;
    Data fields = DescribeComponent(*component, *known, root);
    // Below the root, a rectangle that fills its parent is left out. The root writes its own even
    // then.
    const bool is_understood = known->name == "rect" && &object != &root && fields == FillingRectangle();
    if (!is_understood) node.Put(known->name, std::move(fields));
  }
  Data children = Data::Record();
  for (int i = 0; i < object.ChildCount(); ++i)
    if (!object.Child(i).IsGone()) children.Put(object.Child(i).Name(), Describe(object.Child(i), root));
  if (!children.Members().empty()) node.Put("children", std::move(children));
  return node;
}

}  // namespace

Data DescribeLayout(const SceneObject& root) {
  auto& object = const_cast<SceneObject&>(root);  // only read; the fields' scope wants it so
  return Describe(object, object);
}

void SaveLayout(const SceneObject& root, std::string_view path) {
  const auto file = Below(GameFolders().content / "layouts", std::string(path) + ".json");
  if (!file || path.empty()) throw Error("No layout can be called " + std::string(path));
  std::error_code problem;
  std::filesystem::create_directories(file->parent_path(), problem);
  // The file is written only if the folders could be made, so the error tells of the first step
  // that failed.
  if (!problem) problem = WriteFile(*file, DescribeLayout(root).Print() + '\n');
  if (problem) throw Error("Layout " + file->string() + " can't be written: " + problem.message());
}

}  // namespace engine
