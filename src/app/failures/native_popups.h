// NativePopups ask the player something when the game itself may be out of order. They need nothing but the engine: no
// window manager, no time that passes, no input lock.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

class NativePopups {
 public:
  struct Btn {
    std::string text;
    std::function<void()> action;
    bool closes_dialog;  // or it comes back once the support's dialog, which the action opens, is closed

    void Press() const {
      if (action) action();
    }
  };

  static void ShowMessage(std::string title, std::string message, Btn ok, std::function<void()> on_dismiss);
  static void ShowChoice(std::string title, std::string message, Btn yes, Btn no, std::function<void()> on_dismiss);

 private:
  struct Popup;
  static void Show(const std::shared_ptr<const Popup>& popup);
  static void Answer(const std::shared_ptr<const Popup>& popup, const Btn& button);
  static void TryInsist(const std::shared_ptr<const Popup>& popup, const Btn& button);
  static Task<void> RepeatAsync(std::shared_ptr<const Popup> popup);
};

}  // namespace game
