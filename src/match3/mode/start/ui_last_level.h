// Tells the player who has played every level that more will come.
#pragma once

#include <functional>

#include "ui/windows/ui_window_base.h"

namespace game {

class UILastLevel final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UILastLevel";
  static void Open(std::function<void()> on_close);

  void Start() override;
  bool OnAndroidBack() override;

 private:
  void OnPlay();  // the champions have levels of their own
};

}  // namespace game
