/*
 * Collects animation events in one queue shared by all animators and hands them to the listeners
 * among each object's components later. Events run in the order they were queued, and an exception
 * from one listener is reported without stopping the others.
 */
#include <vector>

#include "engine/base/log.h"
#include "engine/motion/animation.h"

namespace engine {
namespace {

struct QueuedEvent {
  Ref<SceneObject> object;
  std::shared_ptr<const void> keeper;
  // Points into what keeper holds, so the two must stay together until the event is sent.
  const std::string* name;
};
std::vector<QueuedEvent> queued;

void Call(Component& component, AnimationListener& listener, const std::string& name) {
  const AtWork author(&component);
  try {
    listener.OnAnimationEvent(name);
  } catch (...) {
    ReportFailure(&component, std::current_exception(), "the animation event " + name);
  }
}

}  // namespace

void QueueAnimationEvent(SceneObject& object, std::shared_ptr<const void> keeper, const std::string& name) {
  queued.push_back({&object, std::move(keeper), &name});
}

std::size_t QueuedAnimationEvents() {
  return queued.size();
}

// A listener may add others, animate on or destroy the object.
void SendAnimationEvents(std::size_t since) {
  for (std::size_t i = since; i < queued.size(); ++i) {
    // Takes the event out first: a listener may queue more, and the growing vector would move its
    // elements. The loop reaches those new events too.
    const QueuedEvent event = std::move(queued[i]);
    for (std::size_t c = 0; event.object && c < event.object->Components().size(); ++c) {
      Component& component = *event.object->Components()[c];
      auto* listener = component.IsGone() ? nullptr : dynamic_cast<AnimationListener*>(&component);
      if (listener) Call(component, *listener, *event.name);
    }
  }
  queued.resize(since);
}

}  // namespace engine
