// UIFlyGoalSpec says how something collected flies to its goal's icon.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/math.h"
#include "match3/sim/rules/goals.h"

namespace game {

class M3ICellObject;
class UIM3;

struct UIFlyGoalSpec {
  static constexpr std::array<std::uint32_t, 7> goal_tag_vals{
      std::uint32_t(M3GoalTags::none),  std::uint32_t(M3GoalTags::letter), std::uint32_t(M3GoalTags::bomb),
      std::uint32_t(M3GoalTags::paint), std::uint32_t(M3GoalTags::coil),   std::uint32_t(M3GoalTags::cookie),
      std::uint32_t(M3GoalTags::chain)};

  UIFlyGoalSpec() = default;
  // UIFlyGoalSpec takes the sound of what was collected when it gets none of its own.
  UIFlyGoalSpec(const M3Goals::Goal* goal, Vec3 goal_pos, const UIM3& ui, M3ICellObject* obj,
                std::optional<std::string> sound);

  bool IsCollectByTag() const;
  bool IsCollectLetter() const { return goal && goal->id == std::uint32_t(M3GoalTags::letter); }
  std::string GetGoalSound(const UIM3& ui, M3ICellObject* obj) const;

  const M3Goals::Goal* goal = nullptr;
  Vec3 goal_pos;  // of the icon, in the world
  std::string sound;
  std::uint32_t goal_id = 0;
  bool is_collect_by_tag = false;
  bool is_collect_letter = false;
};

}  // namespace game
