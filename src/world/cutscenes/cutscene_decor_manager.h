// What cutscenes have left in place.
#pragma once

namespace game {

class CutsceneDecorManager {};  // stub: kept in the save

}  // namespace game
