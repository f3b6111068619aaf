// Offers to open the full surprise box for a video. A player who declines gives the box up.
#pragma once

#include <vector>

#include "common/settled_items.h"
#include "engine/base/task.h"
#include "engine/input/pointer_events.h"
#include "engine/motion/animator.h"
#include "ui/widgets/ui_avatar_spec.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class AdsSurpriseBoxReward;
class IInventory;
struct AdShowResult;

class UIAdsSurpriseBoxReward final : public UIWindowBase, public UIWindowWithAvatar, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UIAdsSurpriseBoxReward";

  void Init(AdsSurpriseBoxReward& box, IInventory& its_inventory);
  void Start() override;
  void OnPointerClick(PointerEvent&) override { Close(); }
  void OnBackgroundClick() override { Close(); }
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Cat("in_box_glad"); }

  void PlayBoxAnimation() { StartRoutine(FlyBoxIn()); }
  void WatchAd();
  void CollectRewards();  // lets them fly: they were granted as the video ended
  void Discard();
  void Close();

 private:
  static constexpr NameHash AnimStateBoxIconSpawn{"spawn"}, AnimStateReward{"reward"};

  Task<void> FlyBoxIn();
  void OnAdComplete(const AdShowResult& result);
  void GrantRewards(const AdShowResult& result);
  void ShowRewards();

  AdsSurpriseBoxReward* ads_surprise_box_reward = nullptr;
  IInventory* inventory = nullptr;
  SettledItems rewards;
  Place watch_btn, continue_btn, fly_lockbox, lockbox, burning_booster_root;
  std::vector<SceneObject*> slots;
  bool has_asked_for_video = false;
};

}  // namespace game
