/*
 * Chooses the cell that a rocket flies to. FindTarget tries its stages in order, from preset
 * targets and goals through umbrella wishes and obstacles down to any cell, and the first position
 * found wins. For goals, CanChangeProgressOfGoal clears the shared goal_pos_list, collectors
 * append to it, the Prioritize functions narrow it, and PickRandom draws from what is left, so
 * each goal asked about discards the list of the one before. Marked cells are passed over by most
 * stages, but the mark on the chosen cell is left to the caller.
 */
#include "match3/nodes/rocket_targeting.h"

#include <algorithm>

#include "match3/nodes/board_parts.h"
#include "match3/sim/board/blackboard.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/setup/conf_repo.h"
#include "match3/sim/specifics/specifics.h"

namespace game {
namespace {

// Goals whose id is a number of its own, not the kind of an object.
constexpr std::uint32_t GOAL_COOKIE = 105096733;

// The enum argument counts only by its type, which selects the table to search; its value is not
// used.
template <class Enum>
bool IsKindOf(std::uint32_t id, Enum) {
  return TableOf(Enum{}).find(std::int32_t(id)) != nullptr;
}

bool Contains(const std::vector<std::uint32_t>& types, std::uint32_t type) {
  return std::find(types.begin(), types.end(), type) != types.end();
}

}  // namespace

// The blackboard may be null, so code that uses the member has to test it first.
M3RocketTargeting::M3RocketTargeting(M3Sim& m3, M3Pos from_pos, bool is_combo_with_bomb)
    : m3(m3), from_pos(from_pos), is_combo_with_bomb(is_combo_with_bomb), blackboard(FindBlackboard(m3)) {}

// Null comes back only when even the last stage has no cell to offer, or when the position found
// is off the grid.
M3Cell* M3RocketTargeting::FindTarget() {
  Target target = FindDefTargets();
  if (!target) target = FindGoalChipPos();
  if (!target) target = FindApplicableGoalChipPos();
  if (!target) target = FindRandomBlockPos();
  if (!target) target = FindRandomChipPos();
  if (!target) target = FindRandomEmptyCellPosWithoutMark();
  if (!target) target = FindRandomCellPos();
  M3Cell* cell = target ? m3.field->cells.TryAt(*target) : nullptr;
  // Kept for the next rocket, whose CollectBombs reads it. It is rewritten for each target found,
  // so one target that isn't a rocket lifts the ban.
  if (cell && blackboard)
    blackboard->is_last_target_rocket = cell->chip && cell->chip->type() == KindOf(M3Chips::rocket);
  return cell;
}

// Stages

// FindDefTargets forgets the targets that can't be taken now.
M3RocketTargeting::Target M3RocketTargeting::FindDefTargets() {
  if (!blackboard) return {};
  M3PosList& targets = blackboard->GetDefaultRocketTargets();
  while (!targets.empty()) {
    // Copied, because the erase that follows would leave a reference to the front dangling.
    // Erasing comes before the test, so each target is tried once; those behind the chosen one
    // stay on the blackboard for later rockets.
    const M3Pos pos = targets.front();
    targets.erase(targets.begin());
    const M3Cell* cell = m3.field->cells.TryAt(pos);
    if (cell && m3.IsInActiveZone(pos) && !cell->HasAnyMark() && CanRocketDamageCell(*cell)) return pos;
  }
  return {};
}

M3RocketTargeting::Target M3RocketTargeting::FindGoalChipPos() {
  CheckAvailableGoals();
  // Highest priority first. The stable sort keeps goals of equal priority in the order they were
  // collected, which also fixes the order of the random draws below.
  std::stable_sort(available_goals.begin(), available_goals.end(),
                   [](const M3Goals::Goal* a, const M3Goals::Goal* b) { return a->priority > b->priority; });
  M3PosList priority_pos_list;
  for (const M3Goals::Goal* first : available_goals) {
    // Each goal of this priority puts in one position, drawn from its own cells, and the final
    // draw is among those. A goal with twenty cells thus weighs no more than one with two, while a
    // barrier's goal that is listed twice counts twice. Lower priorities get their turn only when
    // the whole group yields nothing.
    for (const M3Goals::Goal* goal : available_goals)
      if (goal->priority == first->priority)
        if (const Target pos = CanChangeProgressOfGoal(*goal)) priority_pos_list.push_back(*pos);
    if (!priority_pos_list.empty()) return PickRandom(priority_pos_list);
  }
  return {};
}

// The list holds pointers to goals that belong to the field and its barriers, so it is rebuilt for
// each search and must not outlive them.
void M3RocketTargeting::CheckAvailableGoals() {
  available_goals.clear();
  CheckAvailableGoals(m3.field->FindGoals(m3.field->curr_zone_idx));
  CheckAvailableGoals(m3.field->FindGoals(-1));
}

// The barriers' goals come once for the zone and once for the field.
void M3RocketTargeting::CheckAvailableGoals(M3Goals& goals) {
  // CanChangeProgressOfGoal serves as a yes or no here; the position it picks is dropped and drawn
  // anew later. It still uses up a random number whenever it finds cells, so skipping the call
  // would change later results. A complete goal stays in play while it is collectable.
  for (M3Goals::Goal& goal : goals.goals)
    if ((!goal.is_complete() || goal.is_collectable()) && CanChangeProgressOfGoal(goal))
      available_goals.push_back(&goal);
  for (M3Barrier* barrier : m3.field->barriers)
    if (barrier->goal && !barrier->goal->is_complete() && m3.IsInActiveZone(barrier->pos()) &&
        m3.IsBarrierAvailableByPriority(*barrier, false, nullptr) && CanChangeProgressOfGoal(*barrier->goal))
      available_goals.push_back(&*barrier->goal);
}

// FindApplicableGoalChipPos picks one of the chips that umbrellas wait for.
M3RocketTargeting::Target M3RocketTargeting::FindApplicableGoalChipPos() {
  // Two passes: the first gathers the kinds wanted by unmarked umbrellas, each kind once, the
  // second looks for damageable chips of those kinds.
  Types types;
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();) {
    const M3Chip* chip = it.item->chip;
    if (it.item->HasAnyMark() || !chip || !M3Specifics::IsUmbrella(chip->type())) continue;
    for (const M3ConfGoalEventHandler& handler : chip->conf->on_goal_event)
      for (M3Chips wanted : handler.applicable_goal_chips)
        if (!IsIgnoreChipTypeIfIsntInGoals(KindOf(wanted)) && !Contains(types, KindOf(wanted)))
          types.push_back(KindOf(wanted));
  }
  if (types.empty()) return {};
  // The list still holds cells from the last goal asked about, and they would otherwise join the
  // draw.
  goal_pos_list.clear();
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();)
    if (!it.item->HasAnyMark() && it.item->chip && Contains(types, it.item->chip->type()) &&
        CanRocketDamageChip(it.item->chip))
      goal_pos_list.push_back(it.item->pos);
  return PickRandom(goal_pos_list);
}

