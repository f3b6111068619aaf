// A calendar with a gift for each day, bought with what is won in levels (the advent). A gift may be a part of a dress,
// which is sewn when all parts are there.
#pragma once

#include <cstdint>
#include <vector>

#include "minievents/gameplay/clothes_dummy_progress.h"
#include "minievents/mesa_base.h"
#include "progression/inventory/inventory.h"

namespace game {

class MesaGameplayAdvent final : public IMesaGameplay {
 public:
  MesaGameplayAdvent(MesaBase& mesa, const ConfMesaGameplayAdvent& conf);

  std::uint32_t GetShopCurrency() const { return conf.shop_currency; }
  const std::vector<ConfMesaGameplayAdventShopItem>& GetShopItems() const { return conf.shop_items; }
  const ConfCraftClothesDummy& GetDummyConf() const { return dummy_progress.conf; }
  bool IsRewardUnlocked(std::int32_t index) const { return IsSet(unlocked_rewards_mask, index); }
  bool IsRewardPurchased(std::int32_t index) const { return IsSet(applied_rewards_mask, index); }
  bool CanPurchase(std::int32_t index) const;  // the player has the price
  void Purchase(std::int32_t index);
  void SewPaidDress();  // without waiting for its parts to be shown

  std::int32_t GetFirstLockedRewardIndex() const;  // -1: all are open
  std::uint32_t GetTimeUntilRewardUnlock(std::int32_t index) const;
  std::int32_t GetUnlockedRewardsAmountByDays(std::int32_t days) const;
  bool IsInAdditionalTime() const;  // not every day has had its time
  std::int64_t CalcNotPurchasedRewardsPrice() const;
  std::int64_t GetRemainingCurrencyToComplete() const;

  // The Have functions find events that have happened and weren't shown yet.
  bool HaveRewardUnlockEvent(std::int32_t index) const;
  bool HaveRewardPurchaseEvent(std::int32_t index) const;

  std::int32_t GetProgressMax() const override { return ItemsCount() + dummy_progress.GetMaxProgress(); }
  std::int32_t GetProgressCurrent() const override { return current_progress + dummy_progress.GetCurrentProgress(); }
  std::int32_t CountGifts() const override { return ItemsCount(); }
  void Reset() override;
  void Save(DataMesaState& row) const override;
  void Load(const DataMesaState& row) override;
  void Tick() override;
  void Dispose() override { inventory_events = {}; }
  bool IsAvailable() const override { return ItemsCount() > 0; }
  void OnTutorialStart() override;

  ClothesDummyProgress dummy_progress;
  Event<std::int64_t> OnCurrencyEarned, OnCurrencySpent;

 private:
  static bool IsSet(std::int64_t mask, std::int32_t index) { return (mask & std::int64_t{1} << index) != 0; }
  std::int32_t ItemsCount() const { return std::int32_t(conf.shop_items.size()); }
  std::uint32_t GetStartTime() const;
  std::int32_t GetUnlockedCount() const;
  std::uint32_t GetUnlockTime(std::int32_t index) const;
  void UnlockReward(std::int32_t index);
  void LockReward(std::int32_t index);
  void TickDummy();
  void OnInventoryEvent(const InventoryEvent& event);
  void ReportAffordableRewards();
  IInventory& inventory() const { return mesa.hub.inventory; }

  MesaBase& mesa;
  const ConfMesaGameplayAdvent& conf;
  std::int32_t current_progress = 0;  // gifts bought
  std::int64_t unlocked_rewards_mask = 0;
  std::int64_t applied_rewards_mask = 0;  // bought
  bool is_dress_sewn = false;
  Subscription inventory_events;
};

}  // namespace game
