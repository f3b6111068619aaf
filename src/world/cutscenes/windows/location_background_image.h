// LocationBackgroundImage keeps a picture behind the scene for as long as a camera node that names one plays.
#pragma once

#include <functional>
#include <string>

#include "world/cutscenes/model/cutscene_scene.h"

namespace game {

class UILocationBackgroundImageImpl;

class LocationBackgroundImage {
 public:
  void Init(const CutsceneScene& scene, std::function<bool(const CutsceneCamera&)> is_play_time);
  void Tick();
  void Display(const std::string& image_prefab);
  void Remove();

 private:
  std::span<const CutsceneCamera> clips;
  std::function<bool(const CutsceneCamera&)> IsPlayTime;
  Ref<UILocationBackgroundImageImpl> impl;
};

}  // namespace game
