// Script functions that ask about quests and about what else waits for the player, and the story's windows.
#pragma once

#include "script/binding/native.h"

namespace game {

const NativeList& QuestNatives();
void RegisterQuestWindows();

}  // namespace game
