// Chooses the cell that a rocket flies to: first what a tutorial or the level asks for, then whatever brings the most
// urgent goal forward, then obstacles, then anything. The random draws, their order and the order in which cells are
// looked at are rules of the game: replays depend on them.
#pragma once

#include <optional>
#include <vector>

#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"

namespace game {

class M3Blackboard;

class M3RocketTargeting {
 public:
  M3RocketTargeting(M3Sim& m3, M3Pos from_pos, bool is_combo_with_bomb);

  M3Cell* FindTarget();  // null when there is no cell at all

 private:
  using Target = std::optional<M3Pos>;
  using Types = std::vector<std::uint32_t>;
  static constexpr M3DamageType HIT = M3DamageType::BOMB_DIRECT;
  struct PortalWayStep {
    M3Pos pos;
    std::int32_t depth;  // steps since the start or the last portal
    std::int32_t warps;  // portals passed before
  };

  // The stages of the search, in their order.
  Target FindDefTargets();
  Target FindGoalChipPos();
  Target FindApplicableGoalChipPos();
  Target FindRandomBlockPos();
  Target FindRandomChipPos();
  Target FindRandomEmptyCellPosWithoutMark();
  Target FindRandomCellPos();

  // A cell whose damage brings the goal forward.
  Target CanChangeProgressOfGoal(const M3Goals::Goal& goal);
  void CheckAvailableGoals();
  void CheckAvailableGoals(M3Goals& goals);
  void CollectForMat(std::uint32_t mat);
  bool CollectForObject(std::uint32_t id);

  // The Collect functions add their cells to goal_pos_list.
  void CollectChipsByMat(std::uint32_t mat);
  void CollectChipsByMatWithPriority(std::uint32_t mat, int priority);
  void CollectStillChipsByMat(std::uint32_t mat);
  void CollectChipsByMatIfRocketIsBombCombo(std::uint32_t mat);
  void CollectChipsByMatUnderBombsWithBlock(std::uint32_t mat);
  void CollectBombBySingleMat(std::uint32_t mat);
  void CollectBlockersByType(std::uint32_t type);
  void CollectCoversByType(std::uint32_t type);
  void CollectChipsAboveBlockers();
  void CollectBombs();
  void CollectByType(const Types& types);
  void CollectPaintTrays();
  void CollectChipsForPaintTray(const M3Chip& tray, M3PosList& list) const;
  void CollectCurtain(std::uint32_t type);
  void CollectChipsByType(std::uint32_t type, bool check_damage);
  void DoCollectChipsByType(std::uint32_t type, bool check_damage);
  void CollectChipsUnderCurtain(std::uint32_t type);

  // The Prioritize functions keep the better ones of goal_pos_list, if there are any.
  void PrioritizeLettersWithoutRainbows();
  void PrioritizeBoxesWithRings();
  void PrioritizeVulnerableCuckooClocks();

  // A compass is hit from where it points to.
  Target CollectCompasses();
  void CheckCompassesInGoalPosList();
  // A key is helped on its way down to the portal for keys.
  Target CollectAmulets();
  bool HasBlockOnChip(M3Pos pos) const;
  Target CheckBlockOnWayToPortal(M3Pos start);
  bool HasPortalForChipInDirectionOfGravity(M3Pos pos);
  void AddWayStep(M3Pos pos, std::int32_t depth, std::int32_t warps);
  Target HasNonMarkedChipOnWayToPortal(bool only_block);

  bool CanRocketDamageChip(const M3Chip* chip) const;
  bool CanRocketDamageCell(const M3Cell& cell) const;
  bool CanDamageRocket(M3Pos pos) const;
  static bool ChipOrChildHasType(const M3Chip* chip, const Types& types);
  static bool IsIgnoreChipTypeIfIsntInGoals(std::uint32_t type);
  bool IsSpreadMat(M3Pos pos) const;

  M3GridIteratorForRocket GetCellsIteratorForRocket() const;
  Target PickRandom(const M3PosList& list);

  M3Sim& m3;
  const M3Pos from_pos;
  const bool is_combo_with_bomb;
  M3Blackboard* const blackboard;

  std::vector<M3Goals::Goal*> available_goals;
  M3PosList goal_pos_list;  // of the goal being looked at
  std::vector<PortalWayStep> way_to_portal;
};

}  // namespace game
