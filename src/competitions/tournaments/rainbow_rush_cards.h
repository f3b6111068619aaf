// RainbowRushCards shows in a level's start window how the player's race of a rainbow rush stands, or the way into one.
#pragma once

#include "competitions/shared/competition_card.h"

namespace game {

class TmntRainbowRush;

class RainbowRushCards {
 public:
  explicit RainbowRushCards(LevelStartWindow& window);

  bool Setup();  // false: the rush that is no tournament may have the cards

 private:
  void ShowStart(TmntRainbowRush& rush) const;
  void ShowTop(TmntRainbowRush& rush) const;
  void ShowTinyRating(TmntRainbowRush& rush) const;

  LevelStartWindow& window;
  const CompetitionCard start, top;
};

}  // namespace game
