// IRewardsFlightTarget is what rewards fly to: a counter, a button, or whatever an open window offers.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "records/progression/rewards.h"
#include "ui/place.h"

namespace game {

class IRewardsFlightTarget {
 public:
  virtual SceneObject* GetRewardTransform() = 0;
  virtual void OnRewardFlightStart(const ItemAmount& reward) = 0;  // its icons are about to leave
  virtual void OnRewardFlightComplete(const ItemAmount& reward, SceneObject* flight_icon = nullptr,
                                      std::function<void()> on_done = {}) = 0;

 protected:
  ~IRewardsFlightTarget() = default;
};

// Icons take the size of an IRewardsFlightTargetScalable as they land.
class IRewardsFlightTargetScalable {
 public:
  virtual Vec3 CalculateScale(Place flight_item) = 0;

 protected:
  ~IRewardsFlightTargetScalable() = default;
};

// IRewardsFlightTargetUI is a window that has such targets; each may be none.
class IRewardsFlightTargetUI {
 public:
  virtual IRewardsFlightTarget* GetFlightTargetForCoins() = 0;
  virtual IRewardsFlightTarget* GetFlightTargetForLives(std::uint32_t proto_id) = 0;
  virtual IRewardsFlightTarget* GetFlightTargetForM3Boosters(std::uint32_t proto_id) = 0;
  virtual IRewardsFlightTarget* GetFlightTargetForStar() = 0;
  virtual IRewardsFlightTarget* GetFlightTargetCustom(std::uint32_t proto_id) = 0;
  virtual bool IsReadyForRewardTargetFlight() = 0;
  virtual std::uint32_t Priority() const = 0;  // of several open windows the highest wins

 protected:
  ~IRewardsFlightTargetUI() = default;
};

// RewardsFlightTargetSimple is a place that swells when something lands.
class RewardsFlightTargetSimple : public Component, public IRewardsFlightTarget {
 public:
  SceneObject* GetRewardTransform() override { return &Owner(); }
  void OnRewardFlightStart(const ItemAmount&) override {}
  void OnRewardFlightComplete(const ItemAmount& reward, SceneObject* flight_icon,
                              std::function<void()> on_done) override;
};

// RewardsFlightTargetSimpleScalable is the same for icons, whose size it gives to what lands.
class RewardsFlightTargetSimpleScalable final : public RewardsFlightTargetSimple, public IRewardsFlightTargetScalable {
 public:
  Vec3 CalculateScale(Place flight_item) override;
};

// GetFlightTargetCustom gives the window's own place for the item, or else the child at the path, which becomes one;
// none without such a child.
IRewardsFlightTarget* GetFlightTargetCustom(IRewardsFlightTargetUI& window, std::string_view flight_target_path,
                                            std::uint32_t item_proto_id);

}  // namespace game
