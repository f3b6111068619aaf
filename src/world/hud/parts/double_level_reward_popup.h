// DoubleLevelRewardPopup offers to pay a won level's coins once more for an advertisement. Any answer of the player's
// ends the offer for that level; an advertisement that fails does not.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/motion/animator.h"
#include "records/shop/ads_enums.h"
#include "ui/place.h"

namespace game {

class M3GameSession;
struct AdShowResult;

class DoubleLevelRewardPopup final : public Component {
 public:
  using Action = std::function<void()>;
  static constexpr EnumAdPlacement AD_PLACEMENT = EnumAdPlacement::DoubleLevelReward;

  void Init();
  void Show(M3GameSession& session);
  void Close();
  void Hide(Action when_gone = {});  // unless it is going anyway
  bool IsVisible() const { return !animator->IsIn("closed"); }
  void HandleLanguageChange();

  void OnAdImpressionComplete(const AdShowResult& result);

 private:
  Place Part(const std::string& path) const;
  void SetupMessage();
  void WatchAd();
  void OnClose();
  void OnAdCompletedHandler(EnumAdPlacement placement);
  void MarkAsDoubled();
  void GrantAdsReward(const AdShowResult& result) const;
  void AnimateAdsReward() const;
  Task<void> RunWhenGone(Action action);

  Ref<Animator> animator;
  M3GameSession* last_game = nullptr;  // it lasts until the next level, and the HUD doesn't
  Subscription ad_completed;
};

}  // namespace game
