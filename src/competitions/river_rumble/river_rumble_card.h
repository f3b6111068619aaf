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
  static void Setup(UIM3LevelDescription& window);

 private:
  explicit RiverRumbleCard(UIM3LevelDescription& its_window);

  void SetupRunning(RiverRumble& rumble);
  void SetupUpcoming(const RiverRumbleTimetableItem& item);
  static void Click(UIM3LevelDescription& window, RiverRumble& rumble);
  static void OpenMainScreen(UIM3LevelDescription& window, RiverRumble& rumble);
  static void OnJoined(Ref<UIM3LevelDescription> window);

  UIM3LevelDescription& window;
  RiverRumbleHub& hub;
  const CompetitionCard card;
};

}  // namespace game
