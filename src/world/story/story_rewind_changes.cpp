#include "world/story/story_rewind_util.h"

namespace game {

// stub: the world's saved states
void StoryRewindUtil::ResetLocationState() {}
void StoryRewindUtil::ApplyQuestShop(std::uint32_t) {}
void StoryRewindUtil::ApplySingleCutsceneChanges(std::uint32_t) {}
void StoryRewindUtil::ApplySingleCutsceneChangesAndSetAsDefault(std::uint32_t) {}

}  // namespace game
