/*
 * Looks up by name the objects and strings an animation graph uses, and keeps the list of object
 * bindings. The Resolve methods return something usable or log an error, while the Find methods
 * quietly return null, so they also serve as a test for presence. Names are compared in list order
 * and the first match wins.
 */
#include "ui/graphs/animation_bindings_provider.h"

#include <algorithm>
#include <utility>

#include "common/object_tree.h"
#include "core/log.h"
#include "engine/scene/scene.h"
#include "ui/place.h"

namespace game {
namespace {

SceneObject* FindBelowFirstRoot(const std::string& path) {
  const auto& roots = Scenes::Get().Active().Roots();
  // A scene without roots gives null, and objects below any root but the first aren't found.
  return roots.empty() ? nullptr : Place(*roots.front()).Find(path);
}

void LogMissingObjectBinding(const std::string& name) {
  Log::Error("Object binding with name " + name + " not found");
}

}  // namespace

SceneObject* AnimationBindingsProvider::ResolveObject(const std::string& name) const {
  const AnimationGameObjectBindingItem* binding = FindObjectBinding(name);
  if (!binding) {
    LogMissingObjectBinding(name);
    return nullptr;
  }
  // An object that is set wins over the path. The path is searched anew on each call, since what
  // it finds isn't stored.
  if (binding->game_object) return binding->game_object.Get();
  if (binding->path.empty()) {
    Log::Error("Empty object binding path " + name);
    return nullptr;
  }
  SceneObject* found = FindBelowFirstRoot(binding->path);
  if (!found) Log::Error("Not found object at path " + binding->path + ", binding name: " + name);
  return found;
}

std::optional<std::string> AnimationBindingsProvider::ResolveString(const std::string& name) const {
  // An empty value still counts as found; nullopt is returned just for an unknown name.
  if (const AnimationStringBindingItem* binding = FindStringBinding(name)) return binding->value;
  Log::Error("String binding with name " + name + " not found");
  return std::nullopt;
}

const AnimationGameObjectBindingItem* AnimationBindingsProvider::FindObjectBinding(const std::string& name) const {
  const auto found = std::ranges::find(objects_bindings, name, &AnimationGameObjectBindingItem::name);
  // This points into the vector, so it must not be kept across adding or removing a binding.
  return found == objects_bindings.end() ? nullptr : &*found;
}

const AnimationStringBindingItem* AnimationBindingsProvider::FindStringBinding(const std::string& name) const {
  const auto found = std::ranges::find(strings_bindings, name, &AnimationStringBindingItem::name);
  return found == strings_bindings.end() ? nullptr : &*found;
}

void AnimationBindingsProvider::AddObjectBinding(AnimationGameObjectBindingItem item) {
  // The check comes first because removing an unknown name logs an error. The replacement goes to
  // the end: adding "a" to a, b leaves b, a.
  if (FindObjectBinding(item.name)) RemoveObjectBinding(item.name);
  objects_bindings.push_back(std::move(item));
}

void AnimationBindingsProvider::RemoveObjectBinding(const std::string& name) {
  const auto found = std::ranges::find(objects_bindings, name, &AnimationGameObjectBindingItem::name);
  if (found == objects_bindings.end()) return LogMissingObjectBinding(name);
  // One binding goes, the first of that name; a later one with the same name would then be found
  // instead.
  objects_bindings.erase(found);
}

}  // namespace game
