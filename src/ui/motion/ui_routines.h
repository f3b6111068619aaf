// UIRoutines are routines from which windows build what runs over several frames. Start them on a component, or await
// them in another routine.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/motion/animator.h"
#include "engine/scene/component.h"

namespace game {

class UIRoutines {
 public:
  // WaitAnimation plays the state, calls back once it has begun, and ends when it is left.
  static Task<void> WaitAnimation(Ref<Animator> animator, NameHash anim_hash, std::function<void()> play_action = {});
  // WaitAnimatorMoveTo calls back when something else has led the animator there.
  static Task<void> WaitAnimatorMoveTo(std::string expect_state, Ref<Animator> animator, std::function<void()> cb);
};

// UICoroutineParalAll runs routines side by side; its own ends when all have.
class UICoroutineParalAll {
 public:
  using Coroutine = std::function<Task<void>()>;

  explicit UICoroutineParalAll(Component& parent) : state(std::make_shared<State>()) { state->parent = &parent; }
  void Add(Coroutine action) { state->actions.push_back(std::move(action)); }
  Task<void> Run() { return Run(state); }

 private:
  struct State {
    Ref<Component> parent;  // they end with it
    std::vector<Coroutine> actions;
    int complete = 0;
  };
  static Task<void> Run(std::shared_ptr<State> state);
  static Task<void> Do(std::shared_ptr<State> state, std::size_t index);

  std::shared_ptr<State> state;
};

// UnsubscribeGuard calls back when its object is switched on or off, and when it is destroyed: there widgets leave the
// game's events.
class UnsubscribeGuard final : public Component {
 public:
  UnsubscribeGuard& Init(std::function<void()> on_destroyed, std::function<void(bool)> on_activated = {});

  void OnEnabled() override {
    if (activate_action) activate_action(true);
  }
  void OnDisabled() override {
    if (activate_action) activate_action(false);
  }
  void OnDestroyed() override {
    if (action) action();
  }

 private:
  std::function<void()> action;
  std::function<void(bool)> activate_action;
};

}  // namespace game
