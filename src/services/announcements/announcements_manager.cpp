/*
 * Reports and queues each announcement, then tries to show them in order of arrival, spaced by
 * RETRY_TIMEOUT.
 */
#include "services/announcements/announcements_manager.h"

#include "analytics/lines/nstats_reporter.h"
#include "common/g.h"
#include "services/announcements/ui_announcements.h"

namespace game {

void AnnouncementsManager::AddAnnouncement(Announcement announcement) {
  G::self->nstats->CustomEvent("live_ops/link_open/" + announcement.stats_alias);
  pending_announcements.push_back(std::move(announcement));
}

void AnnouncementsManager::Tick() {
  const std::uint32_t now = G::GetTimeStamp();
  // A launch at 100 sets the stamp to 110, so ticks from 100 to 109 wait. A time before 100 means
  // that the clock was set back, and waiting for 110 could then take very long.
  const bool clock_went_back = now + RETRY_TIMEOUT < last_annoucement_launch_stamp;
  if (now < last_annoucement_launch_stamp && !clock_went_back) return;
  TryLaunchAnnouncement();
  // Moves on even if the queue was empty, so a newcomer may wait up to ten seconds.
  last_annoucement_launch_stamp = now + RETRY_TIMEOUT;
}

// An announcement that can't be shown is dropped.
void AnnouncementsManager::TryLaunchAnnouncement() {
  if (pending_announcements.empty()) return;
  const Announcement announcement = std::move(pending_announcements.front());
  pending_announcements.pop_front();
  UIAnnouncementHelper::TryShow(announcement);
}

}  // namespace game
