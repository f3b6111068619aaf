// UIConditionalReward shows rewards that another feature has granted, and lets them fly to the HUD. Collection cards
// go on into their own window.
#pragma once

#include <functional>
#include <vector>

#include "common/settled_items.h"
#include "engine/input/pointer_events.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIConditionalReward : public UIWindowBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIConditionalReward";
  static constexpr std::size_t MAX_SLOTS = 14;  // more rewards are not shown

  // The name is that of a window derived from this one.
  static void Open(SettledItems rewards, std::function<void()> on_collect, const char* name = NAME);

  void Start() override;
  void OnPointerClick(PointerEvent&) override { Next(); }
  void OnBackgroundClick() override { Next(); }
  bool OnAndroidBack() override;
  void OnClose() override;

  SettledItems rewards;
  std::function<void()> on_collect;  // when they have landed, or when the window has failed before

 protected:
  virtual void FillSlot(Place slot, const ItemAmount& reward);

 private:
  void SetupSlots();
  void Next();
  void CollectRewards();

  Place continue_btn;  // hidden once they are collected
  std::vector<SceneObject*> slots;
};

}  // namespace game
