// Dialog is the lines of a conversation, and which of them is shown.
#pragma once

#include <cstddef>
#include <vector>

#include "world/cutscenes/model/cutscene_nodes.h"

namespace game {

class Dialog {
 public:
  void Reset(const std::vector<CutsceneDialogCue>* new_cues) {  // without new ones it starts over
    if (new_cues) cues = *new_cues;
    current = 0;
  }
  const CutsceneDialogCue* Get() const { return current < cues.size() ? &cues[current] : nullptr; }
  bool Next() { return ++current < cues.size(); }  // whether there is another

  std::vector<CutsceneDialogCue> cues;
  std::size_t current = 0;
};

}  // namespace game
