/*
 * Gives scripts access to portals, chip spawning, rainbow events and level goals. The functions
 * are thin adapters that take the simulation and plain script values, and PortalGoalNatives binds
 * them to script names. The history of passages lives on the blackboard: a successful teleport
 * adds to it, the repeat check reads it and the reset function resets it, while a flag on the
 * portal can switch the check off. The goal functions pass events on to the simulation or read its
 * goals and configuration.
 */
#include "match3/nodes/board_natives.h"
#include "match3/nodes/board_parts.h"
#include "match3/sim/board/blackboard.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/sim.h"
#include "match3/sim/spawning/multi_type_spawner.h"

namespace game {
namespace {

// Passages are saved and looked up under the exit portal, so both callers need a link. A missing
// one throws with the portal's position rather than dereferencing null.
M3Portal& LinkOut(const M3Portal& portal) {
  if (!portal.link_out) throw Error("The portal at " + portal.pos.ToString() + " leads nowhere");
  return *portal.link_out;
}

bool Script_M3PortalTeleport(M3Sim& m3, M3Portal& portal, M3Chip& chip) {
  // Saved only after the teleport has succeeded, so a refused one leaves no passage behind for a
  // later repeat check.
  if (!m3.PortalTeleport(&portal, chip)) return false;
  GetBlackboard(m3).SavePassageThroughPortal(LinkOut(portal), chip);
  return true;
}

bool Script_M3TryRepeatedPassageThroughPortal(M3Sim& m3, M3Portal& portal, M3Chip& chip) {
  // The flag is tested first: a blocked portal answers false without reading the history or
  // needing a link.
  return !portal.block_check_repeated_passage &&
         GetBlackboard(m3).IsRepeatedPassageThroughPortal(LinkOut(portal), chip);
}
void Script_M3BlockCheckRepeatedPassageThroughPortal(M3Sim&, M3Portal& portal) {
  portal.block_check_repeated_passage = true;
}
void Script_M3UnblockCheckRepeatedPassageThroughPortal(M3Sim&, M3Portal& portal) {
  portal.block_check_repeated_passage = false;
}
void Script_M3ResetHistoryOfPassageThroughPortals(M3Sim& m3) {
  GetBlackboard(m3).ResetHistoryOfPassageThroughPortals();
}

// Holds the script until the fall block of the portal's cell is below 1 and the cell has no chip,
// or one for which IsLeavesPos is true. The test comes before the first NextTick, so a free cell
// costs no tick. A portal off the grid fails the wait.
Wait<> Script_M3WaitPortalRelease(M3Sim& m3, M3Portal& portal) {
  const M3Cell* cell = m3.field->cells.TryAt(portal.pos);
  if (!cell) co_await Fail{};
  while (cell->block_for_fall_sequence_ticks >= 1 || (cell->chip && !cell->chip->IsLeavesPos(cell->pos)))
    co_await NextTick{};
}

// False means that there is no default spawner, that it has nothing to offer for this place, or
// that SpawnAt refused. The chip is created only once the spec is known not to be none.
bool Script_M3TrySpawnChipFromPortal(M3Sim& m3, M3Portal& portal) {
  M3Spawner* spawner = GetSpawner(m3).FindSpawner(M3MultiTypeSpawner::DEFAULT_ID);
  if (!spawner) return false;
  const M3SpawnSpec spec = spawner->MakeForSpawnAt(*m3.assets, portal.pos);
  return !spec.is_none() && m3.SpawnAt(portal.pos, m3.CreateChip(spec, portal.pos), M3SourceSpawn::from_spawner);
}

// A type that a generator has already stays as it is, whatever the script asks for.
void Script_M3AddSpawnedType(M3Sim& m3, std::uint32_t type, std::int32_t chance, bool /*overwrite*/) {
  M3SpawnerEntry entry;
  entry.obj = {type, 1, 0, 1};
  entry.chance = chance;
  GetSpawner(m3).AddType(entry);
}

void Script_M3EventRainbowActivation(M3Sim& m3, M3Pos pos, std::uint32_t targets, EnumRainbowActivationType type,
                                     std::uint32_t duration) {
  m3.OnRainbowActivation(pos, targets, type, duration);
}

void Script_M3FireGoalEvent(M3Sim& m3, M3GoalType type, std::uint32_t arg, M3Pos pos, M3GoalAnimType anim_type) {
  // The object is the first one, from layer 0 upwards, whose type equals arg. The event is fired
  // in any case: off the grid or without a match it carries null.
  M3ICellObject* found = nullptr;
  if (const M3Cell* cell = m3.field->cells.TryAt(pos))
    for (int layer = 0; layer < M3Cell::MAX_LAYERS && !found; ++layer)
      if (M3ICellObject* obj = (*cell)[layer]; obj && obj->type() == arg) found = obj;
  m3.GoalEvent(type, arg, pos, anim_type, found);
}
void Script_M3FireGoalConverterChipFail(M3Sim& m3, std::uint32_t type, std::uint32_t tag, M3Pos pos,
                                        M3GoalAnimType anim_type) {
  m3.GoalConverterChipFailEvent(type, static_cast<M3GoalTags>(tag), pos, anim_type);
}

// Sums the coins collected over all coin goals. Counts of zero or less are left out before the
// cast, because -1 as an unsigned number would add 4294967295.
std::uint32_t Script_M3GetMoneyForGoals(M3Sim& m3) {
  std::uint32_t money = 0;
  for (const M3Goals::Goal& goal : m3.goals.summed_goals)
    if (goal.type == M3GoalType::COLLECT && goal.id == KindOf(M3Chips::coin) && goal.collected_num > 0)
      money += std::uint32_t(goal.collected_num);
  return money;
}
M3GoalTags Script_M3GoalTagFindByType(M3Sim& m3, std::uint32_t type) {
  // The tag is kept in a different class for each sort of object, so five casts are tried in turn.
  // A null configuration fails them all and ends at none, as does one of another class.
  const auto* conf = m3.assets->conf_repo.FindConfig<ConfBase>(type);
  if (const auto* chip = dynamic_cast<const M3ConfChip*>(conf)) return chip->goal_tag;
  if (const auto* cover = dynamic_cast<const M3ConfCover*>(conf)) return cover->goal_tag;
  if (const auto* blocker = dynamic_cast<const M3ConfBlocker*>(conf)) return blocker->goal_tag;
  if (const auto* blocked = dynamic_cast<const M3ConfBlocked*>(conf)) return blocked->goal_tag;
  if (const auto* rider = dynamic_cast<const M3ConfRider*>(conf)) return rider->goal_tag;
  return M3GoalTags::none;
}
bool Script_M3GoalExists(M3Sim& m3, std::uint32_t type) {
  return m3.field->ExistsGoals(type);
}

}  // namespace

// Built on the first call and shared by later ones. The argument names stand in the order of the
// C++ parameters, so a changed signature has to be changed here too.
const NativeList& PortalGoalNatives() {
  static const NativeList natives{
      Fn("M3PortalTeleport", Script_M3PortalTeleport, {"m3", "portal", "chip"}),
      Fn("M3ResetHistoryOfPassageThroughPortals", Script_M3ResetHistoryOfPassageThroughPortals, {"m3"}),
      Fn("M3TryRepeatedPassageThroughPortal", Script_M3TryRepeatedPassageThroughPortal, {"m3", "portal", "chip"}),
      Fn("M3BlockCheckRepeatedPassageThroughPortal", Script_M3BlockCheckRepeatedPassageThroughPortal, {"m3", "portal"}),
      Fn("M3UnblockCheckRepeatedPassageThroughPortal", Script_M3UnblockCheckRepeatedPassageThroughPortal,
         {"m3", "portal"}),
      Fn("M3WaitPortalRelease", Script_M3WaitPortalRelease, {"m3", "portal"}),
      Fn("M3TrySpawnChipFromPortal", Script_M3TrySpawnChipFromPortal, {"m3", "portal"}),
      Fn("M3AddSpawnedType", Script_M3AddSpawnedType, {"m3", "type", "chance", "overwrite"}, false),
      Fn("M3EventRainbowActivation", Script_M3EventRainbowActivation, {"m3", "pos", "targets", "type", "duration"}, 0),
      Fn("M3FireGoalEvent", Script_M3FireGoalEvent, {"m3", "type", "arg", "pos", "anim_type"}),
      Fn("M3FireGoalConverterChipFail", Script_M3FireGoalConverterChipFail, {"m3", "type", "tag", "pos", "anim_type"}),
      Fn("M3GetMoneyForGoals", Script_M3GetMoneyForGoals, {"m3"}),
      Fn("M3GoalTagFindByType", Script_M3GoalTagFindByType, {"m3", "type"}),
      Fn("M3GoalExists", Script_M3GoalExists, {"m3", "type"}),
  };
  return natives;
}

}  // namespace game