// Chips that stay in place come first, the last one found foremost.
M3RocketTargeting::Target M3RocketTargeting::FindRandomBlockPos() {
  goal_pos_list.clear();
  std::int32_t still_count = 0;
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();) {
    const M3Chip* chip = it.item->chip;
    if (it.item->HasAnyMark() || !CanRocketDamageChip(chip) || IsIgnoreChipTypeIfIsntInGoals(chip->type())) continue;
    // Tested before is_still, so a still chip that is a block or lies under a cover counts as an
    // obstacle and gets no precedence.
    if (m3.IsBlock(chip) || it.item->cover) {
      goal_pos_list.push_back(it.item->pos);
    } else if (chip->conf->is_still) {
      // Still chips go in at the front, so the resize below can cut off the obstacles behind them.
      // Obstacles A and B and still chips S and T, met in the order A, S, B, T, give T, S, A, B,
      // which is cut to T, S. One still chip is enough to rule out all obstacles.
      goal_pos_list.insert(goal_pos_list.begin(), it.item->pos);
      ++still_count;
    }
  }
  if (still_count > 0) goal_pos_list.resize(std::size_t(still_count));
  return PickRandom(goal_pos_list);
}

// Walks the zone in random order and takes the first cell that fits, so no list is needed. A cell
// whose chip can't be hit still fits if its cover can.
M3RocketTargeting::Target M3RocketTargeting::FindRandomChipPos() {
  M3GridRandAllIterator<M3Cell> it(m3.field->cells, *m3.rand, m3.GetActiveZoneRect());
  while (it.Next()) {
    const M3Cell& cell = *it.item;
    if (cell.HasAnyMark() || (cell.chip && IsIgnoreChipTypeIfIsntInGoals(cell.chip->type()))) continue;
    if (CanRocketDamageCell(cell)) return cell.pos;
  }
  return {};
}

