// Makes the cutscenes' windows and components known by their names.
#pragma once

namespace game {

void RegisterCutscenes();

}  // namespace game
