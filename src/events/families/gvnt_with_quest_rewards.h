// GvntWithQuestRewards is played by global quests, whose tasks lie in the slots of its board. They pay a currency that
// is exchanged for the event's rewards, step by step.
#pragma once

#include <map>
#include <utility>
#include <vector>

#include "events/families/decor_shop_event.h"
#include "events/gvnt_base.h"
#include "events/gvnt_capabilities.h"
#include "records/events/currency_events.h"

namespace game {

class GlobalQuest;
class GlobalQuestTask;
struct ConfGlobalQuestTaskTracker;
struct ConfGvntDecorShop;

class GvntWithQuestRewards : public GvntBase,
                             public IGvntDecorateMansion,
                             public IGvntWithCollectionCurrency,
                             public GvntListedCutscenes,
                             public IGvntWithTutorial,
                             public IGvntWithContextualTutorials {
 public:
  using Slot = ConfGvntQuestTaskSlot;

  GvntWithQuestRewards(GvntHub& hub, const GvntInfo& info, const ConfGvntGeoSociety& config);

  // The board
  const std::vector<Slot>& GetQuestTaskSlots() const { return config.quest_task_slots; }
  const Slot* GetQuestTaskSlotByIndex(std::uint32_t index) const;
  GlobalQuest& GetSlotQuest(const Slot& slot) const;
  GlobalQuestTask* GetSlotTask(const Slot& slot) const;  // none when its quest has no such task
  const Slot* FindQuestTaskSlot(const GlobalQuest& quest, const GlobalQuestTask& task) const;
  std::vector<Slot> FindQuestSlots(const GlobalQuest& quest) const;
  bool QuestExistsInSlots(const GlobalQuest& quest) const { return !FindQuestSlots(quest).empty(); }

  // Progress that the player has not seen yet
  bool HasNotSeenQuestTaskProgress() const;  // a finished task
  bool HasNotSeenReactivatedQuest() const;
  void ClaimTaskReward(const GlobalQuest& quest, const GlobalQuestTask& task) const;
  void ClaimNotSeenTasks() const;          // the finished ones, when the board will show no tasks any more
  GlobalQuestTask* NewProgressPopupGet();  // the one that has come furthest; none when its window will show all
  void NewProgressPopupReset() { slot_index_2_quest_task_progress_map.clear(); }
  std::pair<std::uint32_t, std::uint32_t> GetMaxProgressQuestTaskSlot() const;  // its index and progress, or zeros

  // Exchanges
  bool CanExchangeCurrentReward() const;
  bool CanExchangeCurrentSpecialReward() const;
  static const ItemTypes& GetSpecialShopItemTypes();

  // Early attempts at a level count for more, as long as there is a task that they count for.
  virtual float PickCurrentQuestProgressMultiplier(std::int32_t attempt_offset = 0) const;
  float PickNextAttemptQuestProgressMultiplier(std::int32_t attempt_offset = 0) const;
  bool QuestProgressWillChangeOnNextAttempt() const;
  virtual bool QuestProgressWillChangeOnNextAttemptAfterLevelStart() const;  // which has counted its attempt
  virtual std::string GetQuestProgressMultiplierText() const;
  std::string GetLossQuestProgressMultiplierText() const;

  std::uint32_t GetCollectionCurrency() const override;
  std::uint32_t GetShopId() const override { return config.rewards; }
  std::uint32_t GetSpecialShopId() const override {
    return GvntDecorShop::SpecialShopId(*this, config.special_rewards);
  }
  std::string GetLocationMarkerPath() const override { return config.location_marker_path; }
  bool HasNewDecor() const override;
  const ItemTypes& GetShopItemTypes() const override;

  std::uint32_t GetCutsceneOutro(std::int32_t) const override { return 0; }
  bool ShouldShowIdleHudAfterIntro() const override { return false; }
  std::uint32_t GetTutorialId() const override { return config.intro_tutorial; }
  std::uint32_t GetSpecialShopTutorialId() const override { return config.special_rewards_tutorial; }
  std::uint32_t GetFirstQuestTutorial() const { return config.first_quest_tutorial; }
  const std::vector<ConfContextualTutorial>& GetContextualTutorials() const override {
    return config.contextual_tutorials;
  }

  bool NeedConfirmEnding() const override { return true; }
  bool HasResourcesToSpend() const override { return false; }
  bool NeedShowUI() const override;
  void SetUISeen() override { has_offered_exchange = true; }
  void TrackNewReward(std::uint32_t reward_id) override;

  const ConfGvntGeoSociety& config;
  const ConfGvntDecorShop& shop;

 private:
  bool HasTaskOfUse() const;
  GlobalQuestTask* FindNotSeenTask(const Slot& slot) const;  // none unless it is finished
  void DoRemoteRemove() override;
  void OnLevelStart() override { has_offered_exchange = false; }
  void ListenToQuests();
  void ConsiderNewTaskProgress(const GlobalQuest& quest, const GlobalQuestTask& task);
  void RemoveNewTaskProgress(const GlobalQuest& quest, const GlobalQuestTask& task);
  void RemoveNewTasksProgress(const GlobalQuest& quest);
  bool TryTrackShopItem(std::uint32_t reward_id) const;
  bool TryTrackSpecialShopItem(std::uint32_t reward_id) const;

  std::map<std::uint32_t, std::uint32_t> slot_index_2_quest_task_progress_map;  // gained, and not seen yet
  const ConfGlobalQuestTaskTracker* quest_task_tracker_spec = nullptr;          // may be none
  bool has_offered_exchange = false;                                            // since the last level
  std::vector<Subscription> on_quests;
};

}  // namespace game