M3RocketTargeting::Target M3RocketTargeting::FindRandomEmptyCellPosWithoutMark() {
  M3GridRandAllIterator<M3Cell> it(m3.field->cells, *m3.rand, m3.GetActiveZoneRect());
  while (it.Next())
    if (!it.item->chip && !it.item->HasAnyMark()) return it.item->pos;
  return {};
}

// The last resort: marks, chips and covers no longer matter, and the first cell that the iterator
// yields is taken.
M3RocketTargeting::Target M3RocketTargeting::FindRandomCellPos() {
  M3GridRandIterator<M3Cell> it(m3.field->cells, *m3.rand, m3.GetActiveZoneRect());
  if (!it.Next()) return {};
  return it.item->pos;
}

// Goals

M3RocketTargeting::Target M3RocketTargeting::CanChangeProgressOfGoal(const M3Goals::Goal& goal) {
  // Callers have to keep the returned position, since the next goal asked about starts by emptying
  // this list.
  goal_pos_list.clear();
  if (goal.type == M3GoalType::FILL_MAT) {
    CollectForMat(goal.id);
  } else {
    // These two kinds return their collector's answer at once and skip the narrowing below.
    if (goal.id == KindOf(M3Chips::compass)) return CollectCompasses();
    if (goal.id == KindOf(M3Chips::key)) return CollectAmulets();
    if (!CollectForObject(goal.id)) return PickRandom(goal_pos_list);
  }
  // Narrowing has to wait until collecting is done. The ring and clock steps replace the list only
  // when something better is in it, so they can't turn a found target into none.
  if (goal.id == KindOf(M3Chips::ring)) PrioritizeBoxesWithRings();
  if (goal.id == KindOf(M3Chips::cuckoo_clock)) PrioritizeVulnerableCuckooClocks();
  CheckCompassesInGoalPosList();
  return PickRandom(goal_pos_list);
}

// When the tracker check holds for the launch cell, cells without the mat are wanted. A combo with
// a bomb looks for cells on the mat that it can spread from. Otherwise bombs on the mat are the
// aim, those inside blocks and free ones, and both collectors add to the same draw.
void M3RocketTargeting::CollectForMat(std::uint32_t mat) {
  if (m3.CheckBombDamageTrackerAtMat(from_pos, false)) return CollectChipsByMat(mat);
  if (is_combo_with_bomb) return CollectChipsByMatIfRocketIsBombCombo(mat);
  CollectChipsByMatUnderBombsWithBlock(mat);
  CollectBombBySingleMat(mat);
}

// False when the cells found are final.
bool M3RocketTargeting::CollectForObject(std::uint32_t id) {
  // The tables of blockers and covers are asked first, then the goal tags. An id that nothing
  // claims is searched for as a chip type.
  if (IsKindOf(id, M3ChipsBlocker::clear)) {
    CollectBlockersByType(id);
  } else if (IsKindOf(id, M3Covers::clear)) {
    CollectCoversByType(id);
  } else if (id == KindOf(M3GoalTags::letter)) {
    CollectChipsAboveBlockers();
    PrioritizeLettersWithoutRainbows();
  } else if (id == KindOf(M3GoalTags::bomb)) {
    CollectBombs();
  } else if (id == KindOf(M3GoalTags::paint)) {
    CollectPaintTrays();
  } else if (id == KindOf(M3GoalTags::coil)) {
    CollectByType({KindOf(M3Chips::tray)});
  } else if (id == KindOf(M3GoalTags::cookie) || id == GOAL_COOKIE) {
    CollectByType({KindOf(M3Chips::cookies_jar_1x2), KindOf(M3Chips::cookies_jar_2x1)});
  } else if (id == KindOf(M3Chips::curtain)) {
    CollectCurtain(id);
    return false;
  } else {
    CollectChipsByType(id, true);
  }
  return true;
}

