// ExchangeSequencePanel is the left side of the second quest board: the next reward of a track, what it costs, and how
// much of that the player has. When a period's boxes are all taken it counts down to the next ones.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "common/settled_items.h"
#include "events/boards/reward_track.h"
#include "events/boards/slot_view.h"
#include "ui/place.h"

namespace game {

class ExchangeSequencePanel {
 public:
  struct Callbacks {
    std::function<void()> on_resource_click, on_shop_click;
    std::function<void(const SceneObject& icon, const SettledItems& reward)> on_bonus_icon_click;
  };

  ExchangeSequencePanel(Place root, RewardTrack& track, Callbacks callbacks);
  ExchangeSequencePanel(const ExchangeSequencePanel&) = delete;

  void Update();
  bool IsRewardAvailable() const { return !track.special || !track.IsCompleted(); }
  bool CanExchange() const { return track.CanExchange(); }
  std::optional<SettledItems> Exchange();
  SceneObject& GetFlightTarget() const;  // where the currency goes

  const ResourceCounter resource_counter;
  std::function<void()> OnReset;  // the rewards have begun anew

 private:
  void Init();
  void InitResetTimers();
  void UpdateView();
  void UpdateReward();
  void UpdateAdditionalReward();
  void UpdateProgress();
  void SetReward(const SettledItems& reward);
  void PlayNewReward();
  std::int32_t GetCurrentRewardIndex() const;  // its place in the shop; -1 without one
  Place Part(const char* path) const;          // of the reward panel

  const Place root;
  RewardTrack& track;
  const Callbacks callbacks;
  Ref<LinearSmoothProgressBar> progressbar;
  Ref<SmoothProgressText> text_progress, exchange_progress;
  Ref<Animator> reward_animator;
  bool first_update = true;
  Subscription on_reset;
};

}  // namespace game
