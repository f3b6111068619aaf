// UICutscenePagedNote is a story window that plays one animator state for each tap, and closes after the last.
#pragma once

#include <string>
#include <vector>

#include "engine/base/task.h"
#include "engine/input/pointer_events.h"
#include "engine/motion/animator.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UICutscenePagedNote : public UIWindowBase, public PointerClickHandler {
 public:
  void OnCreated() override;
  void Start() override;
  void OnPointerClick(PointerEvent&) override { OnBackgroundClick(); }
  void OnBackgroundClick() override { NextAnimatorState(); }

  bool auto_skip = false;              // steps by itself
  std::string title, text, signature;  // for those that print any

 protected:
  virtual void AddIntermediateStates(std::vector<NameHash>&) const {}
  virtual void OnNextAnimatorState() {}

  void NextAnimatorState();
  void SetupContinueButtons(Place root);  // whichever of the two it has

 private:
  Task<void> StepByItself();

  std::vector<NameHash> intermediate_animator_states;
  std::size_t current_animator_state = 0;  // the next to play
};

}  // namespace game