// Collectors

void M3RocketTargeting::CollectChipsByMat(std::uint32_t mat) {
  // A later priority is tried only while the list is empty, so a single plain chip keeps obstacles
  // and bombs out. Paint trays matter only when all three find nothing.
  for (int priority = 1; priority <= 3 && goal_pos_list.empty(); ++priority)
    CollectChipsByMatWithPriority(mat, priority);
  if (goal_pos_list.empty()) CollectStillChipsByMat(mat);
}

// First plain chips, then empty cells and obstacles, then bombs that the player could use.
void M3RocketTargeting::CollectChipsByMatWithPriority(std::uint32_t mat, int priority) {
  for (auto it = GetCellsIteratorForRocket(); it.Next();) {
    const M3Cell& cell = *it.item;
    const M3Chip* chip = cell.chip;
    if (cell.belt || (cell.mat && cell.mat->type() == mat)) continue;
    // A cell without a chip gets past this test on purpose of the second priority, which accepts
    // empty cells.
    if (chip && (!chip->is_idle() || !m3.CanDamageChip(chip, HIT))) continue;
    const bool plain = chip && m3.IsSimpleMatchable(chip);
    // A plain chip under a cover fails at priority 1 because of the cover and is caught here at
    // priority 2; so is a bomb under a cover.
    const bool is_obstacle = !chip || m3.IsBlock(chip) || cell.cover || (!plain && !m3.IsBomb(chip->type()));
    const bool wanted = priority == 1 ? plain && !cell.cover : priority == 2 ? is_obstacle : m3.IsActivatableBomb(chip);
    if (wanted) goal_pos_list.push_back(cell.pos);
  }
}

void M3RocketTargeting::CollectStillChipsByMat(std::uint32_t mat) {
  for (auto it = GetCellsIteratorForRocket(); it.Next();) {
    const M3Cell& cell = *it.item;
    const M3Chip* chip = cell.chip;
    if (cell.belt || !chip || !chip->is_idle() || (cell.mat && cell.mat->type() == mat)) continue;
    // The tray is not the target itself: the chips around it that have its colours go into the
    // list.
    if ((chip->conf->is_still || m3.IsSupportsDamage(*chip, HIT)) && M3Specifics::IsPaintTray(chip->type()))
      CollectChipsForPaintTray(*chip, goal_pos_list);
  }
}

// The chip must already stand on the mat, and IsSpreadMat must find a neighbour to spread to.
void M3RocketTargeting::CollectChipsByMatIfRocketIsBombCombo(std::uint32_t mat) {
  for (auto it = GetCellsIteratorForRocket(); it.Next();) {
    const M3Cell& cell = *it.item;
    if (cell.cover || !cell.mat || cell.mat->type() != mat || !cell.chip || !cell.chip->is_idle()) continue;
    if (m3.CanDamageChip(cell.chip, HIT) && IsSpreadMat(cell.pos)) goal_pos_list.push_back(cell.pos);
  }
}

void M3RocketTargeting::CollectChipsByMatUnderBombsWithBlock(std::uint32_t mat) {
  for (auto it = GetCellsIteratorForRocket(); it.Next();) {
    const M3Cell& cell = *it.item;
    const M3Chip* chip = cell.chip;
    if (cell.cover || !cell.mat || cell.mat->type() != mat || !chip || !chip->is_idle()) continue;
    // Only the direct child is looked at; a bomb nested deeper in the block doesn't count.
    if (CanRocketDamageChip(chip) && m3.IsBlock(chip) && chip->child && m3.IsBomb(chip->child->type()))
      goal_pos_list.push_back(cell.pos);
  }
}

