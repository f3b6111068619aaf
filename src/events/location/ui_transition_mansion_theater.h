// UITransitionMansionTheater lies over the mansion while the player visits it from the theatre, and leads back. It
// makes room while decor is being chosen.
#pragma once

#include "ui/windows/ui_window_base.h"

namespace game {

class UITransitionMansionTheater final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UITransitionMansionTheater";

  void Start() override;
  void Update() override;

 private:
  void Appear();
  void Opened();

  bool opened = false;
  bool hidden = false;
  bool transition = true;  // it appears or goes
};

}  // namespace game
