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

// Fields of them that the game is built on. They are never empty.
inline constexpr std::string_view kNeededFields[] = {
    "@limits items",          "@locations/mansion prefabs",  "@locations/mansion sprite_binding_indicator",
    "@m3/rules combos",       "@m3/rules replaces",          "@m3/sequences/house main_sequence",
    "@quest/actions actions", "@story/picker default_story", "@story/story m3_spec",
    "@story/story sections",
};

}  // namespace game