// CollectBombBySingleMat takes bombs only where nothing but bombs lies on the mat.
void M3RocketTargeting::CollectBombBySingleMat(std::uint32_t mat) {
  // Gathered apart from goal_pos_list, so the early return drops these bombs but keeps what the
  // collector before has found. Two bombs and one damageable plain chip on the mat add nothing;
  // the two bombs alone add both.
  M3PosList bombs;
  for (auto it = GetCellsIteratorForRocket(); it.Next();) {
    const M3Cell& cell = *it.item;
    const M3Chip* chip = cell.chip;
    if (cell.cover || !cell.mat || cell.mat->type() != mat || !chip || !chip->is_idle() || !CanRocketDamageChip(chip))
      continue;
    if (!m3.IsBomb(chip->type())) return;
    bombs.push_back(cell.pos);
  }
  goal_pos_list.insert(goal_pos_list.end(), bombs.begin(), bombs.end());
}

// A blocker is reached through what lies over it, so the cell counts when its chip or its cover
// can take the hit.
void M3RocketTargeting::CollectBlockersByType(std::uint32_t type) {
  for (auto it = GetCellsIteratorForRocket(); it.Next();) {
    const M3Cell& cell = *it.item;
    if (cell.blocker && cell.blocker->type() == type &&
        (m3.CanDamageChip(cell.chip, HIT) || m3.CanDamageCover(cell.cover, HIT)))
      goal_pos_list.push_back(cell.pos);
  }
}

void M3RocketTargeting::CollectCoversByType(std::uint32_t type) {
  for (auto it = GetCellsIteratorForRocket(); it.Next();) {
    const M3Cover* cover = it.item->cover;
    if (cover && cover->type() == type && m3.CanDamageCover(cover, HIT)) goal_pos_list.push_back(it.item->pos);
  }
}

void M3RocketTargeting::CollectChipsAboveBlockers() {
  for (auto it = GetCellsIteratorForRocket(); it.Next();) {
    const M3Cell& cell = *it.item;
    // Both layers must be idle and the blocker must have life left, otherwise the cell is passed
    // over even if its chip can be hit.
    if (cell.chip && m3.CanDamageChip(cell.chip, HIT) && cell.blocked && cell.blocked->is_idle() && cell.blocker &&
        cell.blocker->is_idle() && cell.blocker->life != 0)
      goal_pos_list.push_back(cell.pos);
  }
}

// Rockets do not aim at rockets twice in a row.
void M3RocketTargeting::CollectBombs() {
  const bool skips_rockets = blackboard && blackboard->is_last_target_rocket;
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();) {
    const M3Chip* chip = it.item->chip;
    if (it.item->HasAnyMark() || !chip || !m3.IsActivatableBomb(chip) || !chip->is_idle()) continue;
    // If rockets are the only bombs on the board, the list stays empty after a rocket target, and
    // other goals or later stages decide.
    if (skips_rockets && chip->type() == KindOf(M3Chips::rocket)) continue;
    if (CanRocketDamageChip(chip)) goal_pos_list.push_back(it.item->pos);
  }
}

void M3RocketTargeting::CollectByType(const Types& types) {
  for (auto it = GetCellsIteratorForRocket(); it.Next();) {
    const M3Chip* chip = it.item->chip;
    if (chip && chip->is_idle() && Contains(types, chip->type()) && CanDamageRocket(it.item->pos))
      goal_pos_list.push_back(it.item->pos);
  }
}

void M3RocketTargeting::CollectPaintTrays() {
  M3ChipList trays;
  for (auto it = GetCellsIteratorForRocket(); it.Next();) {
    M3Chip* chip = it.item->chip;
    // Should several cells give the same tray, it is handled once; otherwise its neighbours would
    // be listed again and gain weight in the draw.
    if (!chip || !chip->is_idle() || !M3Specifics::IsPaintTray(chip->type()) || trays.Contains(chip)) continue;
    trays.push_back(chip);
    CollectChipsForPaintTray(*chip, goal_pos_list);
  }
}

