// UIIDFATracking explains what the device is about to ask: whether advertisements may be chosen by what the player
// likes.
#pragma once

#include <functional>

#include "ui/windows/ui_window_base.h"

namespace game {

class UIIDFATracking final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIIDFATracking";

  static void Show(std::function<void(bool accepted)> on_closed);

  void Start() override;
  void OnClose() override;
  void OnBackgroundClick() override {}

  std::function<void(bool accepted)> on_closed;

 private:
  void Answer(bool accepted);

  bool dialog_accepted = true;  // also when it is closed without an answer
};

}  // namespace game
