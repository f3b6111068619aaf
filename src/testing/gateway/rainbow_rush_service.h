// The servers of rainbow rushes: who races the player, and what they had scored after how long. There is no rush unless
// a test begins one.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/net/race_calls.h"

namespace game {

class Gateway;

class RainbowRushService {
 public:
  struct Opponent {
    std::string name;
    EnumPlayerAvatar avatar;
    std::uint32_t seconds_per_level, score_per_level;  // as long as the race lasts
  };

  explicit RainbowRushService(Gateway& its_gateway);

  Rush& Begin(std::uint32_t seconds);
  std::uint32_t PlayerScore() const;  // in the newest race, as the player has told it
  void Forget() { races.clear(); }    // what was raced so far

  std::vector<Rush> rushes;
  std::vector<Opponent> opponents;  // in races that begin from now on

 private:
  RushRace Join(std::uint32_t rush_id);
  RushRace& FindRace(std::uint32_t race_id);

  Gateway& gateway;
  std::uint32_t last_id = 0;
  std::vector<RushRace> races;
};

}  // namespace game
