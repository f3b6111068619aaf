// NewRewardSequence shows the player all that one reward of an event brings, step by step: decor finds its place,
// clothes and an avatar are shown, the rest flies out of a box, checkpoints are marked, and the event's story goes on.
//
// The reward is in the inventory already. A step goes on to the next when its window has closed.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "common/settled_items.h"
#include "ui/windows/player_is_busy.h"

namespace game {

class GvntBase;

class NewRewardSequence {
 public:
  using Action = std::function<void()>;
  using Items = SettledItems;

  static void Run(GvntBase& gvnt, const Items& reward, Action on_close);
  static Action PlaceFestiveDecor(GvntBase& gvnt, const Items& decor, Action next);  // one piece after the other

 private:
  // Busy holds from the decor to the end. All steps share it, so that it goes with them should they be cut off.
  using Busy = std::shared_ptr<std::optional<PlayerIsBusy>>;

  // These functions return the action that shows their part, or `next` if there is nothing to show.
  static Action DecorReward(GvntBase& gvnt, const Items& reward, Busy busy, Action next);
  static Action ClothesReward(GvntBase& gvnt, const Items& reward, Action next);
  static Action AvatarReward(GvntBase& gvnt, const Items& reward, Action next);
  static Action MilestoneReward(GvntBase& gvnt, const Items& reward, Action next);
  static Action AwaitMilestoneReward(Action next);
  static Action Checkpoints(GvntBase& gvnt, Action next);
  static Action ConditionalReward(GvntBase& gvnt, Action next);
  static Action DoneWithReward(GvntBase& gvnt, const Items& reward, Busy busy, Action on_close);

  static void PresentNewDecor(GvntBase& gvnt, const Items& reward, const Busy& busy, const Action& next);
  static Action PlaceGeoSocietyDecor(GvntBase& gvnt, std::uint32_t id, Action next);
  static Action GeoSocietyFinalDecor(GvntBase& gvnt, const Items& reward, Action next);
  static void OnDoneWithInterimReward(std::int32_t reward_index, GvntBase& gvnt, const Action& on_close);
  static void OnDoneWithFinalReward(const Items& reward, std::int32_t reward_index, GvntBase& gvnt);
  static void AutoApplyRewards(GvntBase& gvnt, const Items& reward);
};

}  // namespace game
