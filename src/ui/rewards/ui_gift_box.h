// UIGiftBox is a window in which a box flies in, opens on a tap, and hands out its rewards on the next. Its layout
// starts from kit/gift_box.
//
// A tap anywhere and the back key all do the same, so the player has one way out: CollectRewards, which runs once.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/task.h"
#include "engine/input/pointer_events.h"
#include "engine/motion/animator.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIGiftBox : public UIWindowBase, public PointerClickHandler {
 public:
  static constexpr NameHash AnimTriggerReward{"reward"};
  static constexpr NameHash AnimStateChest{"opened"};
  static constexpr NameHash AnimStateList{"opened_reward"};

  void Next();  // skips the arrival, opens the box, or collects

  void Start() override;  // overrides call it, and then set their texts and looks
  void OnPointerClick(PointerEvent&) override { Next(); }
  void OnBackgroundClick() override { Next(); }
  bool OnAndroidBack() override;
  void OnClose() override;

  // Whoever opens the window sets the fields below.
  SettledItems rewards;
  std::optional<Vec3> start_position;     // in the world; none: where the layout lets the box start
  std::function<void()> start_animation;  // when the box takes off
  std::function<void()> on_collect;       // the place for the grant
  std::function<void()> end;              // when the rewards have landed, or the box has gone without them
  bool can_skip_arrival = true;

 protected:
  virtual void CollectRewards();  // an override grants, and ends in CloseWithFlight
  void CloseWithFlight(const std::vector<SceneObject*>& flying, const SettledItems& items, std::function<void()> then);
  void SetTitle(const std::string& text) { Part("ui_safe_area/title_txt").Write(text); }
  void SelectBox(int look);

  std::vector<SceneObject*> slots;  // one for each reward
  Ref<Animator> animator;
  Ref<SceneObject> fly_lockbox, lockbox;

 private:
  Task<void> PlayRewardAnimation();
  void ShowBoxAtRest();

  Routine play_reward_animation;
  bool is_collected = false;
};

}  // namespace game
