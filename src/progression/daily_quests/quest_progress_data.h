// A daily quest's bar shows the quest as it stands, or as the player saw it last.
#pragma once

#include <cstdint>
#include <memory>

#include "progression/daily_quests/daily_quest.h"

namespace game {

class DailyQuestSystem;

// Holds the one shared quest, while the subclass chooses which of its steps is measured. Except
// for IsQuestActive and GetQuest, the methods read through quest, so ask IsQuestActive first.
class QuestProgressDataBase {
 public:
  virtual ~QuestProgressDataBase() = default;

  virtual std::uint32_t GetCollectedChipsAmount() const = 0;  // within the step
  virtual const ConfDailyQuestReward& GetCurrentQuestReward() const = 0;
  std::uint32_t GetCollectedChipsAmountForReward() const { return GetCurrentQuestReward().collect_amount; }
  bool IsQuestActive() const { return quest != nullptr; }
  bool IsQuestHasRemainingTime() const {
    // A quest that is no longer active counts as out of time even if remaining_time is above 0.
    return quest->remaining_time != 0 && quest->state == DailyQuest::State::Active;
  }
  const std::shared_ptr<DailyQuest>& GetQuest() const { return quest; }

  Event<> OnQuestStart;

 protected:
  std::shared_ptr<DailyQuest> quest;
};

class QuestProgressDataQuest final : public QuestProgressDataBase {
 public:
  explicit QuestProgressDataQuest(std::shared_ptr<DailyQuest> shown) { quest = std::move(shown); }

  std::uint32_t GetCollectedChipsAmount() const override {
    // rewards_granted is also the index of the first step not yet granted: after 2 granted steps,
    // step 2 is measured.
    return quest->GetRewardCollectedChipsAmount(quest->rewards_granted, quest->collected_chips_amount);
  }
  const ConfDailyQuestReward& GetCurrentQuestReward() const override { return quest->GetCurrentReward(); }
};

// Goes on to each new quest of the system.
class QuestProgressDataQuestAnimation final : public QuestProgressDataBase {
 public:
  explicit QuestProgressDataQuestAnimation(DailyQuestSystem& system);

  // Both getters ask for the reward to collect, not the current one, and have to agree on it,
  // since the amount is shown against that reward's collect_amount.
  std::uint32_t GetCollectedChipsAmount() const override { return quest->GetRewardToCollectCollectedChipsAmount(); }
  const ConfDailyQuestReward& GetCurrentQuestReward() const override { return quest->GetCurrentRewardToCollect(); }

 private:
  // Their callbacks hold this object's address, so they must not run once it is gone.
  Subscription on_start, on_restored;
};

}  // namespace game
