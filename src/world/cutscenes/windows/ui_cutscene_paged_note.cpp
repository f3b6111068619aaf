/*
 * Steps a window through a list of animator states that its subclass supplies. Taps, buttons and
 * the timer all end in NextAnimatorState.
 */
#include "world/cutscenes/windows/ui_cutscene_paged_note.h"

#include "common/l.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"

namespace game {

void UICutscenePagedNote::OnCreated() {
  UIWindowBase::OnCreated();
  // The overrides read their row here, so it has to be set before the window is created.
  AddIntermediateStates(intermediate_animator_states);
}

void UICutscenePagedNote::Start() {
  if (auto_skip) StartRoutine(StepByItself());
}

void UICutscenePagedNote::NextAnimatorState() {
  // With two states, the first two steps play them and the third closes; with none, the first
  // closes.
  if (current_animator_state >= intermediate_animator_states.size()) return CloseSelf();
  anims->helper->Play(intermediate_animator_states[current_animator_state++]);
  OnNextAnimatorState();
}

void UICutscenePagedNote::SetupContinueButtons(Place root) {
  const auto setup = [&](std::string_view path, const std::string& caption) {
    const Place button = root.Find(path);
    if (!button) return;
    button.OnPress([this] { NextAnimatorState(); });
    button.WriteInside(caption);
  };
  setup("continue_btn_anchor/continue_btn_anim/continue_btn", L::T("Нажмите для продолжения"));
  setup("close_btn_anchor/close_btn_anim/close_btn", L::T("Закрыть"));
}

Task<void> UICutscenePagedNote::StepByItself() {
  while (true) {
    co_await Seconds{3};
    // Without this check the loop would step a window that is closing.
    if (!IsEnabled()) co_return;  // it is closing
    NextAnimatorState();
  }
}

}  // namespace game
