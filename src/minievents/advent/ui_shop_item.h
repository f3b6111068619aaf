// A day of the advent calendar: a numbered box with a price, which waits for its day, for its buyer, and for the buyer
// to see what is in it.
#pragma once

#include <functional>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"
#include "minievents/gameplay/mesa_gameplay_advent.h"
#include "ui/place.h"

namespace game {

class UIShopItem {
 public:
  using OnPullablePrefabUsed = std::function<void(SceneObject&)>;

  UIShopItem(Place widget, std::int32_t index, const MesaGameplayAdvent& gameplay, IInventory& inventory,
             std::function<void()> on_buy, OnPullablePrefabUsed on_prefab_used);

  // The item is as the player has seen it last: what still waits to be shown doesn't count.
  bool IsUnlocked() const;
  bool IsApplied() const;
  void UpdateState();

  Task<void> PlayUnlockAnim();
  Task<void> PlayPurchaseAnim();
  Task<void> PlayApplyAnim();

  // SettleReward notes what the day gives this player now. After a purchase the note stays as it is, because giving it
  // may have changed the conditions.
  void SettleReward();
  const SettledItems& reward() const { return reward_; }
  Place price_icon() const;

  const std::int32_t index;
  Place widget;

 private:
  void SetupRewardIcon();
  void OnInventoryEvent(const InventoryEvent& event);
  void EnterLocked();
  void InitTimer();
  struct Looks {
    bool has_mark = false;
    bool can_buy = false;
  };
  void Enter(const char* state, Looks looks);
  void Trigger(const char* part, const char* name) const;
  Task<void> WaitFor(Ref<SceneObject> object, const char* state) const;

  const MesaGameplayAdvent* gameplay;
  const OnPullablePrefabUsed on_prefab_used;
  SettledItems reward_;
  Vec2 default_reward_icon_size;
  Subscription inventory_events;
};

}  // namespace game
