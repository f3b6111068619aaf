// UILocationBackgroundImageImpl shows a still picture behind a camera shot: a sprite, or a layout with a canvas.
#pragma once

#include <string>

#include "ui/windows/ui_window_base.h"

namespace engine {
class Image;
}

namespace game {

class UILocationBackgroundImageImpl final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UILocationBackgroundImageImpl";

  void Start() override;

  std::string image_prefab;  // one that is missing shows nothing

 private:
  void SetupCanvasBackground(Image& image, SceneObject& instance);
  void SetupSpriteBackground(Image& image, SceneObject& instance);
};

}  // namespace game
