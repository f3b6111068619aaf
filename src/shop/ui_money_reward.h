// UIMoneyReward shows coins that the player has just got, counts them into the counter, and goes by itself.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/task.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class AnimatedStockCounterLabel;

class UIMoneyReward final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMoneyReward";
  static constexpr float CLOSE_DELAY_SEC = 1.5f;

  void Init(std::int64_t coins, const std::string& sorting_layer = {});  // empty: it stays on its own

  void Start() override;

 private:
  void OnEvent(const std::string& event_name);
  void FlowIntoBank();
  Task<void> CloseLater();

  std::int64_t amount = 1;
  Ref<AnimatedStockCounterLabel> money;
  Routine closing;
};

}  // namespace game
