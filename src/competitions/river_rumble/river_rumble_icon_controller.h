// RiverRumbleMainScreenIconController knows what the river rumble's icon shows and what a tap on it opens. It chooses
// among the contests when it is synced.
#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "records/competitions/river_rumble.h"

namespace game {

class RiverRumble;
class RiverRumbleHub;

class RiverRumbleMainScreenIconController {
 public:
  explicit RiverRumbleMainScreenIconController(RiverRumbleHub& hub) : hub(hub) {}

  void Sync();
  void Click();

  bool IsActive() const { return !joined.empty() || !timetable.empty(); }
  bool IsActiveMark() const;
  bool CanShowProgress() const;
  std::uint32_t GetProgress() const;
  std::uint32_t GetTotalProgress() const;
  std::uint32_t GetTimeLeft() const;
  std::uint32_t GetDiffProgress() const;  // since the last call
  // GetItems returns the contest that is on offer and the one that the player plays, of several the one that ends last;
  // both may be null.
  std::pair<const RiverRumbleTimetableItem*, RiverRumble*> GetItems() const;

 private:
  RiverRumble* Last() const { return joined.empty() ? nullptr : joined.back(); }
  void OpenLost(RiverRumble& rumble);
  void OpenRunning(RiverRumble& rumble);

  RiverRumbleHub& hub;
  std::vector<RiverRumbleTimetableItem> timetable;  // by their end
  std::vector<RiverRumble*> joined;                 // the same
};

}  // namespace game
