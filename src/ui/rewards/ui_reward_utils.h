// UIRewardUtils turns an item into what the player sees of it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "records/shared/shared.h"
#include "script/runtime/behavior_tree.h"

namespace engine {
class SceneObject;
}

namespace game {

class IRewardsFlightTarget;

class UIRewardUtils {
 public:
  // LayoutSpec tells how windows lay out so many rewards: which row of slots shows, and which of its places are used.
  struct LayoutSpec {
    std::int32_t rewards;
    std::string name;
    std::vector<std::string> children;
  };
  static const std::vector<LayoutSpec> layout_specs;

  static constexpr float FlightTweenDuration = 0.65f;
  static constexpr float FlightTweenDelay = 0.15f;       // from icon to icon
  static constexpr float FlightBeforeTweenDelay = 0.4f;  // before the first

  struct Flight {
    bool notify_target = true;                   // counters hold back what is on its way to them
    std::vector<IRewardsFlightTarget*> targets;  // one for each slot; without them the open windows offer theirs
    float additional_delay = 0;
    float target_scale = 1;
    Vec3 slots_offset;  // from the target, in its parent's space
  };

  static const ConfBase* GetConf(const ItemAmount& item);  // none for an unknown item
  // GetIcon gives the path of the item's picture, empty without one. What makes a stock endless shows its own, or else
  // that of the stock.
  static std::string GetIcon(const ConfBase& conf, bool with_infinity);
  static std::string GetIcon(const ItemAmount& item, bool with_infinity);
  static std::string GetIcon(std::uint32_t stock, bool with_infinity);
  // GetRewardName returns what stands below the picture: "1,500", "x3", "30 min", or nothing for what there is only one
  // of.
  static std::string GetRewardName(const ConfBase* conf, const ItemAmount& item, bool short_time);
  static std::string GetRewardName(const ItemAmount& item, bool short_time);
  static std::optional<std::uint32_t> GetDuration(const ConfBase& conf,
                                                  const ItemAmount& item);  // of a timed one, in seconds

  // GetUIFlightTarget returns what the open window of the highest priority has for the item, or null.
  static IRewardsFlightTarget* GetUIFlightTarget(const ItemAmount& item);
  static Vec3 GetDefaultPosition(const ItemAmount& item);  // in the viewport, without a target

  // Let copies of the slots fly, and hide the slots at once: who makes a script runs it. Input is locked while the
  // rewards fly to their targets. The other flight goes up and fades.
  static NodePtr BuildRewardsFlightScript(const std::vector<SceneObject*>& slots, const SettledItems& rewards,
                                          const Flight& flight);
  static NodePtr BuildRewardsFlightToAlphaScript(const std::vector<SceneObject*>& slots, float additional_delay,
                                                 float slot_delay, float fly_distance);

  static void Bounce(SceneObject& object, float scale_mult);  // something has landed on it
};

}  // namespace game
