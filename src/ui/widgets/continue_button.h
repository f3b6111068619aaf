// The button "Tap to continue" of a window that has nothing else to press (the layout kit/continue_button).
#pragma once

#include <functional>
#include <string_view>
#include <utility>

#include "ui/ui_extensions.h"
#include "ui/windows/ui_window_base.h"

namespace game {

inline void MakeContinueButton(UIWindowBase& window, SceneObject& button, std::function<void()> on_tap) {
  UIExtensions::SetupContinueButton(button);
  window.MakeButton(button, std::move(on_tap));
}
inline void MakeContinueButton(UIWindowBase& window, std::string_view path, std::function<void()> on_tap) {
  MakeContinueButton(window, window.GetChild(path), std::move(on_tap));
}

}  // namespace game
