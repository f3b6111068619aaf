// GlobalQuestTask is one thing to do for a quest: how far it has come, and how much of that the player has seen.
//
// Its quest lets go of it when it is replaced or has been seen to its end, which may happen inside of any of its
// events.
#pragma once

#include <cstdint>
#include <memory>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "records/progression/global_quests.h"

namespace game {

class GlobalQuestTask : public std::enable_shared_from_this<GlobalQuestTask> {
 public:
  GlobalQuestTask(ConfGlobalQuestTask conf, std::uint32_t id, std::uint32_t progress, std::uint32_t bonus_progress,
                  std::uint32_t last_seen_progress, std::uint32_t generated_id);
  static std::shared_ptr<GlobalQuestTask> Create(ConfGlobalQuestTask conf, std::uint32_t id, std::uint32_t progress = 0,
                                                 std::uint32_t bonus_progress = 0, std::uint32_t last_seen_progress = 0,
                                                 std::uint32_t generated_id = 0);

  void TrackAction(std::uint32_t amount, std::uint32_t bonus_amount);
  // Uncommitted actions happen in a level and count only when it is won.
  void TrackUncommittedAction(std::uint32_t amount, std::uint32_t bonus_amount);
  void CommitProgress();
  void RollbackProgress() { uncommitted_progress = uncommitted_bonus_progress = 0; }
  void SetLastSeenProgress(std::uint32_t value);  // the bonus becomes plain progress
  void ForgetSeenEnd() {                          // the player will see it complete once more, and be paid
    if (IsSeenComplete()) --last_seen_progress;
  }
  void SetNotify() { last_notify_progress = GetCumulativeProgress(); }
  void SetCardClosed(bool closed) { card_closed = closed; }

  bool IsComplete() const { return conf.amount != 0 && GetCumulativeProgress() >= conf.amount; }  // NoAction may have 0
  bool IsSeenComplete() const { return IsComplete() && GetCumulativeProgress() == last_seen_progress; }
  bool IsCardClosed() const { return card_closed; }
  std::uint32_t GetProgress() const { return progress; }
  std::uint32_t GetBonusProgress() const { return bonus_progress; }
  std::uint32_t GetCumulativeProgress() const;  // both, up to the target
  std::uint32_t GetMaxProgress() const { return conf.amount; }
  std::uint32_t GetLastSeenProgress() const { return last_seen_progress; }
  std::uint32_t GetLastNotifyProgress() const { return last_notify_progress; }
  std::uint32_t GetNotifyProgress() const { return GetCumulativeProgress() - last_notify_progress; }  // news to the HUD
  std::uint32_t GetGeneratedId() const { return generated_id; }  // of what was rolled from its pool, or 0

  const ConfGlobalQuestTask conf;
  const std::uint32_t id;  // of its row in the save
  Event<GlobalQuestTask&> OnProgressChanged, OnLastSeenProgressChanged;

 private:
  const std::uint32_t generated_id;
  std::uint32_t progress, bonus_progress, last_seen_progress;
  std::uint32_t last_notify_progress = 0;
  std::uint32_t uncommitted_progress = 0, uncommitted_bonus_progress = 0;
  bool card_closed = false;
};

}  // namespace game
