#include "engine/device/program.h"

#include <SDL.h>
#include <malloc.h>

#include <algorithm>
#include <charconv>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/task.h"
#include "engine/content/stand_in.h"
#include "engine/device/audio.h"
#include "engine/device/clipboard.h"
#include "engine/device/device.h"
#include "engine/device/screen.h"
#include "engine/device/speakers.h"
#include "engine/device/stage.h"
#include "engine/device/window.h"
#include "engine/drawing/redrawing.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"

namespace engine {
namespace {

int frame_rate = 60;
std::string shot;  // the file for the last picture, until it is taken
bool has_lost_shot = false;
bool is_minimised = false;
volatile std::sig_atomic_t is_told_to_end = 0;  // by the system: the game ends as if it was closed, and saves

bool ReadSize(const char* text, int& width, int& height) {
  return std::sscanf(text, "%dx%d", &width, &height) == 2 && width >= 64 && height >= 64 && width <= 8192 &&
         height <= 8192;
}

bool ReadSeconds(const char* text, double& seconds) {
  const auto [rest, error] = std::from_chars(text, text + std::strlen(text), seconds);
  return error == std::errc() && *rest == 0 && seconds > 0 && seconds < 1e6;
}

// The window system counts from the top left.
Vec2 FromBottomLeft(int x, int y) {
  return {float(x) + 0.5f, float(Screen::Get().Height() - y) - 0.5f};
}

// Fingers are numbered from 0, whatever the system calls them.
int FingerNumber(SDL_FingerID id, bool leaves) {
  static std::vector<std::optional<SDL_FingerID>> fingers;
  auto place = std::find(fingers.begin(), fingers.end(), id);
  if (place == fingers.end()) place = std::find(fingers.begin(), fingers.end(), std::nullopt);
  if (place == fingers.end()) place = fingers.insert(place, id);
  *place = leaves ? std::nullopt : std::optional(id);
  return int(place - fingers.begin());
}

Vec2 TouchPoint(const SDL_TouchFingerEvent& finger) {
  const Screen& screen = Screen::Get();
  return {finger.x * float(screen.Width()), (1 - finger.y) * float(screen.Height())};
}

void TakeKey(const SDL_KeyboardEvent& event) {
  const SDL_Keycode key = event.keysym.sym;
  const unsigned modifiers = event.keysym.mod;
  if (key == SDLK_v && modifiers & (KMOD_CTRL | KMOD_GUI)) return Input::Get().TypeText(ClipboardText());
  if (key == SDLK_F11 || (key == SDLK_RETURN && modifiers & KMOD_ALT)) {
    SDL_Window* const window = SDL_GetWindowFromID(event.windowID);
    if (window && !event.repeat) ToggleFullScreen(window);
    return;
  }
  if (key == SDLK_b && modifiers & KMOD_LSHIFT && modifiers & KMOD_LALT) return Input::Get().PressKey(Key::Report);
  constexpr std::pair<SDL_Keycode, Key> KEYS[] = {
      {SDLK_ESCAPE, Key::Back},     {SDLK_AC_BACK, Key::Back},  {SDLK_RETURN, Key::Enter}, {SDLK_KP_ENTER, Key::Enter},
      {SDLK_BACKSPACE, Key::Erase}, {SDLK_DELETE, Key::Delete}, {SDLK_LEFT, Key::Left},    {SDLK_RIGHT, Key::Right},
      {SDLK_UP, Key::Up},           {SDLK_DOWN, Key::Down},     {SDLK_HOME, Key::Home},    {SDLK_END, Key::End},
      {SDLK_TAB, Key::Tab}};
  for (const auto& [code, meaning] : KEYS)
    if (code == key) Input::Get().PressKey(meaning);
}

// A window also counts as restored when it is no longer maximised: the player was there all the time.
void Leave(bool away) {
  if (std::exchange(is_minimised, away) == away) return;
  Speakers::SetAway(away);
  Scenes::Get().Pause(away);
}

void TakeWindowEvent(const SDL_WindowEvent& event) {
  if (SDL_Window* const window = SDL_GetWindowFromID(event.windowID)) RememberPlace(window);
  switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      Device::Get().Resize(event.data1, event.data2);
      Screen::Get().Resize(event.data1, event.data2);
      break;
    case SDL_WINDOWEVENT_EXPOSED: Device::Get().PresentAgain(); break;
    case SDL_WINDOWEVENT_MINIMIZED: Leave(true); break;
    case SDL_WINDOWEVENT_RESTORED: Leave(false); break;
  }
}

void TakeEvent(const SDL_Event& event) {
  Input& input = Input::Get();
  const auto button = [&] {
    return event.button.button == SDL_BUTTON_LEFT ? 0 : event.button.button == SDL_BUTTON_RIGHT ? 1 : 2;
  };
  switch (event.type) {
    case SDL_QUIT: CloseWindow(); break;
    case SDL_APP_LOWMEMORY: OnLowMemory(); break;
    case SDL_WINDOWEVENT: TakeWindowEvent(event.window); break;
    case SDL_MOUSEMOTION: input.MovePointer(FromBottomLeft(event.motion.x, event.motion.y)); break;
    case SDL_MOUSEBUTTONDOWN:
      input.MovePointer(FromBottomLeft(event.button.x, event.button.y));
      input.PressButton(button());
      break;
    case SDL_MOUSEBUTTONUP:
      input.MovePointer(FromBottomLeft(event.button.x, event.button.y));
      input.ReleaseButton(button());
      break;
    case SDL_MOUSEWHEEL: input.TurnWheel({event.wheel.preciseX, event.wheel.preciseY}); break;
    case SDL_FINGERDOWN:
      input.BeginTouch(FingerNumber(event.tfinger.fingerId, false), TouchPoint(event.tfinger));
      break;
    case SDL_FINGERMOTION:
      input.MoveTouch(FingerNumber(event.tfinger.fingerId, false), TouchPoint(event.tfinger));
      break;
    case SDL_FINGERUP: input.EndTouch(FingerNumber(event.tfinger.fingerId, true), TouchPoint(event.tfinger)); break;
    case SDL_KEYDOWN: TakeKey(event.key); break;
    case SDL_TEXTEDITING: input.Compose(event.edit.text); break;
    case SDL_TEXTINPUT: input.TypeText(event.text.text); break;
  }
}

// GiveFreedPicturesBack has memory of a picture's size returned to the system when it is freed. By default the
// allocator soon keeps it, in pieces between whatever else it holds: a third of the program's memory.
void GiveFreedPicturesBack() {
#ifdef M_MMAP_THRESHOLD
  mallopt(M_MMAP_THRESHOLD, 64 << 10);
#endif
}

// The picture is taken before the game ends, for then there is nothing left to see.
void TakeShot() {
  const std::string file = std::exchange(shot, "");
  if (file.empty() || DrawPicture().SavePng(file)) return;
  std::fprintf(stderr, "The picture can't be written to %s\n", file.c_str());
  has_lost_shot = true;
}

// Pace waits until the next frame is due and says how long the last one took.
class Pace {
 public:
  float Next() {
    const double due = last_ + 1.0 / frame_rate;
    if (const double rest = due - Now(); rest > 0.001) SDL_Delay(std::uint32_t(rest * 1000));
    const double now = Now();
    const float taken = float(now - std::exchange(last_, now));
    constexpr float WEIGHT = 0.1f;
    usual_ += (std::min(taken, LONGEST_FED_FRAME) - usual_) * WEIGHT;
    return taken;
  }
  // A single long frame is a picture that stands still, as when a window is made. What moves goes on from there, or a
  // fade that begins in that frame would lose its beginning.
  float Longest() const { return std::min(1.5f * usual_, LONGEST_FED_FRAME); }

