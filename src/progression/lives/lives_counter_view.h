// LivesCounterView shows the player's lives, and the time until the next one or the rest of an unlimited period.
#pragma once

#include <cstdint>
#include <string>

#include "ui/rewards/rewards_flight_target.h"
#include "ui/widgets/animated_counter_label.h"

namespace game {

class PeriodicRegenerator;
class StockRegenerator;

class AnimatedLivesCounterLabel final : public AnimatedAutoCounterLabel {
 public:
  double GetValue() const override;

  const PeriodicRegenerator* lives = nullptr;
};

class LivesCounterView final : public Component, public IRewardsFlightTarget {
 public:
  void SetAnimTime(float value);
  std::uint32_t GetTimeToDisplay() const;
  std::string TimerFormatter(std::uint32_t interval) const;
  bool ShouldDisplayMaxText() const;

  SceneObject* GetRewardTransform() override;
  void OnRewardFlightStart(const ItemAmount&) override {}
  void OnRewardFlightComplete(const ItemAmount& reward, SceneObject* flight_icon,
                              std::function<void()> on_done) override;

  void Start() override;
  void Update() override;

  // Set before it starts.
  std::string lives_count_path = "life_counter";
  std::string lives_timer_path = "text_counter";
  std::string heart_icon_path = "heart_icon";
  std::string unlim_icon_path = "heart_icon2";
  std::string max_lives_text;  // in place of the time while lives are full
  const StockRegenerator* lives_mgr = nullptr;

  Ref<SceneObject> heart_icon, unlim_icon;
  Ref<AnimatedLivesCounterLabel> counter;

 private:
  float amin_time = 0;
};

}  // namespace game
