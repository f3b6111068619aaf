// AnimationEx is an animation graph of a window: timed steps that move, scroll, copy and change objects which the
// window names when it plays the graph. docs/widgets.md shows how a layout writes one.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "ui/graphs/animation_node.h"

namespace game {

class AnimationEx final : public Component {
 public:
  static AnimationEx* Find(const SceneObject& object, std::string_view anim_name);  // among those on the object

  AnimationEx() = default;
  AnimationEx(const AnimationEx& other);

  void SetObjectBinding(std::string_view name, SceneObject* object);  // of those that the graph has
  void Play() { node.Play(bindingsProvider); }                        // to its end, whatever becomes of the window

  void Rebind(const CloneMap& copy) override;

  std::string anim_name;
  AnimationNode node;
  const AnimationNode::Bindings bindingsProvider = std::make_shared<AnimationBindingsProvider>();
};

// AnimationGraphs gives its object an AnimationEx for each graph that the layout names.
class AnimationGraphs final : public Component {
 public:
  static constexpr const char* NAME = "animation_graphs";
  static constexpr const char* WHOLE_FIELD = "graphs";
  static void Fields(auto& field) { field("graphs", &AnimationGraphs::Graphs, &AnimationGraphs::SetGraphs); }

  const Data& Graphs() const { return graphs_; }
  void SetGraphs(Data graphs);

 private:
  AnimationBindingsProvider ReadBindings(const Data& graph) const;

  Data graphs_;
};

}  // namespace game
