// UICutsceneCasket shows a casket that is opened, broken or emptied. The cutscene goes on only when that has been seen.
#pragma once

#include <functional>

#include "world/cutscenes/windows/ui_cutscene_paged_note.h"

namespace game {

class UICutsceneCasket final : public UICutscenePagedNote {
 public:
  struct Row {
    std::vector<NameHash> states;  // one for each tap
    std::string farewell;          // a state that plays between the last tap and its closing
  };

  void Start() override;
  void OnRelease() override { Proceed(); }  // also if it is taken away in the middle

  const Row* row = nullptr;
  std::function<void()> OnProceed;  // once

 private:
  void AddIntermediateStates(std::vector<NameHash>& states) const override { states = row->states; }
  void Proceed();
};

}  // namespace game
