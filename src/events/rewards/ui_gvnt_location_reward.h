// UIGvntLocationReward is the box that comes with a piece of an event's location, and the one for the whole location.
#pragma once

#include "events/rewards/ui_gvnt_box.h"

namespace game {

class UIGvntLocationReward final : public UIGvntBox {
 public:
  struct Row {};

  void SafeStart() override;
  bool OnAndroidBack() override { return true; }
  UIAvatarSpec GetAvatarSpec() const override;

  const Row* row = nullptr;

  // Whoever opens the window sets what follows.
  Items rewards;
  Ref<SceneObject> src_tfm;  // from where the box flies; none: from the foot of the screen

 private:
  void Arrive() override {}
  void Collect() override { CloseWithFlightAndCards(rewards, "close", {}); }
};

}  // namespace game
