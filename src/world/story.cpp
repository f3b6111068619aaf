#include "world/story.h"

#include "common/g.h"
#include "world/game_mode_idle.h"

namespace game {

void StoryManager::Run() { G::self->idle_mode->Enter(); }

}  // namespace game
