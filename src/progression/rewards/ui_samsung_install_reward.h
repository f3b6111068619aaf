// UISamsungInstallReward shows the gift that one store's players get for installing the game. It has been granted.
#pragma once

#include <functional>
#include <vector>

#include "common/settled_items.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UISamsungInstallReward final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UISamsungInstallReward";

  static void Show(SettledItems rewards, std::function<void()> on_release);  // shows the first five
  void CloseAnimated();                                                      // and the rewards fly

  void Start() override;
  void OnRelease() override;
  void OnBackgroundClick() override { CloseAnimated(); }
  bool OnAndroidBack() override;

 private:
  std::function<void()> on_release;
  std::vector<SceneObject*> rewards_objects;
  SettledItems rewards;
};

}  // namespace game
