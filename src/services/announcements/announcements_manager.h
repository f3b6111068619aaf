// AnnouncementsManager keeps the announcements that links have brought until the house is quiet, and shows them one at
// a time.
#pragma once

#include <cstdint>
#include <deque>

#include "services/announcements/announcement.h"

namespace game {

class AnnouncementsManager {
 public:
  static constexpr std::uint32_t RETRY_TIMEOUT = 10;  // seconds between two of them

  void AddAnnouncement(Announcement announcement);
  void Tick();  // only while nothing else has the screen

 private:
  void TryLaunchAnnouncement();

  std::deque<Announcement> pending_announcements;
  std::uint32_t last_annoucement_launch_stamp = 0;  // before which none is launched
};

}  // namespace game
