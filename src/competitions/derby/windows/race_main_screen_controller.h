// RaceMainScreenController is what the race window knows: the race as it was last looked at, and how to settle it.
#pragma once

#include <cstdint>

#include "common/settled_items.h"
#include "competitions/derby/race_displaying_info.h"

namespace game {

class DerbyHub;
class Race;

class RaceMainScreenController {
 public:
  RaceMainScreenController(DerbyHub& hub, std::uint32_t player_id) : derby_hub(hub), PLAYER_ID(player_id) {}

  bool RetrieveInfo();  // false: there is no race, and the last one stays as it was
  void UpdateParticipantScore(std::uint32_t participant_id, std::uint32_t shown_score);
  std::uint32_t GetDerbyTimeLeft() const;
  static bool HasInternet();

  bool NeedShowGuide() const;
  void MarkGuideShown() const;

  // FinishRace pays for the place that is shown, unless that was done before or the race is gone.
  SettledItems FinishRace();

  RaceDisplayingInfo race_info;

 private:
  Race* FindRace() const;  // which a sync may have made anew

  DerbyHub& derby_hub;
  const std::uint32_t PLAYER_ID;
};

}  // namespace game
