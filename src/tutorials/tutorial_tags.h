// Questions to the player's tutorials by what they teach.
#pragma once

#include <cstdint>
#include <span>

#include "records/save/world_enums.h"

namespace game {

class Configs;
struct DataTutorial;
enum class EnumTutorialTag : std::int32_t;

// TutorialExists tells whether one of the tutorials has the tag and is in the state. Tutorials whose record is gone
// don't count.
bool TutorialExists(std::span<const DataTutorial> tutorials, Configs& configs, EnumTutorialTag desired_tag,
                    EnumTutorialState desired_state);
// HasLearned tells whether one of those with the tag is complete. What no tutorial teaches any more needs no learning.
bool HasLearned(std::span<const DataTutorial> tutorials, Configs& configs, EnumTutorialTag tag);
// IsActiveWithTag tells whether one with the tag is being shown: the tutorials' scripts are busy, and it is active.
bool IsActiveWithTag(bool tutorials_are_busy, std::span<const DataTutorial> tutorials, Configs& configs,
                     EnumTutorialTag tag);

}  // namespace game
