// Windows of special offers that others look for.
#pragma once

#include "ui/windows/ui_window_base.h"

namespace game {

class UIGoldenTreeDaily final : public UIWindowBase {  // stub: the day's fruit of a bought tree
 public:
  static constexpr const char* kName = "UIGoldenTreeDaily";
};

class UITreasuryBase : public UIWindowBase {
 public:
  void OnSuccessfulPurchase() {}  // stub: its plates move on
};

class UIBlackFriday21 : public UIWindowBase {
 public:
  void OnSuccessfulPurchase() {}  // stub: shows its goods anew
};

}  // namespace game
