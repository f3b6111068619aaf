// UIHintsPanel is the button that lights up a possible move of a mahjong level, for one of the player's hints.
#pragma once

#include <memory>

#include "engine/base/event.h"
#include "events/fields/attention_helper.h"
#include "ui/place.h"

namespace game {

class IHintable;
class IInventory;
class IRewardsFlightTarget;
struct ConfShopMahjongHint;

class UIHintsPanel {
 public:
  UIHintsPanel(Place root, IInventory& inventory, const ConfShopMahjongHint& shop);
  UIHintsPanel(const UIHintsPanel&) = delete;

  void Attach(std::shared_ptr<IHintable> level);
  void Detach();

  const AttentionHelper attention;
  IRewardsFlightTarget* flight_target;  // for new hints

  Event<> OnNotEnoughHints, BeforeUseHint, AfterUseHint;

 private:
  void UpdateHelpButton();
  void OnHelpClick();

  Place help_btn;
  IInventory& inventory;
  const ConfShopMahjongHint& shop;
  std::shared_ptr<IHintable> hintable;  // none between two levels
  Subscription on_update;
};

}  // namespace game
