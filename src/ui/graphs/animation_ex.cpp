/*
 * Turns written animation graphs into components on an object and keeps their object bindings
 * right. SetGraphs makes or updates one AnimationEx for each named graph, with its steps and its
 * bindings. A window can then find a graph by name and fill in objects with SetObjectBinding, and
 * Rebind redirects them after cloning.
 */
#include "ui/graphs/animation_ex.h"

#include <utility>

namespace game {

AnimationEx* AnimationEx::Find(const SceneObject& object, std::string_view anim_name) {
  for (const auto& component : object.Components())
    if (auto* graph = dynamic_cast<AnimationEx*>(component.get()); graph && graph->anim_name == anim_name) return graph;
  return nullptr;
}

// The bindings are copied into the new component's own provider, so setting an object on the clone
// doesn't change the original.
AnimationEx::AnimationEx(const AnimationEx& other) : Component(other), anim_name(other.anim_name), node(other.node) {
  *bindingsProvider = *other.bindingsProvider;
}

void AnimationEx::SetObjectBinding(std::string_view name, SceneObject* object) {
  // All bindings of that name are set, and an unknown name changes nothing and logs nothing.
  for (AnimationGameObjectBindingItem& binding : bindingsProvider->objects_bindings)
    if (binding.name == name) binding.game_object = object;
}

void AnimationEx::Rebind(const CloneMap& copy) {
  // The copied bindings still point at the original's objects, so each is passed through the map
  // of the cloning.
  for (AnimationGameObjectBindingItem& binding : bindingsProvider->objects_bindings)
    binding.game_object = copy(binding.game_object);
}

void AnimationGraphs::SetGraphs(Data graphs) {
  graphs_ = std::move(graphs);
  for (const auto& [name, written] : graphs_.Members()) {
    // A graph of the same name is updated in place, so setting graphs again doesn't add a second
    // component for it.
    AnimationEx* known = AnimationEx::Find(Owner(), name);
    AnimationEx& graph = known ? *known : Owner().Add<AnimationEx>();
    graph.anim_name = name;
    graph.node = AnimationNode::Read(written["steps"]);
    *graph.bindingsProvider = ReadBindings(written);
  }
}

// An object is null until the window sets it, lies below this one, or with a "/" in front is looked for in the scene.
AnimationBindingsProvider AnimationGraphs::ReadBindings(const Data& graph) const {
  AnimationBindingsProvider bindings;
  for (const auto& [name, place] : graph["objects"].Members()) {
    // For example, "/hud/coins" gives the path "hud/coins" and no object, so it is looked up when
    // resolved; "hud/coins" is looked up right here, below the owner.
    AnimationGameObjectBindingItem item{.name = name};
    if (place.Text().starts_with('/'))
      item.path = place.Text().substr(1);
    else if (place.IsText())
      item.game_object = Owner().Find(place.Text());
    bindings.objects_bindings.push_back(std::move(item));
  }
  for (const auto& [name, text] : graph["strings"].Members()) bindings.strings_bindings.push_back({name, text.Text()});
  for (const auto& [name, number] : graph["numbers"].Members())
    bindings.num_bindings.push_back({name, number.Number()});
  return bindings;
}

}  // namespace game
