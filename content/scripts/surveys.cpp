#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

// SurveyScripts says when the player is asked for an opinion.
Module SurveyScripts() {
  constexpr int FIRST_LEVEL = 44, LAST_LEVEL = 46;  // soon after the story's end
  const Var level("level");
  Module surveys("surveys");
  surveys.Function(
      "story_is_fresh", {},
      {Set(level, Call("PlayerInfoGetCurrentM3Level")), Return(level >= FIRST_LEVEL && level <= LAST_LEVEL)});
  return surveys;
}

}  // namespace game::content
