// ConditionalRewardStep is the step of a queue in which the player sees what a campaign has added to a competition's
// reward. Without such an addition it is over at once.
#pragma once

#include "common/g.h"
#include "progression/rewards/conditional_rewards.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/windows/ui_queue.h"

namespace game {

class ConditionalRewardStep final : public UIQueue::IAction {
 public:
  ConditionalRewardStep(EnumActivityType its_type, std::uint32_t its_id) : type(its_type), id(its_id) {}

  void Run(UIQueue::Action next) override {
    const auto reward = G::self->conditional_rewards->TryDequeueActivityAppliedReward(type, id);
    if (!reward) return next();
    UI::OpenAsync<UIConditionalReward>(
        {.init = [items = *reward](UIConditionalReward& window) { window.rewards = items; },
         .and_then = std::move(next)})
        .Forget();
  }

 private:
  const EnumActivityType type;
  const std::uint32_t id;
};

}  // namespace game