// The chips around a tray that have one of its colours. Walls keep the paint back.
void M3RocketTargeting::CollectChipsForPaintTray(const M3Chip& tray, M3PosList& list) const {
  Types colours;
  for (M3Chips colour : M3Specifics::paint_tray.GetActiveColorChips(&tray)) colours.push_back(KindOf(colour));
  const auto collect = [&](M3Pos target, M3Pos from) {
    if (m3.field->IsLockedWay(target, from) || M3Extensions::IsLocked(m3.field->cells, target)) return;
    const M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, target);
    // Inner chips count too, so a box that holds one of the colours is a target, provided that the
    // outer chip can be damaged.
    if (CanRocketDamageChip(chip) && ChipOrChildHasType(chip, colours)) list.push_back(target);
  };
  const M3Pos left = tray.pos();
  // Walks the tray's row with both ends included. A tray from x 3 to 4 offers the cells above and
  // below 3 and 4, then those at x 2 and 5: six in all, without the diagonal ones.
  const M3Pos right = {tray.rect().btm_right.x, left.y};
  for (M3Pos pos = left; pos.x <= right.x; ++pos.x) {
    collect(pos.to_above(), pos);
    collect(pos.to_below(), pos);
  }
  collect(left.to_left(), left);
  collect(right.to_right(), right);
}

// The curtain itself is the goal, so what lies behind it makes no difference.
void M3RocketTargeting::CollectCurtain(std::uint32_t type) {
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();)
    if (!it.item->HasAnyMark() && it.item->curtain && it.item->curtain->type() == type)
      goal_pos_list.push_back(it.item->pos);
}

// CollectChipsByType takes whatever makes such chips when there are none, and last of all those behind curtains.
void M3RocketTargeting::CollectChipsByType(std::uint32_t type, bool check_damage) {
  // Remembers the size so that the generators are tried when this call has added nothing, whatever
  // the list held before.
  const std::size_t before = goal_pos_list.size();
  DoCollectChipsByType(type, check_damage);
  if (goal_pos_list.size() == before)
    if (const auto* conf = m3.assets->conf_repo.FindConfig<M3ConfChip>(type))
      for (std::uint32_t generator : conf->generators_chip) DoCollectChipsByType(generator, check_damage);
  // Without check_damage the chips behind curtains always join in; with it they do so only while
  // the list is still empty.
  if (!check_damage || goal_pos_list.empty()) CollectChipsUnderCurtain(type);
}

void M3RocketTargeting::DoCollectChipsByType(std::uint32_t type, bool check_damage) {
  // The damage test is for the outer chip even when the type was found in a child, as the outer
  // one takes the hit.
  for (auto it = GetCellsIteratorForRocket(); it.Next();)
    if (ChipOrChildHasType(it.item->chip, {type}) && (!check_damage || CanRocketDamageChip(it.item->chip)))
      goal_pos_list.push_back(it.item->pos);
}

void M3RocketTargeting::CollectChipsUnderCurtain(std::uint32_t type) {
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();) {
    const M3Cell& cell = *it.item;
    // The curtain has to be damageable, not the chip behind it. A barrier on the cell rules it
    // out.
    if (!cell.HasAnyMark() && !cell.barrier && cell.curtain && ChipOrChildHasType(cell.chip, {type}) &&
        m3.CanDamageCurtain(cell.curtain, HIT))
      goal_pos_list.push_back(cell.pos);
  }
}

// When all candidates are rainbows, the list stays as it was.
void M3RocketTargeting::PrioritizeLettersWithoutRainbows() {
  M3PosList better;
  for (M3Pos pos : goal_pos_list) {
    const M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, pos);
    if (chip && chip->type() != KindOf(M3Chips::rainbow)) better.push_back(chip->pos());
  }
  if (!better.empty()) goal_pos_list = std::move(better);
}

void M3RocketTargeting::PrioritizeBoxesWithRings() {
  M3PosList better;
  for (M3Pos pos : goal_pos_list) {
    M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, pos);
    const M3Chip* box = M3Extensions::FindChildForSpecific(chip, M3LevelSpecificsType::SetSettingsBoxWithRing);
    const M3ConfLevelSpecifics* s = box ? box->FindSpecifics(M3LevelSpecificsType::SetSettingsBoxWithRing) : nullptr;
    // Box, settings and ring are looked up in turn; a miss at any step drops the position from the
    // better ones.
    if (s && M3Specifics::ring.CellRingExists(*s)) better.push_back(pos);
  }
  if (!better.empty()) goal_pos_list = std::move(better);
}

