#include "common/side_activities.h"
#include "progression/mail/promo_code_manager.h"

namespace game {

SideActivity MakeSideActivity(UAPromoCodeManager& codes) {
  const auto CheckPromoCodes = [&codes](const SideActivityFrame&) { codes.Tick(); };
  return {.name = "promo codes", .check = CheckPromoCodes};
}

}  // namespace game
