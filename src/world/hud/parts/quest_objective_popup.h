// QuestObjectivePopup fills the plate that a tap on a marker brings up: what is to be done there, and what it costs.
// While a chest of the chapter waits, it leads to the book instead.
#pragma once

#include <memory>

#include "engine/base/engine_ns.h"
#include "ui/place.h"

namespace game {

class Quest;

class QuestObjectivePopup {
 public:
  explicit QuestObjectivePopup(Place root);
  ~QuestObjectivePopup();

  void Setup(Quest& quest);
  void SetupForRewardsPickup();

 private:
  void SetupAchieveButton();
  void SetupRewardsPickupButton();
  void DisplayQuest(const Quest& quest);
  const Quest& GetFakeRewardPickupQuest();
  void AchieveTask();
  static void ShowQuestsList();

  const Place root, button;
  Quest* current_quest = nullptr;
  std::unique_ptr<Quest> cached_reward_quest;
};

}  // namespace game
