/*
 * Fills one plate with either a quest's current task or a prompt to pick up rewards. Both setups
 * bind the same button and pass a quest to DisplayQuest, but only Setup stores it, and AchieveTask
 * needs that stored quest when the button is tapped.
 */
#include "world/hud/parts/quest_objective_popup.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "progression/pets.h"
#include "save/configs.h"
#include "ui/rewards/item_pictures.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/idle/game_mode_idle.h"
#include "world/quests/quest_system.h"

namespace game {

QuestObjectivePopup::QuestObjectivePopup(Place root) : root(root), button(root["task_plate/achive_btn"]) {}

QuestObjectivePopup::~QuestObjectivePopup() = default;

void QuestObjectivePopup::Setup(Quest& quest) {
  // Only the address is kept, so the quest must live as long as the button can start it.
  current_quest = &quest;
  SetupAchieveButton();
  DisplayQuest(quest);
  quest.MarkSeen(true);
}

void QuestObjectivePopup::SetupForRewardsPickup() {
  SetupRewardsPickupButton();
  DisplayQuest(GetFakeRewardPickupQuest());
}

void QuestObjectivePopup::SetupAchieveButton() {
  root["task_plate/details_btn"].Hide();
  button.OnPress([this] { AchieveTask(); });
}

void QuestObjectivePopup::SetupRewardsPickupButton() {
  button.OnPress(ShowQuestsList);
}

void QuestObjectivePopup::DisplayQuest(const Quest& quest) {
  const ConfQuestTask& task = *quest.GetCurrentTask().conf;
  root["task_plate/task_txt"].Write(Pets::ApplyPetNames(*G::self->conf, quest.conf->name()));
  UIExtensions::SetQuestIcon(root["task_slot/flower_icon"], quest.conf->preview_image);

  // A cost of 3 writes "3" and draws its picture beside it; a cost of 0 hides both, and no picture
  // is looked up.
  const ItemAmount cost = QuestExtensions::GetMainCost(task);
  const Place task_cost = button["image/achive_counter"];
  task_cost.Write(std::to_string(cost.amount));
  task_cost.Show(cost.amount > 0);
  button["image/star_icon"].Show(cost.amount > 0);
  if (cost.amount > 0) button["image/star_icon"].Draw(GetRewardIcon(*G::self->conf, cost));

  const std::string task_prompt = task.custom_action_text();
  // A task's own text is written as it stands; only the default goes through the translation here.
  button["image/achive_txt"].Write(task_prompt.empty() ? L::T("Сделать") : task_prompt);
}

const Quest& QuestObjectivePopup::GetFakeRewardPickupQuest() {
  // Made on the first call and kept, so the returned reference stays valid and later calls reuse
  // the same quest.
  if (!cached_reward_quest)
    cached_reward_quest = std::make_unique<Quest>(G::self->conf->Get<ProtoQuest>("@quest/fake_pickup_rewards"));
  return *cached_reward_quest;
}

void QuestObjectivePopup::AchieveTask() {
  G::self->quests()->task_context.StartTask(*current_quest);
}

void QuestObjectivePopup::ShowQuestsList() {
  G::self->idle_mode->ShowQuestList();
}

}  // namespace game
