// Scenes holds every scene object and runs the frame. This is the one order that everything relies on:
//
//    1  clocks; the input of this frame is fixed
//    2  fixed steps, for components that have started
//    3  starts, in attach order
//    4  updates, in attach order: the game root comes first
//    5  tweens
//    6  tasks and routines that wait for a frame, a time or a condition
//    7  animators, clip players and particles, then the events that animations fired
//    8  late updates
//    9  canvases and renderers bring themselves up to date; the cameras draw
//   10  routines that wait for the end of the frame
//   11  destruction of what was destroyed since the last frame's end
//
// A start queued while starts run is run in the same pass; who joins any other step during its pass is served
// from the next frame on. A hook that throws is reported through log events (log.h) and the pass goes on with
// the next one.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/clock.h"
#include "engine/base/event.h"
#include "engine/scene/scene_object.h"

namespace engine {

class Scene {
 public:
  explicit Scene(std::string name) : name_(std::move(name)) {}
  const std::string& Name() const { return name_; }
  const std::vector<std::unique_ptr<SceneObject>>& Roots() const { return roots_; }

 private:
  friend class SceneObject;
  friend class Scenes;
  std::string name_;
  std::vector<std::unique_ptr<SceneObject>> roots_;
};

class Scenes {
 public:
  Scenes();
  ~Scenes();
  // `Get` gives the running Scenes; there is one at a time.
  static Scenes& Get();

  Clock clock;

  // Step plays one frame of so many real seconds, all steps but drawing, which `draw` does when set. No frame lasts 0:
  // some callers count frame times up to a limit.
  void Step(float seconds);
  std::function<void()> draw;
  void SetTimeScale(float scale);  // sets the fixed step to 0.02 s x scale

  const std::vector<std::unique_ptr<Scene>>& All() const { return scenes_; }
  Scene& Active() const { return *active_; }
  void SetActive(Scene& scene) { active_ = &scene; }
  Scene& Create(std::string name);
  Scene* FindScene(std::string_view name) const;
  void Move(SceneObject& root, Scene& scene);
  void SurviveSceneLoads(SceneObject& root);
  void Unload(Scene& scene);  // destroys its objects

  // `Find` gives an active object by name, or by path from a root that is active; the rest of the path finds hidden
  // ones too.
  SceneObject* Find(std::string_view path) const;
  template <class T>
  void Collect(std::vector<T*>& into, Search search = Search::ActiveOnly) const {
    for (const auto& scene : scenes_)
      for (const auto& root : scene->Roots()) root->template CollectInChildren<T>(into, search);
  }

  void Pause(bool paused);
  void Quit();  // runs the quit hooks; whoever runs the frames stops when HasQuit
  bool HasQuit() const { return has_quit_; }

 private:
  friend class Component;
  friend class SceneObject;
  struct Work;  // queues and lists of each step

  void RunFixedSteps();
  void RunStarts();
  void DestroyWhatLeft();

  std::vector<std::unique_ptr<Scene>> scenes_;
  Scene* active_ = nullptr;
  Scene* lasting_ = nullptr;  // of objects that survive scene loads
  std::unique_ptr<Work> work_;
  bool has_quit_ = false;
};

}  // namespace engine
