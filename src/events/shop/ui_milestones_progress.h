// UIMilestonesProgress shows over the house how far an event's progress has come, and closes by itself. A gift that it
// reaches is claimed, and shown next.
#pragma once

#include <cstdint>
#include <functional>

#include "events/shop/milestone_bar.h"
#include "events/windows/ui_gvnt_base.h"

namespace game {

struct ConfGvntDecorShop;

class UIMilestonesProgress final : public UIGvntCompetitiveWithMarkers {
 public:
  static constexpr const char* NAME = "UIMilestonesProgress";

  void DoStart() override;
  void OnClose() override;

  std::function<void()> return_action;  // set by whoever opens it

 private:
  Task<void> CloseWhenOpen();

  const ConfGvntDecorShop* shop = nullptr;
  MilestoneBar progress_bar;
  std::int32_t new_reward_index = -1;  // -1: none was reached
};

}  // namespace game