void M3RocketTargeting::PrioritizeVulnerableCuckooClocks() {
  M3PosList better;
  for (M3Pos pos : goal_pos_list) {
    const M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, pos);
    // Clocks with lives 3, 1 and 1 leave the two with 1; if none is at 1, all stay.
    if (chip && chip->type() == KindOf(M3Chips::cuckoo_clock) && chip->life == 1) better.push_back(pos);
  }
  if (!better.empty()) goal_pos_list = std::move(better);
}

// Questions

bool M3RocketTargeting::CanRocketDamageChip(const M3Chip* chip) const {
  // Has to come first, as the lines below read the chip's position and type.
  if (!m3.CanDamageChip(chip, HIT)) return false;
  // Built only to ask the helper for this kind of chip, and not carried out. The const_cast is
  // there because NewDamage takes a chip that isn't const.
  const M3Action action =
      M3Action::NewDamage(const_cast<M3Chip*>(chip), chip->pos(), chip->pos(), KindOf(M3Chips::rocket));
  return m3.CanDamageChipByHelper(chip->type(), action, HIT);
}

bool M3RocketTargeting::CanRocketDamageCell(const M3Cell& cell) const {
  return CanRocketDamageChip(cell.chip) || m3.CanDamageCover(cell.cover, HIT);
}

// Asks whether a rocket may take the cell at pos: it must exist, bear no mark, be unlocked and
// have a damageable chip. Unlike in CanRocketDamageCell, a cover alone is not enough.
bool M3RocketTargeting::CanDamageRocket(M3Pos pos) const {
  const M3Cell* cell = m3.field->cells.TryAt(pos);
  return cell && !m3.HasAnyMark(pos) && !cell->IsLocked() && CanRocketDamageChip(cell->chip);
}

// Goes from the outer chip inwards and stops at the first one that isn't idle, so a match below a
// busy chip stays unseen. Null gives false.
bool M3RocketTargeting::ChipOrChildHasType(const M3Chip* chip, const Types& types) {
  for (; chip && chip->is_idle(); chip = chip->child)
    if (Contains(types, chip->type())) return true;
  return false;
}

// The umbrella, obstacle and random chip stages pass these kinds over. The goal collectors don't
// ask, so a goal for one of them can still be aimed at.
bool M3RocketTargeting::IsIgnoreChipTypeIfIsntInGoals(std::uint32_t type) {
  return type == KindOf(M3Chips::bobbin_line) || type == KindOf(M3Chips::bobbin_turn_l) ||
         type == KindOf(M3Chips::bobbin_turn_r) || type == KindOf(M3Chips::pillow);
}

// One of the four side neighbours is enough; diagonal ones don't count.
bool M3RocketTargeting::IsSpreadMat(M3Pos pos) const {
  return m3.IsEmptyMat(pos.to_above()) || m3.IsEmptyMat(pos.to_below()) || m3.IsEmptyMat(pos.to_left()) ||
         m3.IsEmptyMat(pos.to_right());
}

// A field with one zone is searched over the whole grid. With several, the search keeps to the
// rectangle of the field's present zone, and cells beyond it are not collected.
M3GridIteratorForRocket M3RocketTargeting::GetCellsIteratorForRocket() const {
  const M3Grid<M3Cell>& cells = m3.field->cells;
  if (m3.field->zones.size() == 1) return {cells, 0, 0, cells.Width, cells.Height};
  const M3Rect& zone = m3.field->zone->rect;
  return {cells, zone.top_left.x, zone.top_left.y, zone.width, zone.height};
}

M3RocketTargeting::Target M3RocketTargeting::PickRandom(const M3PosList& list) {
  // Without entries there is no index to draw, and no random number is used up. A position listed
  // twice has twice the chance.
  if (list.empty()) return {};
  return list[m3.rand->DrawIndex(list.size())];
}

}  // namespace game
