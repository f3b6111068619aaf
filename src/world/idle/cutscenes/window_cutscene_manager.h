// WindowCutsceneManager plays one cutscene for a window: to its end, or for as long as the window's object lives.
#pragma once

#include <functional>
#include <memory>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class CutscenePlayer;
struct CutsceneProtoScene;

class WindowCutsceneManager {
 public:
  void Play(SceneObject& its_target, const CutsceneProtoScene& cutscene,
            std::function<void()> on_end);  // in place of another
  void Tick();
  bool IsPlaying() const { return player != nullptr; }

 private:
  void Stop();

  Ref<SceneObject> target;
  std::shared_ptr<CutscenePlayer> player;
  std::function<void()> on_complete;
  bool has_ended = false;
};

}  // namespace game
