// UIAbsenceReward welcomes the player back and shows what has been granted for that.
#pragma once

#include <functional>
#include <vector>

#include "common/settled_items.h"
#include "engine/input/pointer_events.h"
#include "engine/motion/animator.h"
#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIAbsenceReward final : public UIWindowBase, public UIWindowWithAvatar, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIAbsenceReward";
  static constexpr NameHash AnimStateOpened{"opened_reward"};

  static void Show(SettledItems rewards, std::function<void()> on_close);
  void Next();  // collects, once the rewards stand

  void Start() override;
  void OnPointerClick(PointerEvent&) override { Next(); }
  void OnBackgroundClick() override { Next(); }
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("cuddle"); }

  SettledItems rewards;

 private:
  void CollectRewards();

  std::vector<SceneObject*> slots;
  bool is_collected = false;
};

}  // namespace game
