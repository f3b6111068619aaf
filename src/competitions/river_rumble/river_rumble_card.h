// RiverRumbleCard shows in a level's start window how the river rumble stands that the level counts for.
#pragma once

#include "competitions/shared/competition_card.h"
#include "records/competitions/river_rumble.h"

namespace game {

class LevelSequence;
class RiverRumble;
class RiverRumbleHub;

class RiverRumbleCard {
 public:
  static void Setup(LevelStartWindow& window);

 private:
  explicit RiverRumbleCard(LevelStartWindow& its_window);

  void SetupRunning(RiverRumble& rumble);
  void SetupUpcoming(const RiverRumbleTimetableItem& item);
  static void Click(LevelStartWindow& window, RiverRumble& rumble);
  static void OpenMainScreen(LevelStartWindow& window, RiverRumble& rumble);
  static void OnJoined(Ref<LevelStartWindow> window);

  LevelStartWindow& window;
  RiverRumbleHub& hub;
  const CompetitionCard card;
};

}  // namespace game
