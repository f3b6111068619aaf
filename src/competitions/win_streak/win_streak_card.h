// WinStreakCard shows after a won level how far the streak has come, and leads to its window.
#pragma once

#include "ui/place.h"

namespace game {

class M3GameSession;
class UIWindowBase;

struct WinStreakCard {
  static void Show(UIWindowBase& victory, const M3GameSession& session);  // nothing without a streak
  static void Release(Place card);  // the sheep goes back to the asset pool with the window
};

}  // namespace game
