// The chest's button in the HUD, for the one test group that isn't reminded of the chest by its window.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class ABTesting;
class AdsVideoChestReward;

enum class AdsChestIconState : std::int32_t { unknown = 0, disabled = 1, idle = 2, notify = 3 };

class IconAdsChest {
 public:
  IconAdsChest(Place root, const AdsVideoChestReward& chest_reward, const ABTesting& ab_testing);

  void Setup();
  void Refresh();

 private:
  static constexpr std::int32_t GROUP_WITH_ICON = 2;

  AdsChestIconState ResolveState() const;
  void SetState(AdsChestIconState state);

  AdsChestIconState current_state = AdsChestIconState::unknown;
  Place root;
  Ref<Animator> mark_animator;
  const AdsVideoChestReward& chest_reward;
  const std::int32_t ab_group_idx;
};

}  // namespace game
