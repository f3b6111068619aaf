// Tells the player of a new daily quest: what to collect, and for how long.
#pragma once

#include "ui/windows/ui_window_base.h"

namespace game {

class UIDailyQuestStartOrange final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIDailyQuestStartOrange";

  void Start() override;
  bool OnAndroidBack() override;

 private:
  void OnPlay();
};

}  // namespace game
