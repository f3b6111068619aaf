// The few records that the game can't live without. The packer refuses content that lacks one; any other may go with
// the next release, and costs the player no more than what it was for.
#pragma once

#include <string_view>

namespace game {

inline constexpr std::string_view kNeededRecords[] = {
    "@billing/mapping/google_play",
    "@billing/table/generic",
    "@billing/ui",
    "@characters/rire",
    "@global/asset_bundles",
    "@limits",
    "@m3/rules",
    "@m3/sequences/main",
    "@quest/actions",
    "@story/picker",
    "@world/initial_state",
};

}  // namespace game
