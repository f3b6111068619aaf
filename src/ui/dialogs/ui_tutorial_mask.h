// UITutorialMask dims the screen but for one shape, whose place its layout says.
#pragma once

#include <string>

#include "ui/windows/ui_window_base.h"

namespace game {

class UITutorialMask final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UITutorialMask";

  // Focus lies on the layout's root.
  struct Focus final : Component {
    static constexpr const char* NAME = "tutorial_mask";
    static void Fields(auto& field) {
      field("object_name", &Focus::object_name);
      field("position", &Focus::position);
      field("scale", &Focus::scale);
    }
    std::string object_name;
    Vec3 position;  // in the world
    Vec3 scale = Vec3::One();
  };

  void Start() override;
};

}  // namespace game
