// The letter that follows the last chapter.
#pragma once

#include "ui/windows/ui_window_base.h"

namespace game {

class UIQuestToBeContinued final : public UIConfigurableBase {  // with a ConfLetterContent
 public:
  static constexpr const char* NAME = "UIQuestToBeContinued";

  void Start() override;
  bool OnAndroidBack() override;
  void OnRelease() override;
};

}  // namespace game
