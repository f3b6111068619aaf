// The servers' schedule of live events: what a test has announced, on the servers' calendar.
#pragma once

#include <cstdint>
#include <vector>

#include "records/net/gvnt_info.h"

namespace game {

class Gateway;

class LiveEventsService {
 public:
  explicit LiveEventsService(Gateway& gateway);

  GvntInfo& Announce(EnumGvntType type, std::uint32_t duration = 2 * 86'400);  // runs from now on
  void End(GvntInfo& event) const;                                             // now

  std::vector<GvntInfo> events;  // their ids count from 1

 private:
  Gateway& gateway;
};

}  // namespace game
