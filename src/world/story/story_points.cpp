#include "world/story/story_points.h"

#include "world/idle/game_mode_idle.h"
#include "world/story/story_shared_context.h"

namespace game {

void StoryPointBase::Run(OnStoryPointComplete callback) {
  on_complete = std::move(callback);
  Setup();
}

void StoryPointBase::Complete() {
  if (const OnStoryPointComplete callback = on_complete) callback();  // a copy: it may give this point another
}

void StoryPointIdle::Setup() {
  ctx.meta_game->Enter(&ctx.GetCurrentNodeConf(), EnumSceneTransitionMode::Seamless, true);
}

void StoryPointIdle::Cleanup() {
  ctx.meta_game->Leave();
}

// stub: the cutscene, and the reward's windows
void StoryPointPlayCutscene::Setup() {}
void StoryPointPlayCutscene::Update() {
  Complete();
}
void StoryPointPlayCutscene::Cleanup() {}
void StoryPointGrantChapterReward::Setup() {}
void StoryPointGrantChapterReward::Update() {
  Complete();
}
void StoryPointGrantChapterReward::Cleanup() {}

}  // namespace game
