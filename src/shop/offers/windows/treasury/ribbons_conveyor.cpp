/*
 * Hides ribbons and arrows that belong to places past the number of active cards. That number is
 * asked through a callback, so it is current at each call. An animation event narrows the hiding
 * to the names it carries, which lets pieces go one by one; nothing here shows a piece again.
 */
#include "shop/offers/windows/treasury/ribbons_conveyor.h"

#include <algorithm>
#include <array>
#include <ranges>

#include "ui/place.h"

namespace game {
namespace {

using Names = std::vector<std::string_view>;

// The parts are views into the argument, so its text must outlive them.
Names Split(std::string_view names) {
  Names parts;
  for (const auto part : std::views::split(names, ',')) parts.emplace_back(part.begin(), part.end());
  return parts;
}

}  // namespace

// Each string is a group that goes at once, with commas between its names. Places run from 0 to 5,
// and at throws for others.
const std::vector<std::string_view>& RibbonsConveyor::GroupsOf(int place) {
  static const std::array<Names, PLACES> groups{{{"ribbon_01"},
                                                 {"ribbon_03", "ribbon_02,arrow_05"},
                                                 {"ribbon_05", "ribbon_04,arrow_02"},
                                                 {"ribbon_07", "ribbon_06,arrow_01"},
                                                 {"ribbon_09", "ribbon_08,arrow_03"},
                                                 {"ribbon_11", "ribbon_10,arrow_04"}}};
  return groups.at(std::size_t(place));
}

void RibbonsConveyor::TryHideRibbonsItems(const std::function<bool(std::string_view)>& filter) {
  // With four active cards, places 5 and 4 are cleared; with six, none. An empty filter accepts
  // each name, and names absent from the root are skipped.
  for (int place = PLACES - 1; place >= active_cards_amount_getter(); --place)
    for (const std::string_view group : GroupsOf(place))
      for (const std::string_view name : Split(group))
        if (const Place item = !filter || filter(name) ? root->Find(name) : nullptr) item.Hide();
}

void RibbonsConveyor::OnAnimationEvent(std::string_view names) {
  const Names parts = Split(names);
  TryHideRibbonsItems([&](std::string_view name) { return std::ranges::find(parts, name) != parts.end(); });
}

}  // namespace game
