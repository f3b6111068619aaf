// RainbowRushCards shows in a level's start window how the player's race of a rainbow rush stands, or the way into one.
#pragma once

#include <cstdint>
#include <string>

#include "competitions/shared/competition_card.h"

namespace game {

class TmntRainbowRush;

class RainbowRushCards {
 public:
  struct Place {
    std::uint32_t player_id = 0;  // 0: nobody yet
    std::int32_t place = 0;       // from 1
    std::uint32_t score = 0;
  };

  explicit RainbowRushCards(UIM3LevelDescription& window);

  bool Setup();  // false: the rush that is no tournament may have the cards
  void FillPlaces(const Place& first, const Place& second) const;

 private:
  void ShowStart(TmntRainbowRush& rush) const;
  void ShowTop(TmntRainbowRush& rush) const;
  void ShowTinyRating(TmntRainbowRush& rush) const;
  void FillPlace(SceneObject& plate, const Place& place) const;

  UIM3LevelDescription& window;
  const CompetitionCard start, top;
};

}  // namespace game
