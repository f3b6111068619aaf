// An announcement tells of a live event, a mini-event or a battle pass: what it is, when it begins or ends, and what
// the player has still to do to take part.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "records/progression/story_extras.h"
#include "services/announcements/announcement_conditions.h"
#include "services/announcements/announcement_subjects.h"

namespace game {

struct Announcement {
  explicit Announcement(const ConfAnnouncement& conf);

  bool ForActive() const;
  bool ForComingSoon() const;
  std::uint32_t GetPlannedStartStamp() const { return planned_start_stamp; }
  std::uint32_t GetPlannedEndStamp() const;  // the subject's own, once it is open to the player
  std::string GetFirstDescription() const;   // of what holds the player back; empty when nothing does

  std::string title;
  ConfAnnouncementIllustration illustration;
  std::string stats_alias;
  std::shared_ptr<const IAnnouncementSubject> subject;
  AnnouncementPlannedConditions planned_conditions;
  std::uint32_t planned_start_stamp, planned_end_stamp;
};

}  // namespace game
