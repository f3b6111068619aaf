// RegisterLivesAndLetters makes the windows known that the house needs beside the story.
#pragma once

namespace game {

void RegisterLivesAndLetters();

}  // namespace game
