/*
 * The static flag show tells whether an indicator is wanted: Show sets it and opens the window
 * after a short delay, while Close and OnClose clear it.
 */
#include "ui/loading/ui_long_loading_indicator.h"

#include <utility>

#include "ui/ui.h"

namespace game {

Task<void> UILongLoadingIndicator::Show(bool with_tint) {
  if (std::exchange(show, true)) co_return;
  co_await Seconds{0.1f};
  // A wait that ends within the 0.1 seconds opens nothing.
  if (!show || UI::Exists<UILongLoadingIndicator>(UI::Loading | UI::Open)) co_return;
  const auto& type = WindowClass::Named(with_tint ? "UILongLoadingIndicatorWithTint" : "UILongLoadingIndicatorNoTint");
  const auto init = [](UILongLoadingIndicator& window) {
    // If the flag was cleared while the window was loading, the window goes as soon as it is set
    // up.
    if (!show) window.CloseSelfImmediately();
  };
  auto opening = UI::OpenAsync<UILongLoadingIndicator>(type, {.init = init});
  co_await opening.ToItsEnd();
}

void UILongLoadingIndicator::Close() {
  show = false;
  UI::Close<UILongLoadingIndicator>({.state_mask = UI::Loading | UI::Open});
}

void UILongLoadingIndicator::Start() {
  if (!row->has_tint) Part("background_tap").Show();
}

// OnClose lets the next wait open a new indicator, whoever has closed this one.
void UILongLoadingIndicator::OnClose() {
  show = false;
  UIWindowBase::OnClose();
}

}  // namespace game
