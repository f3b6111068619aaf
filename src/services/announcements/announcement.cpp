/*
 * Answers from an announcement's record and its subject whether it is active or still to come,
 * when it ends and which condition holds the player back.
 */
#include "services/announcements/announcement.h"

#include "common/g.h"
#include "progression/record_names.h"

namespace game {

Announcement::Announcement(const ConfAnnouncement& conf)
    : title(conf.title()),
      illustration(conf.illustration),
      stats_alias(ShortAlias(&conf)),
      subject(AnnouncementSubjectBuilder::Build(conf.subject)),
      planned_conditions(conf.subject.planned_conditions),
      planned_start_stamp(conf.subject.planned_start_stamp),
      planned_end_stamp(conf.subject.planned_end_stamp) {}

bool Announcement::ForActive() const {
  const std::uint32_t now = G::GetTimeStamp();
  // An allowed subject is active whatever the planned dates say; otherwise both ends of the period
  // count.
  return subject->IsAllowed() || (planned_start_stamp <= now && now <= planned_end_stamp);
}

bool Announcement::ForComingSoon() const {
  // At the very second of the start this still holds, along with `ForActive`.
  return planned_start_stamp >= G::GetTimeStamp();
}

std::uint32_t Announcement::GetPlannedEndStamp() const {
  return subject->IsAllowed() ? subject->GetEndStamp() : planned_end_stamp;
}

std::string Announcement::GetFirstDescription() const {
  // The first unmet condition in the record's order gives the text. Other kinds of condition are
  // passed over, and the text is empty if none is unmet.
  for (const AnnouncementPlannedCondition& condition : planned_conditions.GetAll()) {
    if (const auto* level = std::get_if<AnnouncementPlannedConditionM3LevelComplete>(&condition)) {
      const std::uint32_t min_level = subject->GetMinLevel();
      if (!level->IsAllowed(min_level)) return level->GetDescription(min_level);
    } else if (const auto* story = std::get_if<AnnouncementPlannedConditionStoryComplete>(&condition)) {
      const std::int32_t tasks = subject->CountTasksToCompleteStory();
      if (!story->IsAllowed(tasks)) return story->GetDescription(tasks);
    }
  }
  return {};
}

}  // namespace game
