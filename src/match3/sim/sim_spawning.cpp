// Ways by which objects enter the board.
#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/rules/durations.h"
#include "match3/sim/sim.h"
#include "match3/sim/spawning/spawn_chip_for_layer.h"

namespace game {

// Puts a chip on the board, or returns false and changes nothing when the cells that its width and
// height need aren't free. Only the countdown, the way in and the events depend on the source.
bool M3Sim::SpawnAt(M3Pos pos, M3Chip* chip, M3SourceSpawn source_spawn) {
  if (!IsEmptyChip(pos, chip->width(), chip->height())) return false;
  field->chips.push_back(chip);
  // Chips of the level's own layout get no countdown: they are there from the start and needn't
  // appear.
  if (source_spawn != M3SourceSpawn::from_conf) {
    const bool from_board = source_spawn == M3SourceSpawn::from_parent || source_spawn == M3SourceSpawn::from_invasion;
    chip->spawn_sequence_ticks = Ticks(from_board ? SPAWN_TIME_FROM_PARENT : SPAWN_TIME_FROM_GENERATOR);
  }

  if (source_spawn == M3SourceSpawn::from_spawner) {
    // The chip starts one step against gravity. With gravity (0, 1) and pos (3, 0) that is (3,
    // -1), from where it falls into the cell. It isn't queued for a match here, unlike a chip that
    // is placed at once.
    const M3Pos outside = pos - M3Extensions::ToM3Pos(field->cells.At(pos)->gravity);
    chip->fpos = static_cast<FVec2>(outside);
    StartFallingTo(*chip, outside, pos, true);
  } else {
    CellPlace(M3Cell::LAYER_CHIP, pos, chip);
    immediate_match_candidates.AddUniqueToEnd(tick_num_, pos);
  }

  // Everything inside the chip is counted too, at the same position, so that goals include what is
  // still hidden.
  for (M3Chip* held = chip; held; held = held->child) SpawnEvent(held, held->goal_tag(), pos);
  // A chip let out by its parent was on the board already, so it isn't announced as new.
  if (source_spawn != M3SourceSpawn::from_parent) OnSpawnNew(chip, source_spawn);
  return true;
}

bool M3Sim::SpawnChip(const M3ConfLevelCell& cc) {
  return SpawnChip(cc, {KindOf(cc.chip), cc.chip_health, KindOf(cc.chip_layer0), cc.chip_layer0_health});
}

bool M3Sim::SpawnChip(const M3ConfLevelCell& cc, const M3SpawnSpec& obj) {
  M3Chip* chip = assets->NewChip(obj);
  // The spec may have brought the layer itself, and then the chip already has a child. Without
  // this check it would be wrapped twice. SpawnChipAtLayers gives a spec without a layer and gets
  // the one of the cell here.
  if (cc.chip_layer0 != M3ChipsLayered::clear && !chip->child) {
    M3Chip* layer = assets->NewChip(KindOf(cc.chip_layer0), std::int32_t(cc.chip_layer0_health));
    layer->child = chip;
    chip = layer;
  }
  return SpawnAt(cc.pos, chip, M3SourceSpawn::from_conf);
}

bool M3Sim::SpawnAtCover(M3Pos pos, M3Cover* c) {
  if (!IsEmpty(M3Cell::LAYER_COVER, GetRectAt(pos, *c))) return false;
  CellPlace(M3Cell::LAYER_COVER, pos, c);
  SpawnEvent(c, c->goal_tag(), pos);
  // The index tells listeners which field the cover belongs to.
  OnSpawnNewCover(c, fields.current_idx());
  return true;
}

bool M3Sim::SpawnAtBlocker(M3Pos pos, M3Blocker* b, M3HintDirection dir) {
  if (!IsEmpty(M3Cell::LAYER_BLOCKER, GetRectAt(pos, *b))) return false;
  CellPlace(M3Cell::LAYER_BLOCKER, pos, b);
  SpawnEvent(b, b->goal_tag(), pos);
  OnSpawnNewBlocker(b, fields.current_idx(), dir);
  return true;
}

bool M3Sim::SpawnAtBlocked(M3Pos pos, M3Blocked* b) {
  if (!IsEmpty(M3Cell::LAYER_BLOCKED, GetRectAt(pos, *b))) return false;
  CellPlace(M3Cell::LAYER_BLOCKED, pos, b);
  SpawnEvent(b, b->goal_tag(), pos);
  return true;
}

// A mat and a belt exclude each other at pos. Mats don't go through SpawnEvent: their goals are
// updated by CheckGoalsForNewMat.
bool M3Sim::SpawnAtMat(M3Pos pos, M3Mat* m) {
  const M3Cell* cell = field->cells.TryAt(pos);
  if (!cell || cell->belt || !IsEmpty(M3Cell::LAYER_MAT, GetRectAt(pos, *m))) return false;
  CellPlace(M3Cell::LAYER_MAT, pos, m);
  OnSpawnNewMat(m, fields.current_idx());
  CheckGoalsForNewMat(m, pos);
  return true;
}

bool M3Sim::SpawnAtBelt(M3Pos pos, M3Belt* b) {
  M3Cell* cell = field->cells.TryAt(pos);
  if (!cell || cell->belt) return false;
  cell->SetBelt(b);
  OnSpawnNewBelt(b);
  return true;
}

bool M3Sim::SpawnAtRider(M3Pos pos, M3Rider* r) {
  const M3Cell* cell = field->cells.TryAt(pos);
  return cell && SpawnRider(cell->chip, r);
}

bool M3Sim::SpawnRider(M3Chip* chip, M3Rider* m) {
  if (!chip) return false;
  chip->rider = m;
  OnSpawnNewRider(chip, m);
  return true;
}

bool M3Sim::SpawnAtPortal(M3Pos pos, M3Dir side, M3Portal* p) {
  if (field->portals.At(side, pos)) return false;
  // The grid keeps the portal under side, while its own dir is the opposite one. Code that goes
  // from the portal back to its slot has to turn dir round.
  p->pos = pos;
  p->dir = M3Extensions::Opposite(side);
  field->portals.SetAt(side, pos, p);
  return true;
}

bool M3Sim::SpawnAtWall(M3Plane plane, M3Pos pos, M3Wall* w) {
  if (field->walls.TryAt(plane, pos)) return false;
  // The position follows the rule of DamageWalls: a vertical wall belongs to the cell on its
  // right, a horizontal one to the cell below it.
  w->pos = pos;
  w->plane = plane;
  field->walls.SetAt(plane, pos, w);
  return true;
}

bool M3Sim::SpawnAtCurtain(M3Pos pos, M3Curtain* curtain) {
  if (!IsEmptyAt(M3Cell::LAYER_CURTAIN, pos)) return false;
  CellPlace(M3Cell::LAYER_CURTAIN, pos, curtain);
  // Being in the cell isn't enough: TickCellObjects finds curtains through this list, and without
  // the entry their countdowns would stand still. The same holds for barriers below.
  field->curtains.push_back(curtain);
  SpawnEvent(curtain, curtain->goal_tag(), pos);
  return true;
}

bool M3Sim::SpawnAtBarrier(M3Pos pos, M3Barrier* barrier) {
  if (!IsEmptyAt(M3Cell::LAYER_BARRIER, pos)) return false;
  CellPlace(M3Cell::LAYER_BARRIER, pos, barrier);
  field->barriers.push_back(barrier);
  SpawnEvent(barrier, barrier->goal_tag(), pos);
  return true;
}

bool M3Sim::TrySpawnAtMap(M3Pos pos, std::uint32_t mat) {
  const M3Cell* cell = field->cells.TryAt(pos);
  // The order matters: the mat is created only after the cheap checks have passed. SpawnAtMat then
  // looks for belts and other mats.
  return cell && !cell->cover && AcceptsMat(cell->chip) && SpawnAtMat(pos, assets->NewMat(mat));
}

bool M3Sim::AcceptsMat(const M3Chip* chip) const {
  // Any one of these is enough. A chip with a child and no life left is accepted because it is
  // about to give way to what it holds.
  return !chip || (chip->child && chip->life == 0) || IsSimpleMatchable(chip) || IsBomb(chip->type()) ||
         chip->handled_damage() == M3DamageType::NONE || chip->is_immortal() || chip->conf->push_mat;
}

void M3Sim::SpawnEvent(M3ICellObject* obj, M3GoalTags tag, M3Pos pos) {
  // One object may serve several goals: one for its type, one for its tag with type 0, and those
  // listed in its configuration. Each is looked up by itself, so each needs its own call.
  SpawnEvent(obj->type(), pos, M3GoalTags::none, obj, M3GoalAnimType::QUIET);
  SpawnEvent(0, pos, tag, obj, M3GoalAnimType::QUIET);
  if (const auto* specs = obj->precalc_goals_specs())
    for (const M3ConfPrecalcGoals& spec : *specs)
      SpawnEvent(spec.type, pos, M3GoalTags::none, obj, M3GoalAnimType::QUIET);
}

// A goal to remove all of a kind grows and shrinks with what there is of it, until its part of the level is done:
// nobody comes back for what appears there later. The field's own goals come first.
void M3Sim::SpawnEvent(std::uint32_t obj_type, M3Pos pos, M3GoalTags tag, M3ICellObject* obj,
                       M3GoalAnimType anim_type) {
  if (goals.is_completed) return;
  M3CellObjectSpecification spec;
  spec.type = obj_type;
  spec.tag = tag;
  spec.alive = true;
  // While the switch to the next zone is awaited, the current zone is already done. The flag then
  // adds 1: with zone 2 current, zones 0 to 2 are skipped instead of just 0 and 1. The field's own
  // goals are done only if no zone follows.
  const bool is_field_done = wait_field_switch && !field->HasNextZone();
  const std::int32_t zones_done = field->curr_zone_idx + wait_field_switch;
  // Index -1 stands for the goals of the whole field, which have no zone and so no rectangle to
  // check.
  for (std::int32_t zone_idx = -1; zone_idx < std::int32_t(field->zones.size()); ++zone_idx) {
    if (zone_idx < 0 ? is_field_done : zone_idx < zones_done) continue;
    const M3FieldZone* zone = zone_idx < 0 ? nullptr : field->zones[std::size_t(zone_idx)].get();
    if (zone && !zone->rect.Contains(pos)) continue;
    M3Goals& zone_goals = field->FindGoals(zone_idx);
    M3Goals::Goal* goal = zone_goals.Find(M3GoalType::REMOVE_ALL, obj_type + KindOf(tag));
    if (!goal) continue;
    const auto count = [&](const M3FieldZone* where) { return CountCellObjects(spec, *field, where); };
    // What has been collected is added to what is still in play. With 5 in play, 2 collected and
    // blocks_num at 0, the goal must ask for 7; if it already does, nothing changes and no event
    // is sent.
    const std::int32_t wanted = field->CountInPlay(zone, count) + goal->collected_num;
    if (wanted == goal->blocks_num + goal->required_num) continue;
    goal->required_num = wanted;
    // Goals that aren't tracked yet still get the right number, but nobody is told about the
    // change.
    if (!zone_goals.IsTracking()) continue;
    goals.Update();
    OnChangeGoal(goal, pos, anim_type, obj, nullptr);
  }
}

// Generators of every zone work, not only those of the active one.
void M3Sim::TickSpawner() {
  if (!spawner || field->zones.empty()) return;
  // With a single zone the whole grid is walked and the zone's rectangle is ignored. With several,
  // a generator works only if it lies in one of them.
  const bool whole_field = field->zones.size() == 1;
  for (const auto& zone : field->zones) {
    for (auto it = whole_field ? field->cells.GetIterator() : field->cells.GetIterator(zone->rect); it.Next();) {
      M3Cell& cell = *it.item;
      // A cell closed to falling gets no new chip either, so the pauses set by SetBlockForFall
      // also hold back the generators.
      if (!cell.spawner || cell.spawner->id == 0 || cell.block_for_fall_sequence_ticks > 0 || cell.chip) continue;
      const M3SpawnSpec spec = spawner->MakeForSpawnAt(*assets, cell.pos);
      if (spec.is_none()) continue;
      M3Chip* chip = CreateChip(spec, cell.pos);
      // The turn is set before SpawnAt, because that calls the OnSpawnNew listeners, who may read
      // it.
      chip->spawn_at_turn = turns_num_;
      SpawnAt(cell.pos, chip, M3SourceSpawn::from_spawner);
    }
  }
}

void M3Sim::InitSpawner() {
  if (!spawner) return;
  // All fields are prepared, not just the current one. A cell whose generator id is unknown to the
  // spawner keeps the list it has.
  for (const auto& some_field : fields)
    for (M3Cell& cell : some_field->all_cells())
      if (cell.spawner)
        if (const M3Spawner* source = spawner->FindSpawner(cell.spawner->id))
          cell.spawner->initial_sequence_chips = source->GetListInitialChips();
}

// Marks the chip at pos as one that came in this turn. Curtains and barriers use it for the cells
// they uncover, which may be empty or off the board; then nothing happens.
void M3Sim::SetSpawnTurn(M3Pos pos) {
  const M3Cell* cell = field->cells.TryAt(pos);
  if (cell && cell->chip) cell->chip->spawn_at_turn = turns_num_;
}

// Sorts the cells of the wanted layer inside the rectangle. Those that have the wanted chip
// already are counted in amount, and the empty ones are returned as places for more. A cell that
// holds something else goes to neither.
std::vector<const M3ConfLevelCell*> M3Sim::GetLayersCellForSpawn(const std::vector<M3ConfLevelCell>& conf_cells,
                                                                 const M3Grid<M3Cell>& field_cells,
                                                                 const M3SpecificsParamsSpawnChipForLayer& spec,
                                                                 std::int32_t& amount) const {
  std::vector<const M3ConfLevelCell*> free_cells;
  amount = 0;
  for (const M3ConfLevelCell& conf_cell : conf_cells) {
    if (!spec.rect.Contains(conf_cell.pos) || conf_cell.chip_layer0 != spec.layer || conf_cell.chip_layer0_health == 0)
      continue;
    const M3Cell* cell = field_cells.TryAt(conf_cell.pos);
    const M3Chip* held = cell && cell->chip ? cell->chip->child : nullptr;
    // The chip may come from the layout or have been put under the layer since, so both the
    // configuration and the live board are asked.
    if (conf_cell.chip == spec.chip || (held && held->type() == KindOf(spec.chip)))
      ++amount;
    else if (!held && conf_cell.chip == M3Chips::clear)
      free_cells.push_back(&conf_cell);
  }
  return free_cells;
}

bool M3Sim::SpawnChipAtLayers(std::vector<const M3ConfLevelCell*> layer_cells, std::uint32_t chip,
                              std::int32_t amount) {
  for (; amount > 0 && !layer_cells.empty(); --amount) {
    const auto drawn = layer_cells.begin() + static_cast<std::ptrdiff_t>(rand->DrawIndex(layer_cells.size()));
    // The spec names no layer, so SpawnChip wraps the chip in the one that the cell's
    // configuration asks for.
    SpawnChip(**drawn, {chip, 1, 0, 1});
    // A drawn cell leaves the list, so it can't be drawn twice. The list is a copy, and the
    // caller's stays whole.
    layer_cells.erase(drawn);
  }
  // False means that the cells ran out first: 3 wanted with 2 cells leaves 1. An amount of 0 or
  // less is true at once, without a draw from rand.
  return amount <= 0;
}

}  // namespace game
