// The servers of the river rumble. There is no contest unless a test begins one; then opponents drop out as it says.
#pragma once

#include <cstdint>
#include <vector>

#include "records/net/river_rumble_calls.h"

namespace game {

class Gateway;

class RiverRumbleService {
 public:
  explicit RiverRumbleService(Gateway& gateway);

  RiverRumbleTimetableItem& Begin(std::uint32_t seconds);

  std::vector<RiverRumbleTimetableItem> timetable;
  std::vector<std::uint32_t> opponents{99, 84, 70, 52, 37, 21, 11, 4};  // who are left at each stage

 private:
  RiverRumbleJoinInfo Join(std::uint32_t id) const;

  Gateway& gateway;
  std::uint32_t last_id = 0;
};

}  // namespace game
