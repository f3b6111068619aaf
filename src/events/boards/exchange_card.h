// ExchangeCard is one step of a reward track: its reward, what it costs, and the button that buys it when it is the
// next one.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "events/boards/reward_track.h"
#include "ui/place.h"

namespace game {

class BonusTooltip;
class Configs;

// RewardLook is what a card shows for a whole reward: its decor, or else its box, or else its first item. A gift beside
// it stands for the rest.
struct RewardLook {
  std::string name, icon;
  SettledItems more;
};
RewardLook LookOfReward(const SettledItems& reward, Configs& configs);
ItemAmount PriceOf(const ConfGvntExchangeSpec& step, const ConfGvntDecorShop& shop);  // 0 for one that is free

class ExchangeCard {
 public:
  // The last card of a track may have an icon for each kind of thing in its reward.
  ExchangeCard(const RewardTrack& track, std::int32_t step, SceneObject& root, BonusTooltip& tooltip,
               std::function<void()> on_buy);

  void Update();
  bool IsExchanged() const { return track.GetCurrentProgress() > step; }
  bool IsCurrent() const { return track.GetCurrentProgress() == step; }
  Task<void> PlayCompleteAnim();
  SceneObject& PriceIcon() const;

  const Place root;

 private:
  void InitRewards(BonusTooltip& tooltip) const;
  void InitRewardIcons(BonusTooltip& tooltip) const;
  Place Plate(const char* path) const;

  const RewardTrack& track;
  const std::int32_t step;  // of the track, from 0
  const ConfGvntExchangeSpec& conf;
  Ref<Animator> animator;  // of the whole card; without it the mark and the price have their own
};

}  // namespace game
