// UIGvntSpecialShop is the event's second row of rewards, which begins anew from time to time: boxes of boosters
// mostly. A box that the progress reaches is opened, and its contents given, before the player sees them.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "events/shop/gift_tooltips.h"
#include "events/shop/reward_bar.h"
#include "events/windows/ui_gvnt_base.h"
#include "ui/place.h"

namespace game {

class GvntSpecialProgress;
struct ConfGvntDecorShop;

class UIGvntSpecialShop final : public UIGvntBase {
 public:
  struct Row {
    const char* currency_icon;       // on a card that is still to be reached
    bool waits_for_tutorial = true;  // the progress shows when the lesson is over
    bool has_default_text = true;
  };

  void SafeStart() override;
  void OnBackgroundClick() override { OnExit(); }
  bool OnAndroidBack() override;

  const Row* row = nullptr;

 private:
  void OnExit();
  std::string GetText() const;
  void FillCards();
  void FillCard(Place card, std::int32_t index);
  void UpdateCard(std::int32_t index);

  Task<void> ShowWhenDrawn();
  void ShowSeenProgress();
  Task<void> ShowNewWhenOpen();
  bool TryRunSpecialShopTutorial();
  void SetupNewProgressAnimation();
  void ClaimNextReward(std::int32_t index);
  RewardBar::Progress PlaceOfProgress() const;

  const ConfGvntDecorShop* shop = nullptr;
  GvntSpecialProgress* progress = nullptr;
  Place root, content;
  std::vector<SceneObject*> cards;
  RewardBar progress_bar;
  GiftTooltips milestone_tooltips;
  bool new_progress_is_set = false;
  Subscription on_reset;
};

}  // namespace game
