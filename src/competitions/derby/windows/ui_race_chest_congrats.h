// Shows up to five rewards of a race, and lets them fly on a tap. Whoever opens it has granted them.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "engine/input/pointer_events.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIRaceChestCongrats final : public UIWindowBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIRaceChestCongrats";
  static constexpr std::size_t MAX_SLOTS = 5;

  static void Open(std::string message, SettledItems rewards, std::function<void()> on_close);

  void Start() override;
  void OnPointerClick(PointerEvent&) override { Collect(); }
  void OnBackgroundClick() override { Collect(); }
  bool OnAndroidBack() override;

  std::string message;
  SettledItems rewards;

 private:
  void Collect();

  std::vector<SceneObject*> slots;
  bool is_collected = false;
};

}  // namespace game