 private:
  static double Now() { return double(SDL_GetPerformanceCounter()) / double(SDL_GetPerformanceFrequency()); }
  double last_ = Now();
  float usual_ = 1.0f / 60;
};

}  // namespace

bool ProgramOptions::Read(int& argc, char** argv) {
  int kept = 1;
  for (int i = 1; i < argc; ++i) {
    const std::string_view name = argv[i];
    const bool takes_value = name == "--seconds" || name == "--shot" || name == "--size";
    const char* value = i + 1 < argc ? argv[i + 1] : nullptr;
    if (takes_value) ++i;
    bool is_good = !takes_value || value;
    if (name == "--headless")
      headless = true;
    else if (name == "--save-layout")
      SetSavesLayouts(true);
    else if (is_good && name == "--seconds")
      is_good = ReadSeconds(value, seconds);
    else if (is_good && name == "--size")
      is_good = has_size = ReadSize(value, width, height);
    else if (is_good && name == "--shot")
      shot = value;
    else if (!takes_value)
      argv[kept++] = argv[i];
    if (!is_good) {
      std::fprintf(stderr, "%s needs %s\n", argv[i - (value != nullptr)],
                   name == "--seconds" ? "a number of seconds"
                   : name == "--size"  ? "a size like 1334x750"
                                       : "a file name");
      return false;
    }
  }
  argc = kept;
  if (headless && seconds == 0) seconds = 1;
  return true;
}

