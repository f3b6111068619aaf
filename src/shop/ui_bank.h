// The window in which coins are bought with money.
#pragma once

#include <functional>
#include <vector>

#include "records/analytics/window_kinds_enums.h"
#include "records/shared/shared.h"

namespace game {

class WindowClass;

class UIBank {
 public:
  using OnPurchase = std::function<void(const std::vector<ItemAmount>& rewards)>;

  // stub: the window. As long as there is no store, the player leaves it with nothing.
  static void Open(OnPurchase, const std::function<void()>& OnCancel, EnumWndType /*opened_from*/) {
    if (OnCancel) OnCancel();
  }
  static const WindowClass* ResolveType() { return nullptr; }  // stub: with or without the offerwall
  static bool IsShowingResult() { return false; }              // stub: the window that tells how a purchase went
};

}  // namespace game
