// UIMailFollowingLink shows a letter that invites the player to follow a link. However it closes, the letter is read.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "ui/windows/ui_window_base.h"

namespace game {

class ILetter;

class UIMailFollowingLink final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIMailFollowingLink";

  static void Open(std::shared_ptr<ILetter> letter, std::function<void()> on_close);

  void Start() override;
  void OnClose() override;
  bool OnAndroidBack() override;

 private:
  void Join();
  void Refuse();
  void Report(std::string action) const;

  std::shared_ptr<ILetter> letter;
};

}  // namespace game
