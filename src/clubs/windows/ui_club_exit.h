// UIClubExit asks whether the player really wants to leave the club.
#pragma once

#include <functional>
#include <string>

#include "ui/windows/ui_window_base.h"

namespace game {

class UIClubExit final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIClubExit";

  static void Show(std::string message, std::function<void()> on_yes, std::function<void()> on_no);

  void Start() override;
  bool OnAndroidBack() override;
  void OnPressedYes() { Answer(on_yes); }
  void OnPressedNo() { Answer(on_no); }

 private:
  void Answer(const std::function<void()>& answer);

  std::string message;
  std::function<void()> on_yes, on_no;
};

}  // namespace game
