// The servers of the derby: its races, and opponents who win a level every so many seconds. There is none unless a test
// begins one.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/net/race_calls.h"

namespace game {

class Gateway;

class DerbyService {
 public:
  struct Opponent {
    std::string name;
    EnumPlayerAvatar avatar;
    std::uint32_t seconds_per_level;  // 0: never wins one
  };

  explicit DerbyService(Gateway& gateway);

  DerbyInfo& Begin(std::uint32_t seconds, std::uint32_t target_score);
  std::uint32_t PlayerScore() const;  // in the newest race, as the player has told it

  std::vector<DerbyInfo> derbies;
  std::vector<Opponent> opponents;  // in races that begin from now on

 private:
  RaceInfo& Join(std::uint32_t derby_id);
  void Refresh(DerbyInfo& derby);  // by now
  RaceInfo* FindRace(std::uint32_t race_id);

  Gateway& gateway;
  std::uint32_t last_id = 0;
  std::vector<Opponent> racing;
};

}  // namespace game
