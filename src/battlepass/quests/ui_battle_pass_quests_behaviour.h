// UIBattlePassQuestsBehaviour is the tab of a season's tasks: those of the day, and those that are replaced as soon as
// they are done. There is nothing to tap: when the player sees a task complete, its medals fly to the counter.
//
// A reward is granted together with the mark that the player has seen the task complete.
#pragma once

#include <functional>
#include <vector>

#include "battlepass/quests/ui_quest_card_behaviour.h"
#include "engine/base/task.h"
#include "ui/place.h"

namespace game {

class BattlePass;
class ScriptTaskManager;
class UIQuestCardRenewTimerBehaviour;
struct ConfBattlePassQuestSlot;

class UIBattlePassQuestsBehaviour final : public engine::Component {
 public:
  static constexpr float SCROLL_TWEEN_TIME = 0.2f;

  struct Actions {
    std::function<engine::Task<void>()> RewardFlightCompleteRoutine;  // medals have reached the counter
    std::function<void()> UpdateTaskComplete;                         // all has been shown
    std::function<void()> OnPermanentTimerSkipTime;                   // none: the season sells no way to
  };

  void Init(BattlePass& pass, ScriptTaskManager& script, Actions actions);
  void EndWaiting();  // for the player who has just got the ticket
  void Update() override;

 private:
  GlobalQuest* GetQuest(const ConfBattlePassQuestSlot& slot) const;  // or none
  void SetupDailyQuests();
  void SetupPermanentQuests();
  void AddCard(GlobalQuest& quest, std::uint32_t task_id, const char* before, QuestCardType type);
  void CheckAlarm();

  void UpdateContent();
  void UpdateTaskProgress();
  engine::Task<void> ShowChanges();
  engine::Task<void> ShowProgress(UIQuestCardBehaviour& card);
  engine::Task<void> ClaimCard(UIQuestCardBehaviour& card);
  engine::Task<void> FlyReward(UIQuestCardBehaviour& card);
  engine::Task<bool> OpenCards();
  engine::Task<void> ShowNewState(UIQuestCardBehaviour& card);
  engine::Task<void> ScrollTo(engine::SceneObject& card);
  void UpdateTimer();
  Place Part(std::string_view path) const;

  BattlePass* pass = nullptr;
  ScriptTaskManager* script = nullptr;
  Actions actions;
  GlobalQuest *daily = nullptr, *permanent = nullptr;
  std::vector<UIQuestCardBehaviour*> cards;  // those of the day first
  engine::Ref<UIQuestCardRenewTimerBehaviour> permanent_timer_card;
  bool unseen_card = false;  // something is to be shown
  bool first_show = true;
};

}  // namespace game
