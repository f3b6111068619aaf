// OpenNotice opens a window at once, for callers that go on to say what it tells and what follows it. When it can't be
// shown, a stand-in takes its place unseen and ends in the next frame, so that what follows still comes.
#pragma once

#include "ui/windows/ui_window_base.h"
#include "ui/windows/window_class.h"

namespace game {

UIWindowBase& OpenNotice(const WindowClass& type);

template <class Window>
Window& OpenNotice() {
  return static_cast<Window&>(OpenNotice(WindowClass::Of<Window>()));
}

}  // namespace game
