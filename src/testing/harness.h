// Harness runs scenes for tests, on a clock that the test holds, and plays them as a person would: by tapping
// and reading.
//
//   Harness game;
//   game.AddInterface();
//   auto& window = MakeLayout("ui/shop");
//   game.Tap("green_btn");
//   EXPECT_EQ(game.Text("title"), "Thanks");
//
// Objects are named by path: from an active root, or else from the first active object with the path's first
// name.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace engine {

class Harness {
 public:
  Harness();
  ~Harness();

  Scenes scenes;

  // A camera for the interface and an event system, for tests without the game's own. Gives the camera's
  // object.
  SceneObject& AddInterface();

  // Runs frames of 1/60 s until so much time has passed; work on other threads is done before each.
  void Step(float seconds = FRAME);
  // False if it does not come true within the time.
  bool StepUntil(const std::function<bool()>& test, float seconds = 10);

  SceneObject* Find(std::string_view path) const;
  SceneObject& Get(std::string_view path) const;  // throws Error if there is no such one
  bool IsShown(std::string_view path) const;
  std::string Text(std::string_view path) const;  // of the first label on or below it

  // These actions take the frames that a real touch would take. A tap reaches whatever lies on top at that place.
  void Tap(std::string_view path);
  void Tap(Vec2 screen);
  void Drag(std::string_view from, std::string_view to);
  void Drag(Vec2 from, Vec2 to);
  void PressBack();
  void Hold(Vec2 screen, float seconds);
  Vec2 ScreenPoint(std::string_view path) const { return ScreenPoint(Get(path)); }
  static Vec2 ScreenPoint(const SceneObject& object);  // its middle

  void SavePicture(const std::string& file);  // what a player would see now, as PNG

  std::vector<LogEvent> log;  // errors and exceptions

  static constexpr float FRAME = 1 / 60.0f;

 private:
  Subscription listening;
};

}  // namespace engine
