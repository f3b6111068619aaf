// Goal events: every object that leaves the board, and every new mat, is counted on the goals that ask for it.
#include <algorithm>
#include <utility>

#include "match3/sim/board/kinds.h"
#include "match3/sim/rules/durations.h"
#include "match3/sim/sim.h"

namespace game {

void M3Sim::RemoveEvent(M3ICellObject* obj, M3GoalTags tag, M3Pos pos, M3GoalAnimType anim_type) {
  GoalEvent(M3GoalType::COLLECT, obj->type(), pos, anim_type, obj);
  GoalEvent(M3GoalType::REMOVE, obj->type(), pos, anim_type, obj);
  GoalEvent(M3GoalType::REMOVE_ALL, obj->type(), pos, anim_type, obj);
  GoalEvent(M3GoalType::REMOVE_TAG, KindOf(tag), pos, anim_type, obj);
  GoalEvent(M3GoalType::REMOVE_ALL, KindOf(tag), pos, anim_type, obj);
}

// What rides on a chip is collected with it, however the chip leaves the board.
void M3Sim::ChipRemoveEvent(M3Chip& chip, M3Pos pos, M3GoalAnimType anim_type) {
  if (chip.rider && chip.rider->conf)
    RemoveEvent(chip.rider, chip.rider->goal_tag(), chip.pos(), M3GoalAnimType::SIMPLE);
  RemoveEvent(&chip, chip.goal_tag(), pos, anim_type);
}

// The position is not compared with the zones.
void M3Sim::GoalEvent(M3GoalType type, std::uint32_t arg, M3Pos pos, M3GoalAnimType anim_type, M3ICellObject* obj) {
  bool is_tracked = false;
  for (std::int32_t zone = -1; zone < std::int32_t(field->zones.size()); ++zone) {
    M3Goals& set = field->FindGoals(zone);
    if (!set.IsTracking()) continue;
    is_tracked = true;
    GoalEvent(set.Find(type, arg), pos, anim_type, obj, nullptr);
  }
  if (is_tracked)
    for (const OnEventGoalCb& handler : event_goals_list) handler(type, arg, pos, anim_type, obj);
  BarrierGoalEvent(type, arg, pos, anim_type, obj);
}

void M3Sim::GoalEvent(M3Goals::Goal* g, M3Pos pos, M3GoalAnimType anim_type, M3ICellObject* obj, M3Barrier* barrier) {
  if (!g || !g->can_collect()) return;
  ++g->collected_num;
  goals.Update();
  OnChangeGoal(g, pos, anim_type, obj, barrier);
}

// Barriers of lower number open first. They hold back only those of their own zone, as they can't open while another is
// played. A barrier that this event completes still holds the others back until the event is over.
void M3Sim::BarrierGoalEvent(M3GoalType type, std::uint32_t arg, M3Pos pos, M3GoalAnimType anim_type,
                             M3ICellObject* obj) {
  std::vector<M3Barrier*> completed;
  for (std::size_t i = 0; i < field->barriers.size(); ++i) {
    M3Barrier* barrier = field->barriers[i];
    if (!barrier->goal || barrier->goal->is_complete() || !IsInActiveZone(barrier->pos())) continue;
    if (barrier->goal->type != type || barrier->goal->id != arg) continue;
    if (!IsBarrierAvailableByPriority(*barrier, true, &completed)) continue;
    GoalEvent(&*barrier->goal, pos, anim_type, obj, barrier);
    barrier->is_goal_complete = barrier->goal->is_complete();
    barrier->complete_sequence_ticks = Ticks(barrier->is_goal_complete ? BARRIER_DESTROY_TIME : BARRIER_PROGRESS_TIME);
    if (barrier->is_goal_complete) completed.push_back(barrier);
  }
}

bool M3Sim::IsBarrierAvailableByPriority(const M3Barrier& barrier, bool check_complete_goal,
                                         const std::vector<M3Barrier*>* except_barriers) const {
  if (barrier.goal_priority == 0) return true;
  const auto zone_of = [this](const M3Barrier& of) {
    return std::find_if(field->zones.begin(), field->zones.end(),
                        [&](const auto& zone) { return zone->rect.Contains(of.pos()); });
  };
  const auto counts = [&](M3Barrier* other) {
    if (other->goal_priority == 0 || zone_of(*other) != zone_of(barrier)) return false;
    if (!check_complete_goal || !other->is_goal_complete) return true;
    return except_barriers &&
           std::find(except_barriers->begin(), except_barriers->end(), other) != except_barriers->end();
  };
  for (M3Barrier* other : field->barriers)
    if (counts(other) && other->goal_priority < barrier.goal_priority) return false;
  return true;
}

void M3Sim::GoalConverterChipFailEvent(std::uint32_t type, M3GoalTags tag, M3Pos pos, M3GoalAnimType anim_type) {
  SpawnEvent(type, pos, M3GoalTags::none, nullptr, anim_type);
  SpawnEvent(0, pos, tag, nullptr, anim_type);
}

// A goal to fill what is not played yet asks for the cells that are still uncovered.
void M3Sim::CheckGoalsForNewMat(M3Mat* m, M3Pos pos) {
  for (std::int32_t i = -1; i < std::int32_t(field->zones.size()); ++i) {
    M3Goals& set = field->FindGoals(i);
    M3Goals::Goal* goal = set.Find(M3GoalType::FILL_MAT, m->type());
    if (!goal) continue;
    if (set.IsTracking()) {
      GoalEvent(goal, pos, M3GoalAnimType::QUIET, m, nullptr);
      continue;
    }
    const M3FieldZone* zone = i < 0 ? nullptr : field->zones[std::size_t(i)].get();
    goal->required_num = CountBareCells(m->type(), zone);
  }
}

std::int32_t M3Sim::CountBareCells(std::uint32_t mat, const M3FieldZone* zone) const {
  const M3CellObjectSpecification mats{mat, M3GoalTags::none, false, false};
  return field->CountInPlay(zone, [&](const M3FieldZone* where) {
    const std::int32_t cells = where ? GetCellsInZoneCount(*where) : GetActiveCellsCount();
    return cells - CountCellObjects(mats, *field, where) - CountBelts(*field, where);
  });
}

// Pieces come into the zone and leave it without being removed, and the field's own goals may have some in a zone that
// is done. Goals for all there is ask for what is still in play. Pieces don't tell what trays and jars hold.
void M3Sim::RecountGoals() {
  const M3FieldZone& zone = *field->zone;
  for (M3Goals* const set : {&field->goals, &field->zone->goals})
    for (M3Goals::Goal& goal : set->goals) {
      const bool is_tag = TableOf(M3GoalTags::none).find(std::int32_t(goal.id));
      const M3GoalTags tag = is_tag ? M3GoalTags(goal.id) : M3GoalTags::none;
      const bool is_held = tag == M3GoalTags::paint || tag == M3GoalTags::coil || tag == M3GoalTags::cookie;
      if (goal.type == M3GoalType::REMOVE_ALL && !is_held)
        SpawnEvent(is_tag ? 0 : goal.id, zone.rect.top_left, tag, nullptr, M3GoalAnimType::QUIET);
      if (goal.type != M3GoalType::FILL_MAT || set != &field->goals || field->curr_zone_idx == 0) continue;
      const std::int32_t wanted = CountBareCells(goal.id, nullptr) + goal.collected_num;
      if (std::exchange(goal.required_num, wanted) == wanted) continue;
      goals.Update();
      OnChangeGoal(&goal, zone.rect.top_left, M3GoalAnimType::QUIET, nullptr, nullptr);
    }
}

std::int32_t M3Sim::CountPrecalcGoals(const std::vector<M3ConfPrecalcGoals>& precalc_goals_specs, std::uint32_t type) {
  for (const M3ConfPrecalcGoals& spec : precalc_goals_specs)
    if (spec.type == type) return spec.amount;
  return 0;
}

}  // namespace game
