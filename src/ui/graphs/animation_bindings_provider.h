// AnimationBindingsProvider knows the objects, texts and numbers that the steps of an animation graph name. Whatever it
// can't find it logs as an error.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

struct AnimationGameObjectBindingItem {
  std::string name;
  std::string path;  // below the scene's first root; for when there is no object
  Ref<SceneObject> game_object;
};
struct AnimationStringBindingItem {
  std::string name, value;
};
struct AnimationNumBindingItem {
  std::string name;
  double value = 0;
};

class AnimationBindingsProvider {
 public:
  SceneObject* ResolveObject(const std::string& name) const;
  std::optional<std::string> ResolveString(const std::string& name) const;
  const AnimationGameObjectBindingItem* FindObjectBinding(const std::string& name) const;
  const AnimationStringBindingItem* FindStringBinding(const std::string& name) const;

  void AddObjectBinding(AnimationGameObjectBindingItem item);  // in place of the first of its name
  void RemoveObjectBinding(const std::string& name);

  std::vector<AnimationGameObjectBindingItem> objects_bindings;
  std::vector<AnimationStringBindingItem> strings_bindings;
  std::vector<AnimationNumBindingItem> num_bindings;
};

}  // namespace game
