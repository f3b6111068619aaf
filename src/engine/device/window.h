// The window in which the player sees the game. It opens as it was left: where it stood and as large as it was, or over
// the whole screen. The first one is a plain window, as desktop programs open it.
#pragma once

#include <memory>

#include "engine/device/program.h"

struct SDL_Window;

namespace engine {

using Window = std::unique_ptr<SDL_Window, void (*)(SDL_Window*)>;

// OpenWindow gives none, with a word to the player, if there is no screen.
Window OpenWindow(const ProgramOptions& options);
void ToggleFullScreen(SDL_Window* window);
void RememberPlace(SDL_Window* window);  // for the next start

}  // namespace engine
