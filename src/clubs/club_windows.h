// The windows by which players get to their clubs.
#pragma once

#include <functional>

#include "records/analytics/event_bases_enums.h"

namespace game {

struct ClubInfo;

struct UIClubsHub {
  static void Open(const ClubInfo*, const std::function<void()>& /*on_close*/, bool /*wait_other_ui*/) {
  }  // stub: the window
};

struct UIClubsAnnouncement {
  static void Open(bool /*wait_other_ui*/) {}  // stub: tells what clubs are, and when they begin
};

struct UIClubGifts {
  static void Open() {}  // stub: the window, at once
};

struct UIClubsForceJoin {
  static void Open(const std::function<void()>& and_then) { and_then(); }  // stub: suggests a club
};

struct UIClubsForceChange {
  static void Open(EnumJoinClubFunnelOpenUI, const std::function<void()>& and_then) {
    and_then();
  }  // stub: a livelier club
};

// Without a network it says so.
void OpenClubsIfOnline(bool wait_other_ui);

}  // namespace game
