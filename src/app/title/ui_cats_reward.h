// UICatsReward shows the coins that the cats have brought.
#pragma once

#include <cstdint>
#include <functional>

#include "ui/windows/ui_window_base.h"

namespace game {

class UICatsReward final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UICatsReward";

  static void Show(std::uint32_t reward_amount, std::function<void()> on_close);

  void Start() override;

  std::uint32_t reward_amount = 0;

 private:
  static void Pay(std::uint32_t coins);
};

}  // namespace game
