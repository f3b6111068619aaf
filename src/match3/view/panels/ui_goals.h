// The goals panel: up to three counters of what is left to do, and the moves.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <vector>

#include "engine/canvas/label.h"
#include "engine/motion/animator.h"
#include "match3/view/ui_m3.h"
#include "ui/motion/ui_anim_helper.h"
#include "ui/place.h"

namespace game {

// UIGoalsItem is one counter, in one slot of the panel.
class UIM3::UIGoalsItem {
 public:
  static constexpr NameHash AnimIncrementTrigger = "increment";
  static constexpr NameHash AnimCompleteTrigger = "complete";
  static constexpr NameHash AnimIncrementCounter = "increment_counter";

  explicit UIGoalsItem(Place slot);

  void Init(M3Goals::Goal& new_goal, Sprite* sprite);
  // ChangeValue takes what is left of the goal, as the caller saw it: the number drops when the flying icon arrives.
  void ChangeValue(std::int32_t goals_left);
  void UpdateCounter(std::int32_t value);
  void SetCompleteMark();
  SceneObject& GetIcon() const;

  Place icon;  // the slot
  M3Goals::Goal* goal = nullptr;
  Ref<Label> progress_tf;
  Ref<Animator> animator;
  Ref<UIAnimHelper> helper;  // knows what the animator plays
  bool is_complete_view = false;
  std::deque<std::int32_t> on_the_way;  // the numbers that flying icons bring, in the order in which they set out
};

class UIM3::UIGoals {
 public:
  static constexpr int MAX_GOALS_COUNT = 3;

  UIGoals(Place goals_panel, M3Sim& m3_sim, const M3IConfRepo& conf);

  void Init();
  void Update();  // after the goals have changed
  UIGoalsItem* FindGoal(const M3Goals::Goal& goal) const { return FindGoal(goal.type, goal.id); }
  UIGoalsItem* FindGoal(M3GoalType type, std::uint32_t id) const;
  SceneObject& GetGoalObject(int slot) const;  // from 1
  bool IsCompleteView() const;

  const M3IConfRepo& conf;
  M3Sim& m3_sim;
  Place goals_panel;
  std::vector<std::unique_ptr<UIGoalsItem>> goals;

 private:
  void ShowGoal(M3Goals::Goal& goal);
  void HideFreeSlots() const;
};

}  // namespace game
