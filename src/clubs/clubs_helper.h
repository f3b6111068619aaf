// ClubsHelper looks up how a club is shown, and what a country is called.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "account/social/network.h"
#include "records/net/clubs.h"
#include "records/net/social_calls.h"
#include "records/shared/shared.h"

namespace game {

struct ConfClubs;

struct ClubsHelper {
  // Friend is one of the player's friends in a social network.
  struct Friend {
    SocNetPerson person;
    std::uint32_t player_id = 0;  // 0: does not play
    ClubRatingMember member;
  };

  // FindSocialPlayer looks for a friend in what the servers have told. They may leave out some: the social network
  // knows enough to draw these.
  static SocialPlayer FindSocialPlayer(const Friend& one, const std::vector<SocialPlayer>& players);

  // AmountOf is 0 where the configuration names no item. The amount itself would be 1, which is the default.
  static std::int64_t AmountOf(const ItemAmount& item) { return item.proto_id == 0 ? 0 : item.amount; }

  // A flag or type that the configuration lacks looks like the first one that it has.
  static std::string FindClubFlagIcon(const ConfClubs& conf, ClubFlag flag);
  static std::string FindClubTypeName(const ConfClubs& conf, ClubType type);

  static std::string GetCountryNameByCode(std::string_view code);  // "Unknown" for one that there isn't

  // The three lists are parallel: each index is one friend. MergeAsFriends puts the friends of the highest level first.
  static std::vector<Friend> MergeAsFriends(const std::vector<SocNetPerson>& friends,
                                            const std::vector<std::uint32_t>& player_ids,
                                            const std::vector<ClubRatingMember>& members);
};

}  // namespace game
