// GeoInfoRequestPKIT asks the publisher once, at the start, in which country the player is and what time it is.
#pragma once

#include <functional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"

namespace engine {
class Http;
}

namespace game {

class GeoInfoRequestPKIT {
 public:
  // The start may be waiting, and a network that swallowed the last request will swallow this one, too.
  static constexpr float timeout_sec = 5, timeout_after_silence_sec = 2;
  static constexpr const char* SILENCE_PREF_KEY = "GeoInfo_Silence";

  ~GeoInfoRequestPKIT() { running.Cancel(); }

  // Perform returns at once. Without a host the request has failed by then.
  void Perform(Http& http, const std::string& host);
  bool IsSuccess() const { return done && success; }
  double time_since_completion() const;

  std::function<void(const std::string&)> OnLogMsg = [](const std::string&) {};
  Event<> OnComplete;  // once, whatever came of it; who comes later asks IsSuccess
  std::string country_code;
  double server_stamp = 0;  // Unix seconds, as the reply arrived

 private:
  Task<void> Request(Http& http, std::string url);
  void Parse(const std::string& json);
  void Complete();

  Task<void> running;
  float timer = 0;  // how long the reply has been waited for
  bool done = false, success = false;
  double complete_at_time = 0;
};

}  // namespace game
