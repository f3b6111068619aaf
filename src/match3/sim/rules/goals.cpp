/*
 * Tracks how far the goals of a level have come and sums them over several sets. M3Goals holds one
 * set, and each goal judges its own completion from its counters. M3GoalsSummary keeps pointers to
 * the sets and rebuilds its sums on Update, so changes in a set show up there only after that
 * call.
 */
#include "match3/sim/rules/goals.h"

#include <algorithm>

#include "match3/sim/board/kinds.h"
#include "records/match3/levels.h"

namespace game {

bool M3Goals::Goal::is_complete() const {
  // Remaining blocks outweigh everything else, even force_complete.
  if (blocks_num > 0) return false;
  return type == M3GoalType::COLLECT || collected_num >= blocks_num + required_num || force_complete;
}

// With 5 required and no blocks, a fourth item leaves room for one more and a fifth closes the
// goal. A COLLECT goal has no such limit.
bool M3Goals::Goal::can_collect() const {
  if (type == M3GoalType::COLLECT || blocks_num >= 1) return true;
  return collected_num < blocks_num + required_num && !force_complete;
}

// With 10 required, 2 blocks and 5 collected, 7 remain. Collecting too many gives 0, not a
// negative number.
std::int32_t M3Goals::Goal::reminder_num() const {
  return type == M3GoalType::COLLECT ? 0 : std::max(0, required_num + blocks_num - collected_num);
}

bool M3Goals::Goal::is_native_size() const {
  return id == KindOf(M3ChipsBlocker::stone_tiles) || id == KindOf(M3Chips::candy);
}

void M3Goals::Declare(M3GoalType type, std::uint32_t id, std::int32_t required_num, std::int32_t priority) {
  Goal& goal = goals.emplace_back();
  goal.type = type;
  goal.id = id;
  goal.required_num = required_num;
  goal.priority = priority;
}

bool M3Goals::Exists(std::uint32_t id) const {
  return std::any_of(goals.begin(), goals.end(), [id](const Goal& goal) { return goal.id == id; });
}

M3Goals::Goal* M3Goals::Find(M3GoalType type, std::uint32_t id) {
  for (Goal& goal : goals)
    if (goal.type == type && goal.id == id) return &goal;
  return nullptr;
}

// A set without goals counts as complete.
bool M3Goals::IsAllComplete() const {
  return std::all_of(goals.begin(), goals.end(), [](const Goal& goal) { return goal.is_complete(); });
}

// The first goal with the id decides, whatever its type; an unknown id is not complete.
bool M3Goals::IsComplete(std::uint32_t id) const {
  for (const Goal& goal : goals)
    if (goal.id == id) return goal.is_complete();
  return false;
}

// Requirements and blocks stay as they are; only progress is cleared.
void M3Goals::ResetCounters() {
  for (Goal& goal : goals) {
    goal.collected_num = 0;
    goal.force_complete = false;
  }
}

// Only the address is kept, so the set must outlive the summary. Adding it twice does not count it
// twice.
void M3GoalsSummary::Add(M3Goals& observed_goals) {
  if (std::find(observed.begin(), observed.end(), &observed_goals) == observed.end())
    observed.push_back(&observed_goals);
  Update();
}

void M3GoalsSummary::Update() {
  // Without clearing first, each Update would add the same counts again.
  Reset();
  for (const M3Goals* set : observed) {
    for (const M3Goals::Goal& goal : set->goals) {
      M3Goals::Goal* sum = Find(goal.type, goal.id);
      if (!sum) sum = &summed_goals.emplace_back();
      sum->id = goal.id;
      sum->type = goal.type;
      sum->blocks_num = goal.blocks_num;
      // Sets that require 5 and 3 of the same goal give 8, while the priority is the highest of
      // them.
      sum->collected_num += goal.collected_num;
      sum->required_num += goal.required_num;
      sum->priority = std::max(sum->priority, goal.priority);
    }
  }
}

// Entries stay in the list with zeroed counts, so Update can fill them again.
void M3GoalsSummary::Reset() {
  for (M3Goals::Goal& goal : summed_goals) goal.priority = goal.collected_num = goal.required_num = 0;
}

M3Goals::Goal* M3GoalsSummary::Find(M3GoalType type, std::uint32_t id) {
  for (M3Goals::Goal& goal : summed_goals)
    if (goal.type == type && goal.id == id) return &goal;
  return nullptr;
}

bool M3GoalsSummary::IsComplete(std::int32_t turns_left) {
  if (is_completed) return true;
  for (const M3Goals* set : observed) {
    if (!set->IsAllComplete()) return false;
    // A single collectable goal is decided by the turns, and the answer is not stored in
    // is_completed, so it is worked out anew on each call.
    if (set->goals.size() == 1 && set->goals.front().is_collectable()) return turns_left == 0;
  }
  return is_completed = true;
}

void M3GoalsSummary::ResetCounters() {
  for (M3Goals* set : observed) set->ResetCounters();
  // The sums still hold the old counts until they are rebuilt.
  Update();
}

}  // namespace game
