/*
 * Registers the rollback component here and leaves the windows, with their table, to
 * RegisterStoryWindows.
 */
#include "world/cutscenes/register_cutscenes.h"

#include "engine/scene/component_class.h"
#include "world/cutscenes/cutscene_target_state.h"
#include "world/cutscenes/story_window.h"

namespace game {

void RegisterCutscenes() {
  ComponentClass::Register<IgnoreCutsceneStateRollback>();
  RegisterStoryWindows();
}

}  // namespace game
