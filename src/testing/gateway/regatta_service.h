// The servers' regattas: none, until a test holds one. Whoever joins a round races the same four opponents.
#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "records/net/regatta_calls.h"

namespace game {

class Gateway;

class RegattaService {
 public:
  struct Opponent {
    std::string name;
    std::vector<std::pair<std::uint32_t, std::uint32_t>> scores;  // seconds after the start, and the score since then
  };

  static constexpr std::uint32_t FIRST_OPPONENT = 900'001;  // their player ids

  explicit RegattaService(Gateway& gateway);

  RegattaInfo& Hold(std::uint32_t seconds);  // from now on

  std::vector<RegattaInfo> regattas;
  std::vector<Opponent> opponents;
  std::optional<RegattaGroup> group;  // which the player is in
  std::vector<RegattaScoreRecord> my_scores;

 private:
  bool IsActive(std::uint32_t regatta_id) const;
  RegattaGroup MakeGroup(std::uint32_t regatta_id);
  std::vector<RegattaScoreRecord> MakeHistory() const;

  Gateway& gateway;
  std::uint32_t last_id = 0, last_group_id = 0;
};

}  // namespace game
