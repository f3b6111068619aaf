#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

// SurveyScripts says when the player is asked for an opinion.
Module SurveyScripts() {
  constexpr int kFirstLevel = 44, kLastLevel = 46;  // soon after the story's end
  const Var level("level");
  Module surveys("surveys");
  surveys.Function(
      "story_is_fresh", {},
      {Set(level, Call("PlayerInfoGetCurrentM3Level")), Return(level >= kFirstLevel && level <= kLastLevel)});
  return surveys;
}

}  // namespace game::content
