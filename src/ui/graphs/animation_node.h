// AnimationNode is one step of an animation graph, or a group of steps, as a layout has written it. Every play builds a
// new behaviour tree from it.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/data.h"
#include "engine/scene/fields.h"
#include "script/runtime/behavior_tree.h"
#include "ui/graphs/animation_bindings_provider.h"

namespace game {

class AnimationNode {
 public:
  using Bindings = std::shared_ptr<AnimationBindingsProvider>;  // a tree may outlive its window

  enum class Type : std::int32_t {
    Wait,
    Seq,
    Paral,  // ends with the first of its steps
    TriggerAnimator,
    Flight,
    SetText,
    SetImage,
    SetObjectActive,
    BeginFlight,
    CloneObject,
    SetObjectParent,
    CreateChildObject,
    MoveObject,
    DestroyObject,
    ScrollObject,
    ChangeSclaseObject,  // not supported
    CopyTransformObject,
  };

  // Read takes {"Seq": [...]} or {"Wait": {"duration": 1}}. It throws for anything else.
  static AnimationNode Read(const Data& written);

  void Play(const Bindings& bindings) const;              // among the game's script tasks
  NodePtr BuildVexaNode(const Bindings& bindings) const;  // none for a kind that is not supported

  float GetFloatParam(std::string_view name, float default_value = 0) const;
  std::string GetStringParam(std::string_view name) const { return params[name].Text(); }
  bool GetBoolParam(std::string_view name) const { return params[name].Bool(); }

  Type type = Type::Seq;
  Data params;
  std::vector<AnimationNode> children;

 private:
  NodePtr BuildGroup(std::unique_ptr<BehaviorTreeInternalNode> group, const Bindings& bindings) const;
};

constexpr auto NamesOf(AnimationNode::Type) {
  return Names("Wait", "Seq", "Paral", "TriggerAnimator", "Flight", "SetText", "SetImage", "SetObjectActive",
               "BeginFlight", "CloneObject", "SetObjectParent", "CreateChildObject", "MoveObject", "DestroyObject",
               "ScrollObject", "ChangeSclaseObject", "CopyTransformObject");
}

}  // namespace game
