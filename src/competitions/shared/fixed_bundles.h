// The bundles of competitions whose kinds always need the same.
#pragma once

#include "net/content/dlc_resolvers.h"

namespace game {

// AppendFixedLists adds the bundles of all competitions that are open to the player and pass the test.
template <class Competitions, class Test>
void AppendFixedLists(const Competitions& available, BundleNames& out_list, Test counts) {
  for (const auto* each : available)
    if (const auto* dependent = dynamic_cast<const IDLCDependent*>(each);
        dependent && each->IsAllowed() && counts(*each))
      AppendNames(out_list, dependent->GetDLCDeps());
}
constexpr auto ALL = [](const auto&) { return true; };

}  // namespace game
