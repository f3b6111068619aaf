// UIGvntFinalConvertedReward shows, when an event is over, what has become of the seeds, flowers or currency that were
// left: they fly into a box, and out of it come rewards. The player has these already.
#pragma once

#include "events/rewards/ui_gvnt_box.h"

namespace game {

class AnimatedStockCounterLabel;

class UIGvntFinalConvertedReward final : public UIGvntBox {
 public:
  static constexpr const char* NAME = "UIGvntFinalConvertedReward";

  void SafeStart() override;
  void OnClose() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Rire("farewell"); }

  // Whoever opens the window sets what follows.
  Items rewards, converted;

 private:
  void SetupCounters();
  AnimatedStockCounterLabel& SetupCounter(const char* path, std::uint32_t resource);
  void Arrive() override;
  void OpenBox() override;
  void Collect() override;

  Ref<AnimatedStockCounterLabel> seeds_counter, flowers_counter, currency_counter;
};

}  // namespace game
