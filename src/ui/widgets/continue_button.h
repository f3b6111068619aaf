// The button "Tap to continue" of a window that has nothing else to press (the layout kit/continue_button).
#pragma once

#include <functional>
#include <utility>

#include "ui/place.h"
#include "ui/ui_extensions.h"

namespace game {

inline void MakeContinueButton(Place button, std::function<void()> on_tap) {
  UIExtensions::SetupContinueButton(button);
  button.OnPress(std::move(on_tap));
}

}  // namespace game
