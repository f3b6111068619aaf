// A row of goals, each with its picture and what is left of it. The layout's first slot is the template of the others.
#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "engine/canvas/label.h"
#include "engine/scene/scene_object.h"
#include "match3/sim/rules/goals.h"
#include "records/match3/levels.h"
#include "ui/place.h"

namespace game {

class M3IConfRepo;

// GoalSlotPaths tells where a slot and its parts lie. A slot without an icon is the picture itself.
struct GoalSlotPaths {
  std::string tpl = "3hs_backplate/goal_slot", counter = "text_counter", icon = "goal_icon";
  std::string incomplete_icon = "icon1", complete_icon = "icon2";
};

class UIHorizontalGoals {
 public:
  UIHorizontalGoals(SceneObject& goals_panel, const M3IConfRepo& configs, GoalSlotPaths paths = {});

  void Init(const std::deque<M3Goals::Goal>& summed_goals);  // those that are still open
  void Init(const std::vector<M3ConfLevelGoal>& goals);      // all
  void ShowCount(std::size_t index, std::int32_t count);     // in place of what the level asks for
  void MarkComplete(std::size_t index, bool complete);       // nothing where there is no such slot
  void Clean();
  void SetActive(bool active) { goals_panel.Show(active); }

 private:
  struct Item {
    Place go;
    Ref<Label> tf;
  };
  void FindTemplate();
  Item& TakeSlot(std::size_t index);
  void Setup(Item& item, const M3Goals::Goal& goal) const;

  Place goals_panel;
  Ref<SceneObject> goal_slot;
  std::vector<Item> items;  // kept for the next fill
  const M3IConfRepo& configs;
  const GoalSlotPaths paths;
};

}  // namespace game
