// UIWidgetRewardHintPopup shows what a chest holds, in a bubble at the chest (kit/reward_hint). Its static functions
// fill the reward plates of other windows, too.
#pragma once

#include <optional>
#include <string>

#include "common/settled_items.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class Configs;
class UIAnimHelper;

class UIWidgetRewardHintPopup final : public UIWidgetBase {
 public:
  // Display settles with its first call whether a tap anywhere closes the popup.
  void Display(const SettledItems& rewards, SceneObject& attach_point, bool is_interactive);
  void Init(bool is_interactive);
  void FillSlots(const SettledItems& rewards) { FillSlots(*slot_root, rewards); }
  void PositionAt(SceneObject& attach_point);
  void Show();
  void Hide();
  void Disable() { layout->SetActive(false); }

  // Of makes a popup of a bubble that the window has in its layout. A tap anywhere closes it.
  static UIWidgetRewardHintPopup& Of(Place bubble);
  // ShowAt fills such a bubble, whose plate is a kit/reward_plate or kit/bonus_line, and puts it to the chest.
  static void ShowAt(const SceneObject& chest, Place bubble, const SettledItems& rewards);

  // This FillSlots fills a row of slots, "bonus_01" and on; those left over are hidden.
  static void FillSlots(Place slot_root, const SettledItems& rewards);
  // This FillSlots fills a plate of up to two lines of slots and a third one for a main reward (kit/reward_plate).
  static void FillSlots(Place root, const SettledItems& rewards, const std::optional<std::string>& title);
  static void FillSlots(Place root, SettledItems rewards, const std::optional<std::string>& title, Configs& configs);
  // SelectMainReward gives the other rewards. The last festive decor is the main one, or else the first avatar.
  static SettledItems SelectMainReward(SettledItems rewards, std::optional<ItemAmount>& main_reward);
  static void SetRewardToSlot(Configs& configs, Place slot, const ItemAmount& reward);

 private:
  Ref<UIAnimHelper> anims;
  Place layout, root, slot_root;
};

}  // namespace game
