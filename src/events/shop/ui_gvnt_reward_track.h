// UIGvntRewardTrack is the way to an event's last reward: a strip of cards with a bar along it, and on a podium what
// waits at its end. When it has opened it shows what is new, closes for that, and comes back.
//
// UIGvntDecorMilestones claims the milestones of the event's shop; UIGvntDecorRewards shows its exchanges, which are
// made elsewhere.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "common/settled_items.h"
#include "events/gvnt_capabilities.h"
#include "events/shop/gift_tooltips.h"
#include "events/shop/reward_bar.h"
#include "events/windows/ui_gvnt_base.h"
#include "ui/motion/ui_anim_helper.h"
#include "ui/place.h"
#include "world/characters/avatars/animated_dressed_character.h"

namespace engine {
class ScrollView;
}

namespace game {

class GvntProgress;
struct ConfGvntDecorShop;
struct SeparatedGvntItems;

class UIGvntRewardTrack : public UIGvntShopBase {
 public:
  using Items = SettledItems;

  void SafeStart() override;
  void OnClose() override;
  void OnBackgroundClick() override { OnExit(); }

 protected:
  struct NewItem {
    std::uint32_t id = 0;
    std::int32_t index = 0;  // its place in the shop
  };

  // Milestones of the track
  std::int32_t GetMilestonesCount() const;
  const Items& GetMilestoneReward(std::int32_t index) const;
  std::int32_t GetMilestoneRequiredProgress(std::int32_t index) const;
  virtual std::int32_t NextCard() const = 0;                                 // to which the bar leads
  virtual bool HasPodium(const SeparatedGvntItems& final_reward) const = 0;  // without a dress on it
  virtual bool LeadsToSquare() const { return false; }                       // its decor is for the festival square
  std::int32_t FindCardWith(std::uint32_t item) const;                       // -1: none has it

  // Actions of the player
  virtual void OnExit() = 0;
  virtual void PreviewAction() = 0;
  void ScrollToLastReward();

  // New rewards and progress
  virtual void AfterFullOpen() = 0;
  virtual std::function<void()> AfterReward() const = 0;
  bool IsNew(std::uint32_t item, std::int32_t index) const;  // won, and not presented yet
  void SetupNewProgressAnimation();                          // and claims what it reaches
  void SetupForceApplyRewardAnimation(const NewItem& item);  // presents it as the window closes
  void PresentReward(std::int32_t index);
  RewardBar::Progress PlaceOfProgress() const;
  void UpdateCard(std::int32_t index);
  SceneObject& CardMark(std::int32_t index);  // what says that it is done
  const ItemTypes& GetItemTypes() const { return gvnt_dm->GetShopItemTypes(); }
  void SaveScrollPosition();
  void ScrollToEnd(float seconds, std::function<void()> then);

  const IGvntDecorateMansion* gvnt_dm = nullptr;
  const ConfGvntDecorShop* shop = nullptr;
  GvntProgress* progress = nullptr;
  Place root;
  std::vector<SceneObject*> cards;
  RewardBar progress_bar;
  bool scrolling_to_last_reward = false;

 private:
  void SetupButtons();
  void SetupTopMessage();
  void AddCards();
  SceneObject& MakeCard(std::int32_t index, const SeparatedGvntItems& reward);
  void FillCard(Place card, std::int32_t index, const SeparatedGvntItems& reward);
  std::int32_t LookOfGift(std::int32_t index, const SeparatedGvntItems& reward) const;
  void InitPodium();
  float GetMostRelevantScrollPos() const;
  std::int32_t FindMostRelevantCard() const;
  Task<void> ShowWhenDrawn();
  Task<void> ShowNewWhenOpen();
  static Task<void> BounceLastReward(Ref<UIGvntRewardTrack> track);

  Ref<ScrollView> scroll_rect;
  Place content;
  GiftTooltips tooltips;
  std::optional<AnimatedDressedCharacter> podium_character;
};

class UIGvntDecorMilestones final : public UIGvntRewardTrack {
 public:
  static constexpr const char* NAME = "UIGvntDecorMilestones";

  bool OnAndroidBack() override;

 private:
  std::int32_t NextCard() const override;
  bool HasPodium(const SeparatedGvntItems& final_reward) const override;
  void OnExit() override;
  void PreviewAction() override;
  void AfterFullOpen() override;
  std::function<void()> AfterReward() const override;
};

class UIGvntDecorRewards final : public UIGvntRewardTrack {
 public:
  static constexpr const char* NAME = "UIGvntDecorRewards";

  void DemonstrateRewards() override;

  void SafeStart() override;
  bool OnAndroidBack() override;

 private:
  std::int32_t NextCard() const override;
  bool HasPodium(const SeparatedGvntItems& final_reward) const override;
  void OnExit() override;
  void PreviewAction() override;
  void AfterFullOpen() override;
  std::function<void()> AfterReward() const override;
  bool LeadsToSquare() const override;
  NewItem FindNewItem() const;  // none: without an id
  static Task<void> ShowNewReward(Ref<UIGvntDecorRewards> window, NewItem item);
};

}  // namespace game
