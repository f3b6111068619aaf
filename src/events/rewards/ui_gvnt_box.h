// UIGvntBox is the window of a box that an event gives. The box flies in, opens on a tap, and shows what it held; the
// next tap lets it fly to the player. A tap anywhere and the back key do the same, so there is one way out. Its layout
// starts from event/box or kit/gift_box.
#pragma once

#include <functional>
#include <vector>

#include "common/settled_items.h"
#include "engine/input/pointer_events.h"
#include "engine/motion/animator.h"
#include "events/windows/ui_gvnt_base.h"
#include "script/runtime/task_manager.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

class UIGvntBox : public UIGvntBase, public PointerClickHandler, public UIWindowWithAvatar {
 public:
  using Items = SettledItems;
  using Action = std::function<void()>;

  void TryContinue();

  void SafeStart() override;  // overrides call it, and then fill the box
  void OnPointerClick(PointerEvent&) override { TryContinue(); }
  void OnBackgroundClick() override { TryContinue(); }
  bool OnAndroidBack() override;
  UIAvatarSpec GetAvatarSpec() const override { return UIAvatarSpec::Cat("point"); }

 protected:
  virtual void Arrive();       // a tap while the box flies
  virtual void OpenBox();      // a tap on the closed box
  virtual void Collect() = 0;  // sets the closing up

  void SetMessage(const std::string& text);
  void SelectBox(int look);
  void ShowRewards(const Items& rewards);  // one to eight
  void StopFlight();

  // The rewards fly while the window plays that state. Then comes what was left for later.
  void CloseWithFlight(const Items& rewards, NameHash closing_state, Action then);
  // CloseWithFlightAndCards lets the collection's cards stay behind, and deals them in a window of their own.
  void CloseWithFlightAndCards(const Items& rewards, NameHash closing_state, Action then);

  NameHash open_reward_trigger{"reward"};
  NameHash opened_reward_state{"opened_reward"};
  std::vector<SceneObject*> slots;  // one for each reward
  Ref<Animator> animator;

 private:
  Task<void> PlayRewardAnimation();
  void ShowBoxAtRest();
  void Close(const std::vector<SceneObject*>& flying, const Items& items, NameHash closing_state, Action then);

  Routine play_reward_animation;
  bool is_collected = false;
};

bool IsCollectionCard(const ItemAmount& item);

}  // namespace game
