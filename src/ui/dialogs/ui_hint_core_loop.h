// UIHintCoreLoop shows how the game goes round: levels give stars, and stars pay for tasks.
#pragma once

#include "engine/base/task.h"
#include "engine/motion/animator.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIHintCoreLoop final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIHintCoreLoop";
  static constexpr NameHash AnimStatePulse{"cycle"};
  static constexpr float PULSE_PERIOD_SEC = 25;
  static constexpr float PULSE_DELAY_SEC = 0.6f;

  void Start() override;
  void OnClose() override;
  bool OnAndroidBack() override;

 private:
  Task<void> Pulse();

  bool closed = false;
};

}  // namespace game
