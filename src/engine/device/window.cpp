#include "engine/device/window.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <cstdio>
#include <string>
#include <string_view>

#include "engine/device/preferences.h"

namespace engine {
namespace {

constexpr const char* PLACE = "WINDOW";

struct WindowPlace {
  SDL_Rect free{};          // where it stood, frame included, when it last left some of the screen to others
  std::uint32_t fills = 0;  // SDL's flag for the whole screen, or for all that panels leave of it
};

WindowPlace ReadPlace() {
  WindowPlace place;
  SDL_Rect& free = place.free;
  const std::string text = Preferences::Get().GetString(PLACE);
  std::sscanf(text.c_str(), "%5d %5d %5d %5d %u", &free.x, &free.y, &free.w, &free.h, &place.fills);
  place.fills &= SDL_WINDOW_FULLSCREEN_DESKTOP | SDL_WINDOW_MAXIMIZED;
  return place;
}

// FirstPlace has the size that the game is drawn for: less on a small screen, and more on one where it would be tiny.
SDL_Rect FirstPlace(const ProgramOptions& options) {
  SDL_Rect room{0, 0, options.width, options.height};
  SDL_GetDisplayUsableBounds(0, &room);
  const float wide = float(room.w) / float(options.width), high = float(room.h) / float(options.height);
  const float scale = options.has_size ? 1 : std::min({std::max(1.0f, high / 2), wide * 0.9f, high * 0.9f});
  const int width = int(float(options.width) * scale), height = int(float(options.height) * scale);
  return {room.x + (room.w - width) / 2, room.y + (room.h - height) / 2, width, height};
}

// OnScreen brings back what would lie outside: the screen may be another one since. A window that is larger than its
// screen gets the size of a first one, which leaves room for the title above it.
SDL_Rect OnScreen(SDL_Rect place, const ProgramOptions& options) {
  SDL_Rect room;
  if (SDL_GetDisplayUsableBounds(std::max(SDL_GetRectDisplayIndex(&place), 0), &room) != 0) return place;
  if (place.w > room.w || place.h > room.h) return FirstPlace(options);
  place.x = std::clamp(place.x, room.x, room.x + room.w - place.w);
  place.y = std::clamp(place.y, room.y, room.y + room.h - place.h);
  return place;
}

// IsUnseen is true for drivers whose window nobody would see: some are there for machines without a screen.
bool IsUnseen(const char* driver) {
  return !driver || std::string_view(driver) == "offscreen" || std::string_view(driver) == "dummy";
}

void SetIcon(SDL_Window* window, const std::string& file) {
  SDL_Surface* const icon = file.empty() ? nullptr : IMG_Load(file.c_str());
  if (icon) SDL_SetWindowIcon(window, icon);
  SDL_FreeSurface(icon);
}

}  // namespace

Window OpenWindow(const ProgramOptions& options) {
  SDL_SetHint(SDL_HINT_APP_NAME, options.title.c_str());
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
  SDL_Window* window = nullptr;
  if (SDL_Init(SDL_INIT_VIDEO) == 0 && !IsUnseen(SDL_GetCurrentVideoDriver())) {
    const WindowPlace last = options.has_size ? WindowPlace() : ReadPlace();
    const SDL_Rect place = last.free.w > 0 ? OnScreen(last.free, options) : FirstPlace(options);
    window = SDL_CreateWindow(options.title.c_str(), place.x, place.y, place.w, place.h,
                              SDL_WINDOW_RESIZABLE | (last.fills & SDL_WINDOW_FULLSCREEN_DESKTOP));
    // A window that is created maximised is closed at once by some Wayland desktops.
    if (window && last.fills & SDL_WINDOW_MAXIMIZED) SDL_MaximizeWindow(window);
  }
  if (!window) {
    std::fprintf(stderr, "There is no screen to open a window on. To run without one, add --headless.\n");
  } else {
    SDL_SetWindowMinimumSize(window, 480, 270);
    SetIcon(window, options.icon);
  }
  return Window(window, SDL_DestroyWindow);
}

void ToggleFullScreen(SDL_Window* window) {
  const bool is_full = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
  SDL_SetWindowFullscreen(window, is_full ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void RememberPlace(SDL_Window* window) {
  const std::uint32_t flags = SDL_GetWindowFlags(window);
  if (flags & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED)) return;
  SDL_Rect now{}, room{};
  int top = 0, left = 0, bottom = 0, right = 0;
  SDL_GetWindowPosition(window, &now.x, &now.y);
  SDL_GetWindowSize(window, &now.w, &now.h);
  SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
  SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &room);

  WindowPlace place = ReadPlace();
  // Some window managers tell late that they have maximised a window, or forget it when they have minimised it.
  const bool fills_room = now.w >= room.w && now.h + top + bottom >= room.h;
  if (flags & SDL_WINDOW_FULLSCREEN)
    place.fills = SDL_WINDOW_FULLSCREEN_DESKTOP;
  else if (fills_room || flags & SDL_WINDOW_MAXIMIZED)
    place.fills = SDL_WINDOW_MAXIMIZED;
  else
    place = {.free = {now.x - left, now.y - top, now.w, now.h}};
  char text[64];
  const SDL_Rect& free = place.free;
  std::snprintf(text, sizeof text, "%d %d %d %d %u", free.x, free.y, free.w, free.h, place.fills);
  Preferences::Get().SetString(PLACE, text);
}

}  // namespace engine
