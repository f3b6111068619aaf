/*
 * Wraps the gifts manager as a side activity that ticks it and names its saved history; the
 * manager is held by reference and must outlive the activity.
 */
#include "clubs/club_gifts_manager.h"
#include "common/side_activities.h"
#include "save/saved_rows.h"

namespace game {

SideActivity MakeSideActivity(ClubGiftsManager& gifts) {
  const auto CheckPendingClubGifts = [&gifts](const SideActivityFrame&) { gifts.Tick(); };
  return {.name = "club gifts",
          .saved = {{&gifts, {Rows<&DataGame::club_gifts_history>()}}},
          .check = CheckPendingClubGifts};
}

}  // namespace game
