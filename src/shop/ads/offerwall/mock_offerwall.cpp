/*
 * Plays an offerwall that fails each time it is shown, and a reward that falls due at a stored
 * time. Initialize reads the stored entry into pending, and the watch then waits for it to fall
 * due, reports it and goes on waiting for whatever is put in pending next.
 */
#include "shop/ads/offerwall/mock_offerwall.h"

#include <utility>

#include "common/g.h"
#include "engine/base/data.h"
#include "engine/base/error.h"
#include "engine/base/numbers.h"
#include "engine/device/preferences.h"

namespace game {

void MockOfferwallSDK::DisplayAd(const std::string&, AdSDKImpressionDelegate on_end) {
  shows.Run(FailLater(std::move(on_end)));
}

Task<void> MockOfferwallSDK::FailLater(AdSDKImpressionDelegate on_end) {
  co_await Seconds{1};
  if (simulate_display_error)
    on_end({AdSDKResult::Status::Error, 2989, "Simulated display error for fake offerwall", {}});
  else
    on_end({AdSDKResult::Status::Error, 1, "Offerwall debug panel disabled", {}});
}

void MockOfferwallCallbacks::Initialize() {
  pending = LoadEntry();
  watch.Run(FireWhenDue());
}

void MockOfferwallCallbacks::Dispose() {
  watch.CancelAll();
  OfferwallClientSideCallbacks::Dispose();
}

MockOfferwallCallbacks::Entry MockOfferwallCallbacks::LoadEntry() {
  const std::string text = Preferences::Get().GetString(PREF_KEY);
  if (text.empty()) return {};
  try {
    const Data stored = Data::Parse(text);
    return {stored["success"].Bool(), ToUint(stored["time_stamp"].Number())};
  } catch (const Error&) {
    // An unreadable entry counts as none, because its time_stamp of 0 is never due.
    return {};
  }
}

Task<void> MockOfferwallCallbacks::FireWhenDue() {
  while (true) {
    co_await Until{[this] { return pending.time_stamp != 0 && G::GetTimeStamp() >= pending.time_stamp; }};
    // The stored and the pending entry are both emptied before the report, so that neither a
    // restart nor the next turn of the loop repeats it.
    Preferences::Get().SetString(PREF_KEY, "");
    if (std::exchange(pending, {}).success)
      ReportCoins(420);
    else
      ReportError(69, "Simualted SDK reward error");
  }
}

}  // namespace game
