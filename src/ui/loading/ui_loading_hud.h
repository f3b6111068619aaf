// UILoadingHud is a window that covers the screen while something loads behind it. Work that would make the picture
// stutter waits until it is fully open.
#pragma once

#include <functional>
#include <string>

#include "ui/windows/ui_window_base.h"

namespace game {

class UILoadingHud : public UIWindowBase {
 public:
  // The animation tells when it begins to open, is fully open, or closes.
  void OnCreated() override;
  virtual void OnEvent(const std::string& event_name);

  bool is_fully_opened = false;
  std::function<void()> on_event_open;  // each once
  std::function<void()> on_event_close;
};

}  // namespace game
