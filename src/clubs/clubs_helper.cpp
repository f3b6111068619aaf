/*
 * Turns records of clubs, countries and friends into what a window can draw. The lookups fall back
 * on something that can be shown: the first entry of a list, "Unknown", or a player made from what
 * the social network knows. No state is kept here between calls.
 */
#include "clubs/clubs_helper.h"

#include <algorithm>

#include "clubs/country_names.h"
#include "common/l.h"
#include "common/settings.h"
#include "records/clubs/settings.h"

namespace game {
namespace {

// The entry of this type, or else the first; none where there are none.
template <class Entry, class Type>
const Entry* FindOrFirst(const std::vector<Entry>& entries, Type type) {
  // The result points into the caller's vector, so it is good only while that vector stays
  // unchanged.
  const auto found = std::ranges::find(entries, type, &Entry::type);
  if (found != entries.end()) return &*found;
  return entries.empty() ? nullptr : &entries.front();
}

}  // namespace

SocialPlayer ClubsHelper::FindSocialPlayer(const Friend& one, const std::vector<SocialPlayer>& players) {
  const auto known = std::ranges::find(players, one.player_id, &SocialPlayer::id);
  // Friends who don't play share the id 0, so a match on it would say nothing about who they are.
  if (one.player_id != 0 && known != players.end()) return *known;
  SocialPlayer player;
  player.id = one.player_id;
  player.name = one.person.first_name;
  player.avatar = EnumPlayerAvatar::SocialFacebook;
  player.avatar_frame = EnumPlayerAvatarFrame::Default;
  player.soc_id = one.person.id;
  return player;
}

std::string ClubsHelper::FindClubFlagIcon(const ConfClubs& conf, ClubFlag flag) {
  const ConfClubFlag* const found = FindOrFirst(conf.flags, flag);
  return found ? found->icon : "";
}

std::string ClubsHelper::FindClubTypeName(const ConfClubs& conf, ClubType type) {
  const ConfClubType* const found = FindOrFirst(conf.types, type);
  return found ? found->name() : "";
}

std::string ClubsHelper::GetCountryNameByCode(std::string_view code) {
  const auto found = std::ranges::find(COUNTRY_NAMES, code, &CountryName::code);
  return L::T(found == std::end(COUNTRY_NAMES) ? "Unknown" : found->name);
}

std::vector<ClubsHelper::Friend> ClubsHelper::MergeAsFriends(const std::vector<SocNetPerson>& friends,
                                                             const std::vector<std::uint32_t>& player_ids,
                                                             const std::vector<ClubRatingMember>& members) {
  std::vector<Friend> merged;
  // Lists of 5, 4 and 5 entries give 4 friends. The shortest sets the count, so no index runs past
  // an end.
  const std::size_t count = std::min({friends.size(), player_ids.size(), members.size()});
  for (std::size_t i = 0; i < count; ++i)
    if (player_ids[i] != 0 || Settings::FACEBOOK_INCLUDE_UNREGISTERED_FRIENDS)
      merged.push_back({friends[i], player_ids[i], members[i]});
  // The sort is stable, so friends of one level keep their order: levels 12, 40, 12 become 40, the
  // first 12, the second 12.
  std::ranges::stable_sort(merged, std::greater{}, [](const Friend& one) { return one.member.level; });
  return merged;
}

}  // namespace game
