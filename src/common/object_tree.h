// Helpers on the scene's objects: children that must exist, paths, render layers and sorting orders of whole subtrees.
// A stand-in layout makes the child or component that is asked for; a real one that lacks it is an error.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/content/stand_in.h"
#include "engine/drawing/renderer.h"
#include "engine/scene/scene_object.h"

namespace engine {
class Camera;
class Image;
class Material;
class Sprite;
}  // namespace engine

namespace game {

// SkipRenderComponent marks an object whose picture keeps its material.
class SkipRenderComponent : public Component {
 public:
  static constexpr const char* NAME = "skip_render";
  static void Fields(auto&) {}
};

// IdRef is an item's number on the object that shows it, or a room's on its parent object.
class IdRef : public Component {
 public:
  static constexpr const char* NAME = "id_ref";
  static void Fields(auto& field) { field("id", &IdRef::id); }
  std::uint32_t id = 0;
};

// StringDataComponent holds one text that is set in a layout.
class StringDataComponent : public Component {
 public:
  static constexpr const char* NAME = "string_data";
  static void Fields(auto& field) { field("data", &StringDataComponent::data); }
  std::string data;
};

// AudioClipLink names what a sound template plays.
class AudioClipLink : public Component {
 public:
  static constexpr const char* NAME = "clip_link";
  static void Fields(auto& field) { field("clip", &AudioClipLink::clip); }
  std::string clip;
};

void RegisterCommonComponents();  // so that layouts may name them

SceneObject& GetChild(SceneObject& object, std::string_view name);  // throws "Child not found ..."
SceneObject* FindChild(const SceneObject& object, std::string_view name);
// FindRecursive goes parents first, and begins with the object itself. Among siblings of one name only the first is
// ever found.
SceneObject* FindRecursive(SceneObject& current, std::string_view name, bool only_active = false);
inline SceneObject* FindChildRecursive(SceneObject& object, std::string_view name) {
  return FindRecursive(object, name);
}

std::string GetFullPath(const SceneObject& object);  // saved data is keyed by it
std::string GetPathWhile(const SceneObject& object, const std::function<bool(const SceneObject&)>& condition);
std::string GetPathUntilClone(const SceneObject& object);
inline bool BelongsTo(const SceneObject& object, const SceneObject& other) {
  return object.IsBelow(other);
}

// CloneTpl puts a copy beside the template, exactly where that stands.
SceneObject& CloneTpl(const SceneObject& tpl);
void SetActiveAllChildren(SceneObject& object, bool flag);
inline void ChildSetActive(SceneObject& object, bool activate) {
  SetActiveAllChildren(object, activate);
}
// SetLayerRecursive leaves out objects on the excepted layer with everything below them.
void SetLayerRecursive(SceneObject& object, int layer, int except_layer = -1);
inline void RestoreLocalSettingsToDefault(SceneObject& object) {
  object.transform.ResetLocal();
}

// Sorting orders are changed for every renderer and every text in the world below, hidden ones included. Without a
// layer, each keeps its own.
void SetRendererSortingOrderRecursive(SceneObject& object, std::int32_t order, const SortingLayer* layer = nullptr);
void AddRendererSortingOrderRecursive(SceneObject& object, std::int32_t add_order, const SortingLayer* layer = nullptr,
                                      bool with_sprite_mask = false);
inline void UpdateRendererSortingOrderRecursive(SceneObject& object, std::int32_t base_order,
                                                const SortingLayer* layer = nullptr) {
  AddRendererSortingOrderRecursive(object, base_order, layer);
}

// EnableRenderersRecursive uses the renderers' own switches.
void EnableRenderersRecursive(SceneObject& object, bool enabled);

std::string BareName(const std::type_info& type);  // of a class, without its namespace
[[noreturn]] void FailMissingComponent(const SceneObject& object, const std::type_info& component);

template <class T>
T& AddComponentOnce(SceneObject& object) {
  return object.GetOrAdd<T>();
}

template <class T>
T& AsComponent(SceneObject& object) {
  if (T* found = object.Get<T>()) return *found;
  if (T* stand_in = StandInComponent<T>(object)) return *stand_in;
  FailMissingComponent(object, typeid(T));
}

// GetChild gives the first component on the object or below, on active objects only.
template <class T>
T& GetChild(SceneObject& object) {
  if (T* found = object.GetInChildren<T>()) return *found;
  if (T* stand_in = StandInComponent<T>(object)) return *stand_in;
  FailMissingComponent(object, typeid(T));
}

template <class T>
T& GetChild(SceneObject& object, std::string_view name) {
  return AsComponent<T>(GetChild(object, name));
}

// FindChild gives none when the child is missing; a child without the component is an error.
template <class T>
T* FindChild(SceneObject& object, std::string_view name) {
  SceneObject* child = FindChild(object, name);
  return child ? &AsComponent<T>(*child) : nullptr;
}

// GetFirstComponent looks on the object, then below it, on hidden ones too.
template <class T>
T* GetFirstComponent(const SceneObject& object) {
  return object.GetInChildren<T>(Search::AlsoInactive);
}

template <class T>
std::vector<T*> GetComponentsRecursive(const SceneObject& object) {
  std::vector<T*> found;
  object.CollectInChildren<T>(found);
  return found;
}

// GetSprite gives the picture that an object shows first, as a sprite or an image; none for one that shows nothing.
Sprite* GetSprite(const SceneObject* object);
void SetAlpha(Image& image, float alpha);
Vec2 CalcViewportExtents(const Camera& camera);  // half of what an orthographic camera sees, in units

// Materials change on sprites and tile maps alone, but not on the lighting layer or where a mark forbids it.
bool SkipRenderer(const Renderer* renderer);
void ChangeSpriteMaterial(SceneObject& object, const std::string& material);
void SetSpriteMaterialColor(Renderer& renderer, Color color);  // of its own material

// An empty offset has not been set: all three values are minus infinity.
bool IsEmpty(Vec3 vector);

}  // namespace game
