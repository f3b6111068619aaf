// Program runs the game in a window, or without a screen, drawing into memory.
//
//   ./play                                        a window
//   ./play --headless --seconds 5 --shot out.png  no screen; the last picture is saved
//   ./play --size 1600x900
//   ./play --save-layout                          windows without a layout write one when they close
#pragma once

#include <functional>
#include <string>

#include "engine/base/event.h"
#include "engine/drawing/picture.h"

namespace engine {

struct ProgramOptions {
  std::string title;
  std::string icon;  // the picture's file
  bool headless = false;
  bool is_in_step = false;  // without a screen as well, frames last as long as they do: somebody outside answers
  double seconds = 0;       // 0: until it is closed
  std::string shot;         // a PNG file for the last picture
  int width = 1334, height = 750;
  bool has_size = false;  // somebody has asked for this one

  // `Read` takes what it knows out of the arguments and leaves the rest to the caller. It answers false, with a word to
  // the player on the error stream, if one makes no sense.
  bool Read(int& argc, char** argv);
};

// Frames of headless and test runs are this long at most: the game's scripts may miss what happens in a
// longer one.
constexpr float LONGEST_FED_FRAME = 0.0498f;

// UNSEEN_FRAME is the length of every frame without a screen: nobody waits, and the next frame begins at once.
constexpr float UNSEEN_FRAME = 1.0f / 60;

// RunProgram builds the first scene, then runs until the program quits. The answer is the process's exit code.
int RunProgram(const ProgramOptions& options, const std::function<void()>& start);
// RunOnScreen and PlayFrames are the halves of RunProgram, for tools that make the scenes themselves. They answer
// whether all went well.
int RunOnScreen(const ProgramOptions& options, const std::function<bool()>& run);
bool PlayFrames(const ProgramOptions& options);  // of the running scenes, until they quit

void RequestQuit();
void CloseWindow();                             // what its cross does: the program ends, unless the game asks first
inline std::function<bool()> asks_before_quit;  // true if the game goes on for now: it will end by itself, or has asked
void SetTargetFrameRate(int frames_per_second);
inline Event<> OnLowMemory;                // the system runs short of it; only phones say so
void KeepScreenOn();                       // it would go dark while the player thinks
bool OpenWebPage(const std::string& url);  // in the player's browser; there is none without a window

// DrawPicture draws all cameras into memory. It is for tests and tools, and needs no window.
Picture DrawPicture();

}  // namespace engine
