#include "ui/motion/ui_routines.h"

#include <utility>

namespace game {

Task<void> UIRoutines::WaitAnimation(Ref<Animator> animator, NameHash anim_hash, std::function<void()> play_action) {
  const auto is_out_of_sight = [animator] { return !animator || !animator->Owner().IsActive(); };  // it plays no more
  animator->Play(anim_hash);
  co_await Until{[=] { return is_out_of_sight() || animator->IsIn(anim_hash); }};
  if (play_action) play_action();
  co_await Until{[=] { return is_out_of_sight() || !animator->IsIn(anim_hash); }};
}

Task<void> UIRoutines::WaitAnimatorMoveTo(std::string expect_state, Ref<Animator> animator, std::function<void()> cb) {
  co_await Until{[animator, state = NameHash(expect_state)] { return animator->IsIn(state); }};
  if (cb) cb();
}

Task<void> UICoroutineParalAll::Run(std::shared_ptr<State> state) {
  state->complete = 0;
  for (std::size_t i = 0; i < state->actions.size(); ++i) state->parent->StartRoutine(Do(state, i));
  const auto are_complete = [state] { return state->complete >= int(state->actions.size()); };
  co_await Until{are_complete};
}

Task<void> UICoroutineParalAll::Do(std::shared_ptr<State> state, std::size_t index) {
  co_await state->actions[index]();
  ++state->complete;
}

UnsubscribeGuard& UnsubscribeGuard::Init(std::function<void()> on_destroyed, std::function<void(bool)> on_activated) {
  action = std::move(on_destroyed);
  activate_action = std::move(on_activated);
  return *this;
}

}  // namespace game
