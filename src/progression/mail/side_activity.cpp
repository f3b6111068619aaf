/*
 * Ties the promo code manager into the side activities, with its saved rows and its Tick.
 */
#include "common/side_activities.h"
#include "progression/mail/promo_code_manager.h"
#include "save/saved_rows.h"

namespace game {

SideActivity MakeSideActivity(UAPromoCodeManager& codes) {
  // Captured by reference, so the manager must outlive the activity.
  const auto CheckPromoCodes = [&codes](const SideActivityFrame&) { codes.Tick(); };
  return {.name = "promo codes", .saved = {{&codes, {Rows<&DataGame::promo_codes>()}}}, .check = CheckPromoCodes};
}

}  // namespace game
