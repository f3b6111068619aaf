// UIGvntAttemptsReward shows after a won level the boxes that the few attempts at it have earned.
#pragma once

#include "engine/input/pointer_events.h"
#include "events/windows/ui_gvnt_base.h"
#include "records/shared/shared.h"

namespace game {

class UIGvntAttemptsReward final : public UIGvntBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIGvntAttemptsReward";

  void SafeStart() override;
  void OnPointerClick(PointerEvent&) override { CloseSelf(); }
  void OnClose() override;

  ItemAmount reward;
};

}  // namespace game
