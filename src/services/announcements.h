// What the maker announces: a coming event, or one that the story still holds back.
#pragma once

#include <cstdint>
#include <string>

#include "records/progression/story_extras.h"

namespace game {

struct Announcement {
  explicit Announcement(const ConfAnnouncement& conf) : title(conf.title()) {}  // stub: its subject and conditions
  std::string GetFirstDescription() const { return {}; }                        // stub: what holds the player back

  std::string title;
};

struct UIAnnouncementAboutStoryLock {
  static void Show(const Announcement&, std::uint32_t /*timer_end*/, bool /*use_attention*/) {}  // stub: the window
};

}  // namespace game
