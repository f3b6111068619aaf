// ExchangePanelView shows the next reward of a merge event and the goals that pay for it. Its button exchanges them
// when all goals are met.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "events/gvnt_capabilities.h"
#include "events/merge/windows/merge_goal.h"
#include "ui/place.h"

namespace game {

class Configs;
class GvntProgress;
struct ConfGvntDecorShop;
struct ProtoBoosterBox;

class ExchangePanelView final : public Component {
 public:
  using Items = SettledItems;
  static constexpr int GOALS_AMOUNT = 3;

  struct Source {
    Configs& configs;
    const ConfGvntDecorShop& shop;
    GvntProgress& progress;
    const ItemTypes& item_types;  // which of several items stands for the reward: the first kind that it has
  };
  struct Callbacks {
    std::function<bool(const std::vector<ItemAmount>& price)> can_paid_price;
    MergeGoal::GetItemsAmount get_items_amount;
    std::function<void()> exchange;
    std::function<void(std::uint32_t item)> goal_info;
    std::function<std::int32_t(std::uint32_t box)> get_box_index;                      // how the box looks
    std::function<bool(SceneObject& panel, std::uint32_t reward)> conditional_reward;  // shows it if there is one
  };
  static ExchangePanelView& Create(SceneObject& root, Source source, Callbacks callbacks);

  void ShowNextReward();
  void UpdateGoals();  // after the field has changed
  bool CanExchange() const;
  bool IsSequenceComplete() const;
  void BeforeExchange();
  void AfterExchange();

  const MergeGoal* GetGoalForItem(std::uint32_t item) const;  // none if nobody wants it
  std::vector<const MergeGoal*> GetOpenGoals() const;

 private:
  void Init();
  void ShowReward(const Items* reward);
  void FillGoals();
  void ShowGoals(bool is_first_time);
  Task<void> ShowWhetherItCanBeExchanged();
  void SwitchButton();
  void OnExchange();
  std::int32_t RewardIndex() const;  // in the shop; -1 for none
  bool HasCurrentRewardSeen() const;
  void SetCurrentRewardSeen(bool value);
  Place Part(std::string_view path) const { return Place(Owner())[path]; }

  std::unique_ptr<const Source> source;
  Callbacks callbacks;
  std::vector<std::unique_ptr<MergeGoal>> goals;
  bool could_exchange = false;
  bool is_exchanged = false;  // and the next reward isn't shown yet: its goals are no longer wanted
  Routine showing;
};

}  // namespace game
