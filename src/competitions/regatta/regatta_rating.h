// The ranking of a round's players: who has how many levels, and who had them first.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "records/shared/player_avatars_enums.h"

namespace game {

struct RegattaRatingItem {
  std::uint32_t player_id = 0;
  EnumPlayerAvatar avatar{};
  EnumPlayerAvatarFrame avatar_frame{};
  std::uint32_t score = 0;
  std::string name;
  std::int32_t place = 0;         // from 1
  std::uint32_t time_passed = 0;  // seconds after the start at which the score was reached
};

using RegattaRating = std::vector<RegattaRatingItem>;

// SortByScore tells whether `a` ranks before `b`; of two beginners the player does.
bool SortByScore(const RegattaRatingItem& a, const RegattaRatingItem& b, std::uint32_t my_player_id);
// FindRatingWinner returns who first had all the levels that it takes; null while nobody has.
const RegattaRatingItem* FindRatingWinner(const RegattaRating& rating, std::uint32_t required_score);
void SetRatingPlaces(RegattaRating& rating, std::uint32_t my_player_id);
// MakeTinyRating keeps the leader and the player, or the runner-up if the player leads.
RegattaRating MakeTinyRating(const RegattaRating& rating, std::uint32_t my_player_id);

}  // namespace game
