// The window in which coins are bought with money.
#pragma once

#include <functional>
#include <vector>

#include "records/analytics/window_kinds_enums.h"
#include "records/shared/shared.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class Offer;
class WindowClass;

class UIBank {
 public:
  using OnPurchase = std::function<void(const std::vector<ItemAmount>& rewards)>;

  // stub: the window. As long as there is no store, the player leaves it with nothing.
  static void Open(OnPurchase, const std::function<void()>& OnCancel, EnumWndType /*opened_from*/) {
    if (OnCancel) OnCancel();
  }
  static bool IsShowingResult() { return false; }  // stub: the window that tells how a purchase went
  static void Show(OnPurchase on_success, const std::function<void()>& on_cancel) {
    Open(std::move(on_success), on_cancel, EnumWndType::None);
  }
  static const WindowClass* ResolveType() { return nullptr; }  // stub: with or without the offerwall
};

class UIBaseBank : public UIWindowBase {  // stub: what the banks share
 public:
  void RemindAboutActiveSpecialOffer() {}  // stub: when it closes

  UIBank::OnPurchase OnPurchaseFlowSuccess;
  std::function<void()> OnPurchaseFlowCancel;
  std::vector<const Offer*> priority_offers;
};

class UIBillingResultBase : public UIWindowBase {};  // stub: tells how a purchase went

class UIGoldenTreeDaily final : public UIWindowBase {  // stub: the day's fruit of a bought tree
 public:
  static constexpr const char* kName = "UIGoldenTreeDaily";
};

}  // namespace game
