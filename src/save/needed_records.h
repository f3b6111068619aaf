// The few records that the game can't live without. The packer refuses content that lacks one; any other may go with
// the next release, and costs the player no more than what it was for.
#pragma once

#include <string_view>

namespace game {

inline constexpr std::string_view NEEDED_RECORDS[] = {
    "@billing/mapping/google_play",
    "@billing/table/generic",
    "@billing/ui",
    "@characters/rire",
    "@global/asset_bundles",
    "@item/dress/rire/travel",
    "@item/skin/rire/rire_skin_default",
    "@item/stock/life",
    "@limits",
    "@locations/mansion",
    "@m3/chips/hbomb",
    "@m3/chips/vbomb",
    "@m3/rules",
    "@m3/sequences/house",
    "@m3/sequences/main",
    "@quest/actions",
    "@quest/fake_pickup_rewards",
    "@quest/to_be_continued",
    "@story/picker",
    "@story/story",
    "@story/to_be_continued",
    "@story/to_be_continued/letter",
    "@world/initial_state",
};

}  // namespace game
