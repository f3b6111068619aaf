// Brings the story of a game that stands at its title screen forward, as if it had been played.
#pragma once

#include <cstdint>
#include <optional>

namespace game::StoryProgress {

// Does so many tasks, or else all that these stars pay for, and those that are free; the oldest quest comes first.
// Cutscenes leave their traces, chests count as opened and the story's lessons as known. The player's stocks stay.
void Skip(std::optional<int> tasks, int stars);
void SkipTo(std::uint32_t quest);  // until this one is to be done

}  // namespace game::StoryProgress
