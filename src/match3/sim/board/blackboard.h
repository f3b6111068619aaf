// M3Blackboard holds what the parts around a running board share with each other: settings of the level, targets chosen
// by scripts, and counts of what is being shown. The board itself only clears it away at its end.
#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/base/event.h"
#include "match3/sim/board/portals_controller.h"
#include "match3/sim/board/pos.h"

namespace game {

class M3Chip;
class M3Portal;
class M3Sim;

class M3IBlackboard {
 public:
  virtual ~M3IBlackboard() = default;
  virtual void Destroy() = 0;
};

struct M3RandomRingInBox {
  std::int32_t field_index = -1;
  std::int32_t zone_index = -1;
  bool can_set_random_ring = true;
  std::int32_t amount_random_ring = 0;
};

class M3Blackboard : public M3IBlackboard {
 public:
  explicit M3Blackboard(M3Sim& m3);

  // Animation counts and the attempt's figures stay.
  void Destroy() override;

  // Default targets are where foam, honey and rockets go when nothing better is found. A damaged chip is no rocket
  // target any more.
  M3Pos GetDefaultFoamTarget() const { return def_foam_target; }
  void SetDefaultFoamTarget(M3Pos pos) { def_foam_target = pos; }
  void ResetDefaultFoamTarget() { def_foam_target = M3Pos::None; }
  M3Pos GetDefaultHoneyTarget() const { return def_honey_target; }
  void SetDefaultHoneyTarget(M3Pos pos) { def_honey_target = pos; }
  void ResetDefaultHoneyTarget() { def_honey_target = M3Pos::None; }
  M3PosList& GetDefaultRocketTargets() { return def_rocket_targets; }
  void SetDefaultRocketTargets(const M3ConfLevelSpecifics& s);  // adds to those already there
  void ResetDefaultRocketTargets() { def_rocket_targets.clear(); }

  // Passages of chips through portals in this turn.
  bool IsRepeatedPassageThroughPortal(const M3Portal& portal, const M3Chip& chip) const {
    return portals_controller.IsRepeatedPassageThroughPortal(portal, chip);
  }
  void SavePassageThroughPortal(const M3Portal& portal, const M3Chip& chip) {
    portals_controller.SavePassageThroughPortal(portal, chip);
  }
  void ResetHistoryOfPassageThroughPortals() { portals_controller.ResetHistoryOfPassageThroughPortals(); }

  // M3RandomRingInBox limits how many boxes of a zone get a ring at random. A zone that the level does not set up has
  // no limit of its own.
  void SetRandomRingInBox(const M3ConfLevelSpecifics& s);
  M3RandomRingInBox FindRandomRingInBox(std::int32_t field_index, std::int32_t zone_index) const;
  bool CanSetRandomRingInBox(std::int32_t field_index, std::int32_t zone_index) const;
  std::int32_t GetAmountRandomRingInBox(std::int32_t field_index, std::int32_t zone_index) const;  // -1: none
  void ResetListFieldsWithRandomRingInBox() { fields_with_random_ring_in_box.clear(); }

  // ConcurrentlyAnimatedBoosters counts the animations of each booster that run at once.
  void ConcurrentlyAnimatedBoostersAdd(std::uint32_t booster_id);
  void ConcurrentlyAnimatedBoostersRemove(std::uint32_t booster_id);
  std::int32_t ConcurrentlyAnimatedBoostersGetCount(std::uint32_t booster_id) const;
  std::int32_t ConcurrentlyAnimatedBoostersGetTotalCount() const;

  std::uint32_t attempt = 0;
  float factor_by_missed_days = 0;
  bool cat_ignore_block_input = false;                         // while a widget's tutorial blocks the input
  std::int32_t last_turns_num_with_haptics_block_damage = -1;  // one vibration per turn
  bool is_last_target_rocket = false;                          // what the last rocket aimed at was a rocket itself

 private:
  void OnDamageChip(const M3Chip* chip);
  void OnEvent(M3Event event);

  M3Sim* m3;  // null once destroyed
  Subscription on_event, on_damage;
  M3Pos def_foam_target = M3Pos::None;
  M3Pos def_honey_target = M3Pos::None;
  M3PosList def_rocket_targets;
  M3PortalsController portals_controller;
  std::vector<M3RandomRingInBox> fields_with_random_ring_in_box;
  std::unordered_map<std::uint32_t, std::int32_t> concurrently_animated_boosters;
};

}  // namespace game
