/*
 * Locks input until the regatta's next rating update, then closes, calling on_synced only if the
 * update succeeded.
 */
#include "competitions/regatta/windows/ui_regatta_sync_spinner.h"

#include "competitions/regatta/regatta.h"

namespace game {

void UIRegattaSyncSpinner::Init(Regatta& regatta, std::function<void()> its_on_synced) {
  on_synced = std::move(its_on_synced);
  if (!regatta.is_in_sync) return OnRatingUpdated(true);  // it has ended while the window opened
  lock.emplace();
  waiting = regatta.OnRatingUpdated.Subscribe([this](const RegattaRating&, bool success) { OnRatingUpdated(success); });
}

void UIRegattaSyncSpinner::OnRatingUpdated(bool success) {
  // Leaves first, so that a further update cannot call on_synced a second time.
  waiting.Leave();
  if (success) on_synced();
  CloseSelf();
}

void UIRegattaSyncSpinner::OnClose() {
  lock.reset();
  UISpinnerBase::OnClose();
}

}  // namespace game
