// UICutsceneStoryItem shows a thing that the story is about: a ring in its box, a portrait, a folded note.
#pragma once

#include "world/cutscenes/windows/ui_cutscene_paged_note.h"

namespace game {

class UICutsceneStoryItem final : public UICutscenePagedNote {
 public:
  struct Row {
    std::string root;                    // holds the buttons, and the paths below start from it; empty: the window
    std::vector<NameHash> states;        // one for each tap
    std::string title, text, signature;  // the paths of their labels; empty: it isn't shown
    std::string opening, closing;        // states in place of the usual ones
    std::string step_sound;
    bool steps_by_buttons_only = false;
    void (*decorate)(Place root) = nullptr;  // what else it does when it starts
  };

  void Start() override;
  void OnBackgroundClick() override;

  const Row* row = nullptr;

 private:
  void AddIntermediateStates(std::vector<NameHash>& states) const override { states = row->states; }
  void OnNextAnimatorState() override;
};

}  // namespace game
