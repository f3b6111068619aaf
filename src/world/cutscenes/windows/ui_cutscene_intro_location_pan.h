// UICutsceneIntroLocationPan fills the screen with a picture of a location that glides by as the cutscene's clock runs.
#pragma once

#include "engine/base/task.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIIntroLocationPanAnimation;

class UICutsceneIntroLocationPan final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UICutsceneIntroLocationPan";

  void OnCreated() override;
  void Start() override;
  void OnBackgroundClick() override;
  bool OnAndroidBack() override;

  Ref<UIIntroLocationPanAnimation> pan;
  bool auto_skip = false;  // it runs by a clock of its own, and closes
  bool debug_closeable = false;

 private:
  Task<void> AutoPan();
};

}  // namespace game
