// UILivesReward shows for a moment how many lives the player has just got.
#pragma once

#include <cstdint>

#include "engine/base/task.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UILivesReward final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UILivesReward";
  static constexpr float CLOSE_DELAY_SEC = 1.5f;

  void Start() override;

  std::int64_t granted_lives = 1;

 private:
  Task<void> CloseLater();
};

}  // namespace game
