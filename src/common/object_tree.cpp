/*
 * Finds, copies and changes objects in a scene tree. The recursive functions go depth first, an
 * object before its children, and the ones for draw order and renderers share two private walkers.
 * Lookups that may fail come in two kinds: the Find functions answer null, while GetChild and
 * FailMissingComponent throw an error that names the object's full path. Both material functions
 * ask SkipRenderer first, so what it excludes keeps its look.
 */
#include "common/object_tree.h"

#include <cxxabi.h>

#include <cstdlib>
#include <limits>
#include <memory>

#include "common/demo_behaviour.h"
#include "engine/base/error.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/material.h"
#include "engine/drawing/sprite_mask.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/tile_map.h"
#include "engine/scene/component_class.h"
#include "engine/scene/layers.h"

namespace game {
namespace {

constexpr std::string_view CLONE_SUFFIX = "(Clone)";

template <class Visit>
void ForEachRenderer(const SceneObject& object, Visit visit) {
  for (const auto& component : object.Components())
    if (auto* renderer = dynamic_cast<Renderer*>(component.get())) visit(*renderer);
  for (int i = 0; i < object.ChildCount(); ++i) ForEachRenderer(object.Child(i), visit);
}

// ForEachPlace visits all that has a place of its own in the draw order: on the board, texts hang on canvases in the
// world.
template <class Visit>
void ForEachPlace(const SceneObject& object, Visit visit) {
  // The visitor gets references and writes through them. A canvas in another mode is passed over,
  // but its children are still visited.
  for (const auto& component : object.Components()) {
    if (auto* renderer = dynamic_cast<Renderer*>(component.get()))
      visit(renderer->order, renderer->sorting_layer);
    else if (auto* canvas = dynamic_cast<Canvas*>(component.get()); canvas && canvas->Mode() == CanvasMode::World)
      visit(canvas->order, canvas->sorting_layer);
  }
  for (int i = 0; i < object.ChildCount(); ++i) ForEachPlace(object.Child(i), visit);
}

}  // namespace

std::string BareName(const std::type_info& type) {
  int status = 0;
  // __cxa_demangle allocates with malloc, so the result must go to free, not delete. On failure it
  // is null and the raw type name serves instead.
  const std::unique_ptr<char, decltype(&std::free)> full(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                         std::free);
  const std::string name = status == 0 ? full.get() : type.name();
  // Cuts the namespaces: "game::IdRef" becomes "IdRef".
  const auto colon = name.rfind(':');
  return colon == name.npos ? name : name.substr(colon + 1);
}

void RegisterCommonComponents() {
  ComponentClass::Register<SkipRenderComponent>();
  ComponentClass::Register<IdRef>();
  ComponentClass::Register<StringDataComponent>();
  ComponentClass::Register<AudioClipLink>();
  ComponentClass::Register<DemoBehaviour>();
}

SceneObject* FindChild(const SceneObject& object, std::string_view name) {
  return object.Find(name);
}

SceneObject& GetChild(SceneObject& object, std::string_view name) {
  if (SceneObject* child = object.Find(name)) return *child;
  if (SceneObject* stand_in = StandInChild(object, name)) return *stand_in;
  throw Error("Child not found " + std::string(name) + " in " + GetFullPath(object));
}

// The search includes current itself. An object matches if its parent's Find answers it for that
// name, so among namesakes under one parent only that one can match. With only_active, an inactive
// match is passed over, yet its children are still searched.
SceneObject* FindRecursive(SceneObject& current, std::string_view name, bool only_active) {
  const SceneObject* parent = current.Parent();
  const bool is_first = parent ? parent->Find(name) == &current : current.Name() == name;
  if (is_first && (!only_active || current.IsActive())) return &current;
  for (int i = 0; i < current.ChildCount(); ++i)
    if (SceneObject* found = FindRecursive(current.Child(i), name, only_active)) return found;
  return nullptr;
}

std::string GetFullPath(const SceneObject& object) {
  return object.Path();
}

// Climbs from the object and puts each name in front. The first node that fails the condition ends
// the path and isn't part of it; if that is the object itself, the path is empty.
std::string GetPathWhile(const SceneObject& object, const std::function<bool(const SceneObject&)>& condition) {
  std::string path;
  for (const SceneObject* node = &object; node && condition(*node); node = node->Parent())
    path = path.empty() ? node->Name() : node->Name() + "/" + path;
  return path;
}

// For Root/Board(Clone)/Cell/Icon this gives "Cell/Icon". Without a clone above, the path runs up
// to the root.
std::string GetPathUntilClone(const SceneObject& object) {
  return GetPathWhile(object, [](const SceneObject& node) { return !node.Name().ends_with(CLONE_SUFFIX); });
}

// The copy goes under the template's own parent and then takes its local transform, so it stands
// exactly where the template does.
SceneObject& CloneTpl(const SceneObject& tpl) {
  SceneObject& copy = tpl.Clone(tpl.Parent());
  copy.transform.CopyLocalFrom(tpl.transform);
  return copy;
}

// Only direct children change; deeper objects keep their own flags.
void SetActiveAllChildren(SceneObject& object, bool flag) {
  for (int i = 0; i < object.ChildCount(); ++i) object.Child(i).SetActive(flag);
}

// An object on except_layer stops the descent, so everything below it keeps its layer too,
// whatever that is.
void SetLayerRecursive(SceneObject& object, int layer, int except_layer) {
  if (object.Layer() == except_layer) return;
  object.SetLayer(layer);
  for (int i = 0; i < object.ChildCount(); ++i) SetLayerRecursive(object.Child(i), layer, except_layer);
}

// Everything ends up with the same order, so differences within the tree are lost;
// AddRendererSortingOrderRecursive keeps them. A null layer leaves the layers alone.
void SetRendererSortingOrderRecursive(SceneObject& object, std::int32_t order, const SortingLayer* layer) {
  ForEachPlace(object, [&](int& its_order, SortingLayer& its_layer) {
    if (layer) its_layer = *layer;
    its_order = order;
  });
}

// Shifts orders by the same amount: 1 and 3 plus 10 become 11 and 13, so parts still overlap as
// before.
void AddRendererSortingOrderRecursive(SceneObject& object, std::int32_t add_order, const SortingLayer* layer,
                                      bool with_sprite_mask) {
  ForEachPlace(object, [&](int& its_order, SortingLayer& its_layer) {
    if (layer) its_layer = *layer;
    its_order += add_order;
  });
  if (!with_sprite_mask) return;
  for (SpriteMask* mask : GetComponentsRecursive<SpriteMask>(object)) {
    // The extreme values stand for a range without a bound. Adding to them could overflow or turn
    // them into ordinary bounds, so they stay.
    if (mask->front_order != std::numeric_limits<int>::max()) mask->front_order += add_order;
    if (mask->back_order != std::numeric_limits<int>::min()) mask->back_order += add_order;
  }
}

// World canvases aren't visited here, unlike in the sorting functions.
void EnableRenderersRecursive(SceneObject& object, bool enabled) {
  ForEachRenderer(object, [enabled](Renderer& renderer) { renderer.SetEnabled(enabled); });
}

void FailMissingComponent(const SceneObject& object, const std::type_info& component) {
  throw Error("Object " + GetFullPath(object) + " must have component " + BareName(component) + "\n");
}

Sprite* GetSprite(const SceneObject* object) {
  if (!object) return nullptr;
  // A SpriteRenderer decides even if its sprite is null; the Image is asked only when there is no
  // such renderer.
  if (const auto* renderer = GetFirstComponent<SpriteRenderer>(*object)) return renderer->sprite.Get();
  if (const auto* image = GetFirstComponent<Image>(*object)) return image->sprite.Get();
  return nullptr;
}

void SetAlpha(Image& image, float alpha) {
  image.color.a = alpha;
}
Vec2 CalcViewportExtents(const Camera& camera) {
  return camera.HalfExtents();
}

// True means hands off. The null test must come first, since typeid on a dereferenced null pointer
// throws. The types are compared exactly, so a class derived from SpriteRenderer or TileLayer is
// skipped as well.
bool SkipRenderer(const Renderer* renderer) {
  if (!renderer || renderer->IsGone()) return true;
  const std::type_info& kind = typeid(*renderer);
  if (kind != typeid(SpriteRenderer) && kind != typeid(TileLayer)) return true;
  const SceneObject& object = renderer->Owner();
  return object.Layer() == RenderLayer("lighting") || object.Get<SkipRenderComponent>();
}

void ChangeSpriteMaterial(SceneObject& object, const std::string& material) {
  for (Renderer* renderer : GetComponentsRecursive<Renderer>(object))
    if (!SkipRenderer(renderer)) renderer->LoadMaterial(material);
}

void SetSpriteMaterialColor(Renderer& renderer, Color color) {
  if (!SkipRenderer(&renderer)) renderer.OwnMaterial().SetColor("_Color", color);
}

// Unset means negative infinity in all three coordinates; a zero vector is a real position, and
// one finite coordinate is enough to count as set.
bool IsEmpty(Vec3 vector) {
  constexpr float UNSET = -std::numeric_limits<float>::infinity();
  return vector.x == UNSET && vector.y == UNSET && vector.z == UNSET;
}

}  // namespace game
