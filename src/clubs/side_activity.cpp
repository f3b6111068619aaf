#include "clubs/club_gifts_manager.h"
#include "common/side_activities.h"

namespace game {

SideActivity MakeSideActivity(ClubGiftsManager& gifts) {
  const auto CheckPendingClubGifts = [&gifts](const SideActivityFrame&) { gifts.Tick(); };
  return {.name = "club gifts", .check = CheckPendingClubGifts};
}

}  // namespace game
