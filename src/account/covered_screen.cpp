#include "account/covered_screen.h"

#include "ui/loading/ui_long_loading_indicator.h"

namespace game {
namespace {

constexpr float PATIENCE = 30;  // seconds

Task<void> UncoverLater(const int* waits) {
  const int mine = *waits;
  co_await Seconds{PATIENCE};
  if (mine == *waits) CoveredScreen::Uncover();
}

}  // namespace

void CoveredScreen::Cover() {
  ++waits;
  UILongLoadingIndicator::Show(false).Forget();
  UncoverLater(&waits).Forget();
}

void CoveredScreen::Uncover() {
  ++waits;
  UILongLoadingIndicator::Close();
}

}  // namespace game
