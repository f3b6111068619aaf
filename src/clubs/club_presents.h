// IClubPresents is a feature that gives a present to the whole club of a player who buys something in it
// (SideActivity::club_presents). ClubGiftsManager delivers the present, the club's chat tells of it, and the members
// take it there.
#pragma once

#include <optional>

#include "common/side_activities.h"
#include "progression/inventory/limits.h"
#include "records/net/club_room_calls.h"
#include "records/save/clubs.h"

namespace game {

class ClubGifts;

using PresentNews = ClubRoomMessageBattlePassReward;               // what the chat is told,
constexpr const char* PRESENT_BUBBLE = "bubble_club_battle_pass";  // and the template of its bubble

inline LimitId LimitOfNews(const PresentNews& news) {  // reached once the player has seen to it
  return {EnumLimit::battle_pass_club_gift_msg_showed, news.id};
}

class IClubPresents {
 public:
  virtual ~IClubPresents() = default;
  virtual std::optional<PresentNews> NewsOf(
      const DataClubGiftHistory& present) const = 0;  // none: the chat hears nothing
  // TypeOf says which gifts in the club's mail belong to the news; none: it is too late for them.
  virtual std::optional<EnumClubGiftType> TypeOf(const PresentNews& news) const = 0;
  virtual void Claim(const PresentNews& news, ClubGifts& mail) = 0;  // grants them, and shows what they were

  static IClubPresents* Find() {  // or none
    for (const auto& activity : SideActivities::OfGame())
      if (activity->club_presents) return activity->club_presents;
    return nullptr;
  }
};

}  // namespace game
