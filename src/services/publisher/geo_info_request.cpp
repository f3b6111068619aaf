#include "services/publisher/geo_info_request.h"

#include <cstdint>
#include <limits>

#include "core/text/format.h"
#include "engine/base/data.h"
#include "engine/base/error.h"
#include "engine/device/preferences.h"
#include "engine/online/http.h"
#include "engine/scene/scene.h"

namespace game {

void GeoInfoRequestPKIT::Perform(Http& http, const std::string& host) {
  if (host.empty()) return Complete();
  running = Request(http, host + (host.ends_with('/') ? "" : "/") + "country");
}

double GeoInfoRequestPKIT::time_since_completion() const {
  return Scenes::Get().clock.real_time - complete_at_time;
}

Task<void> GeoInfoRequestPKIT::Request(Http& http, std::string url) {
  HttpRequest request;
  request.url = std::move(url);
  request.largest_body = 4096;
  const auto call = http.Send(std::move(request));
  const float patience = Preferences::Get().Has(SILENCE_PREF_KEY) ? timeout_after_silence_sec : timeout_sec;
  while (!call->IsDone()) {
    if (timer > patience) {
      OnLogMsg("Country request timed out");
      break;
    }
    timer += Scenes::Get().clock.unscaled_delta;
    co_await NextFrame{};
  }
  if (!call->IsDone()) Preferences::Get().SetInt(SILENCE_PREF_KEY, 1);
  OnLogMsg("Country Resp JSON: " + call->response.body);
  try {
    Parse(call->response.body);
    success = true;
  } catch (const Error& error) {
    OnLogMsg(Format("Failed to parse country JSON: {0}", {error.what()}));
  }
  Complete();
  while (!call->IsDone()) co_await NextFrame{};  // the network may be slow, not silent
  if (call->state == HttpState::Finished) Preferences::Get().Delete(SILENCE_PREF_KEY);
}

// The reply has been on its way for about half of the time that was waited.
void GeoInfoRequestPKIT::Parse(const std::string& json) {
  const Data reply = Data::Parse(json);
  if (!reply["country"].IsText() || !reply["ts"].IsText()) throw Error("it lacks \"country\" or \"ts\"");
  const std::optional<double> stamp = ParseNumber(reply["ts"].Text());
  const bool is_stamp = stamp && *stamp > 0 && *stamp < std::numeric_limits<std::uint32_t>::max();
  if (!is_stamp) throw Error("\"ts\" is no time stamp");
  country_code = reply["country"].Text();
  server_stamp = *stamp + timer / 2;
}

void GeoInfoRequestPKIT::Complete() {
  done = true;
  complete_at_time = Scenes::Get().clock.real_time;
  OnLogMsg(Format("Country code: {0}, server stamp: {1}", {country_code, server_stamp}));
  OnComplete();
}

}  // namespace game
