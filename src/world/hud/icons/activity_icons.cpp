/*
 * Ranks the icons of a column and lets them show in that order until the limit is reached. Check
 * first refreshes the times, then sorts the slots, then walks them, and each step relies on the
 * one before.
 */
#include "world/hud/icons/activity_icons.h"

#include <algorithm>
#include <functional>

#include "engine/base/at_work.h"

namespace game {

template <class Work>
void ActivityIcons::Try(Slot& place, const Work& work) {
  auto* const who = dynamic_cast<Object*>(place.icon);
  // Once WorkFor returns false the slot is skipped from then on, while the other icons carry on.
  if (!place.is_broken) place.is_broken = !engine::WorkFor(who, "the icon", [&] { work(*place.icon); });
}

std::uint32_t ActivityIcons::CompareTime(IIdleHudActivityEventIcon* icon) {
  bool is_active = false;
  std::uint32_t start_time = 0;
  const bool exists = icon->TryGetEventInfo(is_active, start_time);
  // A running feature with start time 1,000 gets 5,185,000 and so goes before an idle one with
  // 5,000,000.
  return exists && is_active ? start_time + PRIORITY_TIME_BOOST : start_time;
}

bool ActivityIcons::Check() {
  for (Slot& each : places) Try(each, [&](auto& icon) { each.time = CompareTime(&icon); });
  std::ranges::stable_sort(places, std::greater{}, &Slot::time);  // icons of one time must not take turns
  bool has_claimed = false;
  std::int32_t taken = 0;
  for (Slot& each : places) {
    if (each.is_broken) continue;
    Try(each, [&](IIdleHudActivityEventIcon& icon) {
      if (taken >= limit) return icon.TryShow(false);
      icon.Check();
      has_claimed |= icon.TryClaimPendingDisplayedScore();
      // Asked after Check, which may have hidden the icon; a hidden one adds 0 and leaves its room
      // to the next.
      taken += icon.IsVisible();  // a feature that runs may have nothing for this player
    });
  }
  return has_claimed;
}

bool ActivityIcons::IsInAnimation() const {
  return std::ranges::any_of(places, [](const Slot& each) { return !each.is_broken && each.icon->IsInAnimation(); });
}

std::int32_t ActivityIcons::CountVisible() const {
  return std::int32_t(std::ranges::count_if(places, [](const Slot& each) { return each.icon->IsVisible(); }));
}

void ActivityIcons::HandleLanguageChange() {
  for (Slot& each : places) Try(each, [](auto& icon) { icon.HandleLanguageChange(); });
}

}  // namespace game
