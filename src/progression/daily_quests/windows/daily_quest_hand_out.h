// DailyQuestHandOut gives the player the steps that a quest has granted, window after window.
//
// While it lives only those windows take input, and nothing is saved. When it goes, what it has given is marked as
// collected: so no save has the one without the other. If it is cut off after the first gift, the boxes that are still
// shut are given unseen; if before, everything waits for the next time.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/task.h"
#include "progression/daily_quests/daily_quest.h"
#include "ui/windows/input_lock.h"

namespace game {

struct ProtoBoosterBox;

class DailyQuestHandOut {
 public:
  explicit DailyQuestHandOut(std::shared_ptr<DailyQuest> quest);
  DailyQuestHandOut(const DailyQuestHandOut&) = delete;
  ~DailyQuestHandOut();

  Task<void> Run();

 private:
  using Steps = std::vector<DailyQuest::ItemAmountWithIndex>;

  // The windows share it, since they may outlive the hand-out.
  struct Ledger {
    void Grant(const SettledItems& items, std::uint32_t reward_index);
    // GrantSteps and OpenBox give once, however often they are called.
    void GrantSteps();
    void OpenBox(std::uint32_t reward_index);
    std::function<void()> FollowUp();  // a window calls it when it has closed, and what it has opened as well

    std::uint32_t quest_id = 0;
    Steps waiting_steps;
    std::map<std::uint32_t, SettledItems> shut_boxes;  // their contents, by step
    bool has_granted = false;
    bool is_closed = false;                // a window that is left over gives nothing
    std::weak_ptr<const bool> is_showing;  // expired: the window has failed, and its FollowUp is gone
  };

  static Steps SettleSteps(const DailyQuest& quest);
  static std::optional<ItemAmount> FindLoneCard(const Steps& steps);
  Task<void> ShowCard(ItemAmount card);
  Task<void> ShowClaim();
  Task<void> ClaimBox(const ProtoBoosterBox& box, std::uint32_t reward_index);
  Task<void> LetPlayerThrough();
  bool IsQuestRunning() const;

  const std::shared_ptr<DailyQuest> quest;
  const Steps granted;
  const std::shared_ptr<Ledger> ledger = std::make_shared<Ledger>();
  std::optional<InputLock> input_lock{std::in_place};
};

}  // namespace game
