// UIGvntLoseConfirmation tells that an event has ended before the player was done with it.
#pragma once

#include "events/windows/ui_gvnt_base.h"

namespace game {

class UIGvntLoseConfirmation final : public UIGvntBase {
 public:
  static constexpr const char* NAME = "UIGvntLoseConfirmation";

  void SafeStart() override;
  void OnClose() override;
};

}  // namespace game
