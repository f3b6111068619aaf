// Explains the regatta, and shows how far the player has come through its stages.
#pragma once

#include "ui/dialogs/ui_guide.h"

namespace game {

class UIRegattaGuide final : public UIGuide {
 public:
  static constexpr const char* NAME = "UIRegattaGuide";

  void Start() override;

 private:
  void SetupProgress();
};

}  // namespace game
