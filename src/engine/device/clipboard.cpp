/*
 * Reads and writes the clipboard through SDL while its video part runs, otherwise own_text. The
 * choice is made anew at each call, and neither text is carried over.
 */
#include "engine/device/clipboard.h"

#include <SDL.h>

#include <memory>

namespace engine {
namespace {

std::string own_text;
bool HasWindowSystem() {
  return SDL_WasInit(SDL_INIT_VIDEO) != 0;
}

}  // namespace

std::string ClipboardText() {
  if (!HasWindowSystem()) return own_text;
  const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

void SetClipboardText(const std::string& text) {
  if (HasWindowSystem())
    SDL_SetClipboardText(text.c_str());
  else
    own_text = text;
}

}  // namespace engine
