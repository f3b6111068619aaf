// NeedsOpener knows which windows scripts can't open by name alone: those that show what only their openers have, an
// event, a level or a reward. Each feature says once which of its own do.
#pragma once

#include "ui/windows/window_class.h"

namespace game {

class NeedsOpener {
 public:
  template <class... Windows>
  static void Add() {  // with their rows, and the classes derived from them
    (Add(WindowClass::Of<Windows>()), ...);
  }
  static bool Has(const WindowClass& type);

 private:
  static void Add(const WindowClass& type);
};

}  // namespace game
