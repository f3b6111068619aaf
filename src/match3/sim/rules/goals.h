// Goals that a field, a zone or a barrier sets the player, and the level's sum of them.
#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "records/match3/board.h"
#include "records/match3/elements.h"

namespace game {

// The goals of one field or one zone. They count only while they are tracked.
class M3Goals {
 public:
  struct Goal {
    bool is_complete() const;
    bool can_collect() const;
    std::int32_t reminder_num() const;
    bool is_collectable() const { return type == M3GoalType::COLLECT; }
    bool is_native_size() const;  // the goals panel shows this icon at its own size
    bool block_flag() const { return blocks_num > 0; }
    void set_block_flag(bool value) { blocks_num = value ? blocks_num + 1 : (blocks_num > 0 ? blocks_num - 1 : 0); }

    std::uint32_t id = 0;  // an object's kind, a mat's kind or a goal tag, as the type says
    M3GoalType type = M3GoalType::REMOVE;
    std::int32_t priority = 0;
    std::int32_t collected_num = 0;
    std::int32_t blocks_num = 0;  // scripts hold the goal open with these
    std::int32_t required_num = 0;
    bool force_complete = false;
  };

  void Declare(M3GoalType type, std::uint32_t id, std::int32_t required_num, std::int32_t priority);
  bool Exists(std::uint32_t id) const;
  Goal* Find(M3GoalType type, std::uint32_t id);
  bool IsEmpty() const { return goals.empty(); }
  bool IsAllComplete() const;
  bool IsComplete(std::uint32_t id) const;
  void ResetCounters();
  bool IsTracking() const { return is_tracking; }
  void StartTracking() { is_tracking = true; }

  bool is_tracking = false;
  std::deque<Goal> goals;  // a goal stays at its place: views hold on to it
};

// The sums over every field and zone of the level, one per type and id.
class M3GoalsSummary {
 public:
  void Add(M3Goals& observed_goals);  // once each
  void Update();
  void Reset();
  M3Goals::Goal* Find(M3GoalType type, std::uint32_t id);
  // A level that only collects is complete when its turns are used up. Once complete, always complete.
  bool IsComplete(std::int32_t turns_left);
  void ResetCounters();

  std::vector<M3Goals*> observed;
  std::deque<M3Goals::Goal> summed_goals;
  bool is_completed = false;
};

}  // namespace game
