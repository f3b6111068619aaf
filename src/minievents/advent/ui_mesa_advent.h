// The advent calendar's window: a strip of days to scroll through, each with a gift to buy, and the podium with the
// dress that some of them are parts of.
#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "assets/lent_layouts.h"
#include "minievents/advent/advent_podium.h"
#include "minievents/advent/mesa_advent.h"
#include "minievents/advent/ui_shop_item.h"
#include "minievents/windows/ui_mesa_replay_window.h"
#include "shop/stock_counter.h"
#include "ui/rewards/rewards_flight_target.h"

namespace engine {
class ScrollView;
}

namespace game {

class UIMesaAdvent final : public UIMesaReplayWindow, public IRewardsFlightTargetUI {
 public:
  static constexpr const char* NAME = "UIMesaAdvent";
  static void Show(MesaAdvent& mesa, const ConfUI& conf);

  void Start() override;
  void Update() override;
  void OnClose() override;
  void OnRelease() override;
  void OnBackgroundClick() override { CloseSelf(); }
  bool OnAndroidBack() override;

  // Functions for lessons
  void ShowGuide() { mesa->ui->ShowGuideUI(); }
  void EnableHandleEvents(bool enable) { handling_holds = std::max(handling_holds + (enable ? -1 : 1), 0); }

  IRewardsFlightTarget* GetFlightTargetForCoins() override;
  IRewardsFlightTarget* GetFlightTargetForLives(std::uint32_t proto_id) override;
  IRewardsFlightTarget* GetFlightTargetForM3Boosters(std::uint32_t proto_id) override;
  IRewardsFlightTarget* GetFlightTargetForStar() override;
  IRewardsFlightTarget* GetFlightTargetCustom(std::uint32_t proto_id) override;
  bool IsReadyForRewardTargetFlight() override { return true; }
  std::uint32_t Priority() const override { return 100; }

  MesaAdvent* mesa = nullptr;

 private:
  // A Motion holds the next event back for as long as it lives.
  using Motion = std::shared_ptr<void>;
  Motion BeginAnimation();

  void SetupCurrency();
  void ShowSpecialOfferUIIfNecessary();
  static bool IsCovered();
  void InitTimer();
  void InitShopItemsSlots();
  Task<void> ScrollToFirst();
  std::int32_t GetInitialScrollProgress() const;
  Task<void> ScrollToItem(std::int32_t index, float duration);
  float ScrollPositionOf(std::int32_t index, bool at_the_right = false) const;
  void UpdateNextShopItem(std::int32_t index);
  UIShopItem& Item(std::int32_t index) { return *shop_items.at(std::size_t(index)); }

  void OnTryPurchaseItem(std::int32_t index);
  Task<void> AnimatePurchase(std::int32_t index, Motion motion);
  IRewardsFlightTarget* GetRewardFlightDestination(const ItemAmount& reward);

  // Replay of the events since the last look
  Task<void> HandleEvent(EventPtr uie, UIMesaEventHandler::LoopStatus& loop_status) override;
  Task<void> HandleMesaFinished(EventPtr) override { co_return; }  // it isn't told of it
  Task<void> AnimateUIEvent(EventPtr uie) override;
  Task<void> AnimateRewardUnlocked(std::shared_ptr<MesaUIEventRewardUnlocked> uie);
  Task<void> AnimateRewardApplied(std::int32_t index);
  Task<void> AnimateSimpleRewardApplied(std::int32_t index, Motion motion);
  Task<void> WaitClothesItemFlight(bool is_clothes, Motion motion);
  void AnimateDummyReward();

  std::vector<std::unique_ptr<UIShopItem>> shop_items;
  std::unique_ptr<AdventPodium> podium;
  Ref<ScrollView> scroll;
  Ref<AnimatedStockCounterLabel> currency_counter;
  LentLayouts lent_layouts;
  std::weak_ptr<void> motion_;
  int handling_holds = 0;
};

}  // namespace game
