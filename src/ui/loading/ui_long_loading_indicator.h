// UILongLoadingIndicator covers the screen while something is under way that takes longer than a moment. One serves all
// that overlap.
#pragma once

#include "engine/base/task.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UILongLoadingIndicator final : public UIWindowBase {
 public:
  struct Row {
    bool has_tint;
  };

  static Task<void> Show(bool with_tint);  // ends when it is open, or no longer needed
  static void Close();

  void Start() override;
  void OnBackgroundClick() override {}
  void OnClose() override;

  const Row* row = nullptr;

 private:
  inline static bool show = false;
};

}  // namespace game
