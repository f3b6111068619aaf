// UITapToContinueBtn gives its button the caption that asks for a tap.
#pragma once

#include "ui/ui_extensions.h"

namespace game {

class UITapToContinueBtn final : public Component {
 public:
  static constexpr const char* NAME = "tap_to_continue";
  static void Fields(auto&) {}

  void Start() override { UIExtensions::SetupContinueButton(Owner()); }
};

}  // namespace game
