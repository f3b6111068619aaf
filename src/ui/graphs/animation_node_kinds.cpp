/*
 * Makes the leaves of a graph's behaviour tree, for the steps that are not groups.
 * BuildAnimationLeaf copies the step into a GraphStep; a step that acts at once becomes a delegate
 * that runs once, and one that takes time becomes a node based on the wait. Names are resolved
 * through the shared bindings when a step runs, not when the tree is built, so a step can use an
 * object that an earlier one cloned or created.
 */
#include "ui/graphs/animation_node_kinds.h"

#include <algorithm>

#include "common/g.h"
#include "core/log.h"
#include "engine/canvas/scroll_view.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "script/nodes/flow_nodes.h"
#include "ui/rewards/flight_animation.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

// GraphStep is a node in one play of its graph.
struct GraphStep {
  // Object returns what is bound to the name that the parameter holds.
  SceneObject* Object(std::string_view param) const { return bindings->ResolveObject(node.GetStringParam(param)); }
  std::optional<std::string> Text(std::string_view param) const {
    return bindings->ResolveString(node.GetStringParam(param));
  }
  template <class T>
  T* Part(SceneObject* object, std::string_view param) const {
    T* part = object ? object->Get<T>() : nullptr;
    // Only an object that lacks the component is reported here; a null object passes through as
    // null.
    if (object && !part)
      Log::Error("Game object at path " + node.GetStringParam(param) + " has no " + BareName(typeid(T)));
    return part;
  }
  template <class T>
  T* Part(std::string_view param) const {
    return Part<T>(Object(param), param);
  }
  // Makes a new object known under binding_name, where the later steps of the same graph find it.
  void Bind(Place made) const {
    bindings->AddObjectBinding({.name = node.GetStringParam("binding_name"), .game_object = made});
  }

  // The node is a copy and the bindings are shared, so a step needs neither the window nor the
  // AnimationEx to stay alive.
  AnimationNode node;
  AnimationNode::Bindings bindings;
};

void AnimationNodeTriggerAnimator(const GraphStep& step) {
  if (auto* animator = step.Part<Animator>("animator_object"))
    animator->SetTrigger(step.node.GetStringParam("trigger_name"));
}

// Nothing waits for the flight.
void AnimationNodeFlight(const GraphStep& step) {
  auto* flight = step.Part<FlightAnimation>("obj");
  if (!flight) return;
  flight->duration = step.node.GetFloatParam("duration");
  flight->Flight();
}

// Puts the flying object at the first point without starting the flight.
void AnimationNodeBeginFlight(const GraphStep& step) {
  if (auto* flight = step.Part<FlightAnimation>("obj"))
    flight->fly_object->transform.SetPosition(flight->points.at(0)->point().Position());
}

void AnimationNodeSetText(const GraphStep& step) {
  SceneObject* object = step.Object("obj");
  if (!object) return Log::Error("Not found game object at path " + step.node.GetStringParam("obj"));
  auto* label = step.Part<Label>(object, "obj");
  if (!label) return;
  const auto text = step.Text("text");
  // A step without the text parameter leaves the label as it is, while a name that resolves to
  // nothing clears it.
  if (!step.node.params["text"].IsNone()) label->text = text.value_or("");
}

void AnimationNodeSetImage(const GraphStep& step) {
  auto* image = step.Part<Image>("obj");
  if (!image) return;
  // Unlike a text, a path that does not resolve leaves the old image in place.
  if (const auto path = step.Text("image")) UIExtensions::SetImage(*image, *path, SpriteFit::PreserveHeight);
}

void AnimationNodeSetObjectActive(const GraphStep& step) {
  if (SceneObject* object = step.Object("obj")) object->SetActive(step.node.GetBoolParam("active"));
}

void AnimationNodeSetObjectParent(const GraphStep& step) {
  SceneObject* object = step.Object("obj");
  // The parent is looked up only once the object is found, so a step that fails reports its first
  // lack alone.
  SceneObject* parent = object ? step.Object("parent") : nullptr;
  if (!parent) return;
  const bool stays = step.node.GetBoolParam("world_position_stays");
  auto* const rect = stays ? object->Get<RectTransform>() : nullptr;
  // The size has to be read before SetParent, since a stretched rect measures itself against its
  // parent.
  const Vec2 size = rect ? rect->Size() : Vec2();
  object->SetParent(parent, stays ? Keep::World : Keep::Local);
  if (rect) rect->SetSize(size);  // else one that fills its parent would fill the new one
}

void AnimationNodeCloneObject(const GraphStep& step) {
  if (SceneObject* object = step.Object("obj")) step.Bind(CloneTpl(*object));
}

void AnimationNodeCreateChildObject(const GraphStep& step) {
  SceneObject* parent = step.Object("obj");
  if (!parent) return;
  SceneObject& child = SceneObject::Create(step.node.GetStringParam("name"));
  child.SetParent(parent, Keep::World);
  // Set after the parent, so that it replaces any scale that came from keeping the world
  // placement.
  child.transform.SetLocalScale(Vec3::One());
  step.Bind(child);
}

void AnimationNodeDestroyObject(const GraphStep& step) {
  SceneObject* object = step.Object("obj");
  if (!object) return;
  object->Destroy();
  // The name goes together with the object, so that later steps do not find a destroyed one under
  // it.
  step.bindings->RemoveObjectBinding(step.node.GetStringParam("obj"));
}