bool PlayFrames(const ProgramOptions& options) {
  Scenes& scenes = Scenes::Get();
  scenes.clock.longest_frame = LONGEST_FED_FRAME;
  redraws_on_workers = !options.headless;
  if (!options.headless)
    scenes.draw = [] {
      if (is_minimised) return;
      Stage::Get().Draw();
      Device::Get().Present();
    };
  shot = options.shot;
  const double end = scenes.clock.unscaled_time + options.seconds;
  Pace pace;
  while (!scenes.HasQuit() && !is_told_to_end && (options.seconds == 0 || scenes.clock.unscaled_time < end)) {
    for (SDL_Event event; SDL_WasInit(SDL_INIT_VIDEO) && SDL_PollEvent(&event);) TakeEvent(event);
    Speakers::KeepOn();
    Input::Get().NextFrame(scenes.clock.unscaled_delta);
    if (!options.headless || options.is_in_step) {
      const float taken = pace.Next();
      scenes.clock.longest_frame = pace.Longest();
      scenes.Step(taken);
    } else {
      FinishWorkers();
      scenes.Step(UNSEEN_FRAME);
    }
  }
  TakeShot();
  scenes.Quit();
  return !has_lost_shot;
}

int RunProgram(const ProgramOptions& options, const std::function<void()>& start) {
  return RunOnScreen(options, [&] {
    Scenes scenes;
    start();
    return PlayFrames(options);
  });
}

int RunOnScreen(const ProgramOptions& options, const std::function<bool()>& run) {
  GiveFreedPicturesBack();
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, [](int) { is_told_to_end = 1; });
  Window window(nullptr, SDL_DestroyWindow);
  if (!options.headless && !(window = OpenWindow(options))) return 1;
  int width = options.width, height = options.height;
  if (window) SDL_GetWindowSize(window.get(), &width, &height);
  std::unique_ptr<Device> device = window ? Device::OnGraphicsCard(window.get()) : nullptr;
  if (!device) device = Device::InMemory(width, height, window.get());
  Device::Set(std::move(device));
  Screen::Get().Resize(width, height);
  if (window) TurnOnSpeakers();
  bool went_well = false;
  try {
    went_well = run();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "The game can't start: %s\n", error.what());
  }
  TurnOffSpeakers();
  Device::Set(nullptr);
  window.reset();
  SDL_Quit();
  return went_well ? 0 : 1;
}

void RequestQuit() {
  TakeShot();
  Scenes::Get().Quit();
}

void CloseWindow() {
  if (!asks_before_quit || !asks_before_quit()) RequestQuit();
}

void SetTargetFrameRate(int frames_per_second) {
  frame_rate = std::clamp(frames_per_second, 10, 240);
}

void KeepScreenOn() {
  if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_DisableScreenSaver();
}

bool OpenWebPage(const std::string& url) {
  const bool is_web = url.starts_with("https://") || url.starts_with("http://");
  return is_web && SDL_WasInit(SDL_INIT_VIDEO) && SDL_OpenURL(url.c_str()) == 0;
}

Picture DrawPicture() {
  Stage::Get().Draw();
  return Device::Get().Read(nullptr);
}

}  // namespace engine
