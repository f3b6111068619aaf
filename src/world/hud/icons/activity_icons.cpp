#include "world/hud/icons/activity_icons.h"

#include <algorithm>
#include <functional>

namespace game {

std::uint32_t ActivityIcons::CompareTime(IIdleHudActivityEventIcon* icon) {
  bool is_active = false;
  std::uint32_t start_time = 0;
  const bool exists = icon->TryGetEventInfo(is_active, start_time);
  return exists && is_active ? start_time + PRIORITY_TIME_BOOST : start_time;
}

bool ActivityIcons::Check() {
  std::ranges::stable_sort(icons, std::greater{}, CompareTime);  // icons of one time must not take turns
  bool has_claimed = false;
  std::int32_t place = 0;
  for (IIdleHudActivityEventIcon* icon : icons) {
    if (place++ >= limit) {
      icon->TryShow(false);
      continue;
    }
    icon->Check();
    has_claimed |= icon->TryClaimPendingDisplayedScore();
  }
  return has_claimed;
}

bool ActivityIcons::IsInAnimation() const {
  return std::ranges::any_of(icons, &IIdleHudActivityEventIcon::IsInAnimation);
}

void ActivityIcons::HandleLanguageChange() {
  for (IIdleHudActivityEventIcon* icon : icons) icon->HandleLanguageChange();
}

}  // namespace game
