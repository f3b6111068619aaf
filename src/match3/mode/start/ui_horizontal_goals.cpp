#include "match3/mode/start/ui_horizontal_goals.h"

#include <cstdlib>

#include "common/object_tree.h"
#include "engine/canvas/image.h"
#include "match3/sim/extensions.h"
#include "match3/view/ui_m3.h"
#include "ui/place.h"

namespace game {

UIHorizontalGoals::UIHorizontalGoals(SceneObject& goals_panel, const M3IConfRepo& configs, GoalSlotPaths paths)
    : goals_panel(&goals_panel), configs(configs), paths(std::move(paths)) {}

void UIHorizontalGoals::FindTemplate() {
  goal_slot = goals_panel[paths.tpl];
  goal_slot->SetActive(false);
}

void UIHorizontalGoals::Init(const std::deque<M3Goals::Goal>& summed_goals) {
  FindTemplate();
  std::size_t slot = 0;
  for (const M3Goals::Goal& goal : summed_goals)
    if (goal.is_collectable() || (goal.required_num > 0 && !goal.is_complete())) Setup(TakeSlot(slot++), goal);
}

void UIHorizontalGoals::Init(const std::vector<M3ConfLevelGoal>& goals) {
  FindTemplate();
  for (std::size_t i = 0; i < goals.size(); ++i) Setup(TakeSlot(i), M3Extensions::ToGoal(goals[i]));
}

UIHorizontalGoals::Item& UIHorizontalGoals::TakeSlot(std::size_t index) {
  if (index == items.size()) {
    const Place copy = goal_slot->Clone(goal_slot->Parent());
    items.push_back({copy, &copy[paths.counter].As<Label>()});
  }
  items[index].go->SetActive(true);
  return items[index];
}

void UIHorizontalGoals::Setup(Item& item, const M3Goals::Goal& goal) const {
  const std::int32_t left = goal.required_num - goal.collected_num;
  item.tf->text = left != 0 ? std::to_string(std::abs(left)) : "";
  Image& icon = paths.icon.empty() ? item.go.As<Image>() : item.go[paths.icon].As<Image>();
  icon.sprite = UIM3::GetGoalSprite(goal.id, configs, false);
  icon.SetEnabled(true);
  if (goal.is_native_size()) icon.SetNativeSize();
}

void UIHorizontalGoals::ShowCount(std::size_t index, std::int32_t count) {
  if (index < items.size()) items[index].tf->text = count > 0 ? std::to_string(count) : "";
}

void UIHorizontalGoals::MarkComplete(std::size_t index, bool complete) {
  if (index >= items.size()) return;
  if (const Place done = items[index].go.Find(paths.complete_icon)) done.Show(complete);
  if (const Place open = items[index].go.Find(paths.incomplete_icon)) open.Show(!complete);
}

void UIHorizontalGoals::Clean() {
  for (Item& item : items) {
    if (item.tf) item.tf->text.clear();
    if (item.go) item.go->SetActive(false);
  }
}

}  // namespace game
