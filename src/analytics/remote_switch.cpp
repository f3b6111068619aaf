/*
 * Looks up switch values by key, either in the device's preferences under a prefixed key or in
 * Firebase's remote config under the key as given. Syncing the cloud side runs in steps: fetch,
 * activate, then announce through OnSynced.
 */
#include "analytics/remote_switch.h"

#include "analytics/channels/firebase_reporter.h"
#include "analytics/mobile_backend.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/device/preferences.h"

namespace game {
namespace {

std::string DescribeFetch(const IRemoteConfig::FetchResult& result) {
  switch (result.status) {
    case IRemoteConfig::FetchStatus::Success: return "Success";
    case IRemoteConfig::FetchStatus::Pending: return "Pending";
    default: return "Failure" + Format(" (err: {0})", {result.failure_reason});
  }
}

}  // namespace

std::int32_t MockRemoteSwitch::GetInt(std::string_view key) const {
  return Preferences::Get().GetInt(MakeKey(key));
}

std::string MockRemoteSwitch::GetString(std::string_view key) const {
  return Preferences::Get().GetString(MakeKey(key));
}

bool MockRemoteSwitch::IsSet(std::string_view key) const {
  return Preferences::Get().Has(MakeKey(key));
}

std::int32_t CloudRemoteSwitchFirebase::GetInt(std::string_view key) const {
  return std::int32_t(FRC.GetInteger(key));
}

std::string CloudRemoteSwitchFirebase::GetString(std::string_view key) const {
  return FRC.GetText(key);
}

bool CloudRemoteSwitchFirebase::IsSet(std::string_view key) const {
  return FRC.Has(key);
}

void CloudRemoteSwitchFirebase::Sync() {
  FirebaseAnalyticsReporter::UpdateCrossplatfromPlayerID();
  // Holds a weak pointer, because the answer may come after the switch is destroyed; lock then
  // fails and nobody is told.
  const auto on_activated = [weak = std::weak_ptr(self)] {
    if (const auto remote = weak.lock()) (*remote)->OnSynced();
  };
  // The config is captured by reference, so it must live until the fetch answers.
  FRC.Fetch(0, [&config = FRC, on_activated](const IRemoteConfig::FetchResult& result) {
    Log::InfoSafe("Remote switches are fetched, activation follows: " + DescribeFetch(result));
    // Pending goes on to activation too. After a failure OnSynced stays silent, so listeners can't
    // count on it.
    if (result.status != IRemoteConfig::FetchStatus::Failure) config.Activate(on_activated);
  });
}

}  // namespace game
