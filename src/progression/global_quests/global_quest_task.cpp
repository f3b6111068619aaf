#include "progression/global_quests/global_quest_task.h"

#include <algorithm>
#include <utility>

namespace game {

GlobalQuestTask::GlobalQuestTask(ConfGlobalQuestTask conf, std::uint32_t id, std::uint32_t progress,
                                 std::uint32_t bonus_progress, std::uint32_t last_seen_progress,
                                 std::uint32_t generated_id)
    : conf(std::move(conf)),
      id(id),
      generated_id(generated_id),
      progress(progress),
      bonus_progress(bonus_progress),
      last_seen_progress(last_seen_progress) {}

std::shared_ptr<GlobalQuestTask> GlobalQuestTask::Create(ConfGlobalQuestTask conf, std::uint32_t id,
                                                         std::uint32_t progress, std::uint32_t bonus_progress,
                                                         std::uint32_t last_seen_progress, std::uint32_t generated_id) {
  return std::make_shared<GlobalQuestTask>(std::move(conf), id, progress, bonus_progress, last_seen_progress,
                                           generated_id);
}

std::uint32_t GlobalQuestTask::GetCumulativeProgress() const {
  return std::min(progress + bonus_progress, conf.amount);
}

void GlobalQuestTask::TrackAction(std::uint32_t amount, std::uint32_t bonus_amount) {
  const auto kept = shared_from_this();
  progress += amount;
  bonus_progress += bonus_amount;
  OnProgressChanged(*this);
}

void GlobalQuestTask::TrackUncommittedAction(std::uint32_t amount, std::uint32_t bonus_amount) {
  uncommitted_progress += amount;
  uncommitted_bonus_progress += bonus_amount;
}

void GlobalQuestTask::CommitProgress() {
  TrackAction(std::exchange(uncommitted_progress, 0), std::exchange(uncommitted_bonus_progress, 0));
}

void GlobalQuestTask::SetLastSeenProgress(std::uint32_t value) {
  const std::uint32_t seen = std::min(GetCumulativeProgress(), value);
  if (seen == last_seen_progress) return;
  const auto kept = shared_from_this();
  progress = GetCumulativeProgress();
  bonus_progress = 0;
  last_seen_progress = last_notify_progress = seen;
  OnLastSeenProgressChanged(*this);
}

}  // namespace game
