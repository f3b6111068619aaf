// UIStandaloneFText is a line of information in a bubble at an element of a window. It goes by itself.
#pragma once

#include <cstdint>
#include <string>

#include "ui/windows/ui_window_base.h"

namespace game {

class UIStandaloneFText final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIStandaloneFText";

  // ShowAt shows the text on the layer of the element's window; outside of one nothing is shown.
  static void ShowAt(SceneObject& target, std::string text, bool block_input, std::int32_t lifetime_ms,
                     float text_width, Vec3 offset);

  void Start() override;
  bool OnAndroidBack() override { return false; }  // it is nothing to leave

  std::int32_t lifetime_ms = 0;
  std::string message;
  Ref<SceneObject> target_transform;
  float text_width = 0;  // in the layout's units
  Vec3 offset;           // in the world

 private:
  Task<void> CloseAfterLifetime();
};

}  // namespace game