// Copies the world position and rotation only; scale, size and parent stay as they were.
void AnimationNodeCopyTransformObject(const GraphStep& step) {
  const SceneObject* from = step.Object("from");
  SceneObject* to = from ? step.Object("to") : nullptr;
  if (!to) return;
  to->transform.SetPosition(from->transform.Position());
  to->transform.SetRotation(from->transform.Rotation());
}

// VexaAnimationNodeWait lasts for its time; the steps that take time are made of it.
class VexaAnimationNodeWait : public BehaviorTreeTerminalNode {
 public:
  explicit VexaAnimationNodeWait(float duration) : duration(duration) {}

  void init() override { time_left = duration; }
  BHS execute() override {
    // With a duration of 1 and frames of 0.25 the fourth call reaches 0 and succeeds; a duration
    // of 0 succeeds on the first.
    time_left = std::max(time_left - Scenes::Get().clock.delta, 0.0f);
    return time_left > 0 ? BHS::RUNNING : BHS::SUCCESS;
  }

 protected:
  float duration, time_left = 0;
};

// Moves an object in a straight line between two positions that are read once, in init, so it does
// not follow them if they move later.
class VexaAnimationNodeMoveObject final : public VexaAnimationNodeWait {
 public:
  explicit VexaAnimationNodeMoveObject(GraphStep step)
      : VexaAnimationNodeWait(step.node.GetFloatParam("duration")), step(std::move(step)) {}

  void init() override {
    SceneObject* object = step.Object("obj");
    const SceneObject* from = object ? step.Object("from_obj") : nullptr;
    const SceneObject* to = from ? step.Object("to_obj") : nullptr;
    // Leaving object_go empty makes execute succeed at once, so the graph goes on without the
    // move.
    if (!to) return;
    object_go = object;
    from_pos = from->transform.Position();
    to_pos = to->transform.Position();
    time_left = duration;
  }
  BHS execute() override {
    // The Ref also turns empty when the object is destroyed during the move, which ends the step
    // early.
    if (!object_go) return BHS::SUCCESS;
    const BHS status = VexaAnimationNodeWait::execute();
    // The share is the time that remains, hence the swapped ends: from 0 to 76 in 2 seconds, with
    // 0.5 left, gives 76 - 76 * 0.25 = 57. The last call uses to_pos itself, which lands exactly
    // and avoids dividing by a duration of 0.
    object_go->transform.SetPosition(time_left > 0 ? Lerp(to_pos, from_pos, time_left / duration) : to_pos);
    return status;
  }

 private:
  GraphStep step;
  Ref<SceneObject> object_go;
  Vec3 from_pos, to_pos;
};

class VexaAnimationNodeScrollObject final : public VexaAnimationNodeWait {
 public:
  explicit VexaAnimationNodeScrollObject(GraphStep step)
      : VexaAnimationNodeWait(step.node.GetFloatParam("duration")), step(std::move(step)) {}

  // ScrollTo does the scrolling; the node only waits as long as that takes. On an early return
  // time_left stays 0, so the step succeeds on its first execute.
  void init() override {
    const SceneObject* list = step.Object("scroll_obj");
    const SceneObject* to = list ? step.Object("to_obj") : nullptr;
    if (!to) return;
    auto* scroller = list->Get<ScrollView>();
    auto* target = to->Get<RectTransform>();
    if (!scroller || !target) return;
    UIExtensions::ScrollTo(*scroller, G::self, *target, UIExtensions::Axis::Vertical, duration);
    time_left = duration;
  }

 private:
  GraphStep step;
};

}  // namespace

NodePtr BuildAnimationLeaf(const AnimationNode& node, const AnimationNode::Bindings& bindings) {
  using enum AnimationNode::Type;
  const GraphStep step{node, bindings};
  const auto at_once = [&](void (*act)(const GraphStep&)) {
    // The step is captured by value because the delegate runs long after this function has
    // returned.
    return MakeNode<SysScript::DelegateExecOnce>([step, act] { act(step); });
  };
  switch (node.type) {
    // Only a plain wait defaults to 1 second; a move or a scroll without a duration takes 0.
    case Wait: return MakeNode<VexaAnimationNodeWait>(node.GetFloatParam("duration", 1));
    case MoveObject: return MakeNode<VexaAnimationNodeMoveObject>(step);
    case ScrollObject: return MakeNode<VexaAnimationNodeScrollObject>(step);
    case TriggerAnimator: return at_once(AnimationNodeTriggerAnimator);
    case Flight: return at_once(AnimationNodeFlight);
    case BeginFlight: return at_once(AnimationNodeBeginFlight);
    case SetText: return at_once(AnimationNodeSetText);
    case SetImage: return at_once(AnimationNodeSetImage);
    case SetObjectActive: return at_once(AnimationNodeSetObjectActive);
    case SetObjectParent: return at_once(AnimationNodeSetObjectParent);
    case CloneObject: return at_once(AnimationNodeCloneObject);
    case CreateChildObject: return at_once(AnimationNodeCreateChildObject);
    case DestroyObject: return at_once(AnimationNodeDestroyObject);
    case CopyTransformObject: return at_once(AnimationNodeCopyTransformObject);
    // BuildVexaNode handles the groups before it calls this, and logs a kind that ends up here.
    default: return nullptr;
  }
}

}  // namespace game
