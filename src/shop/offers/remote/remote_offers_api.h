// The two calls of the remote offers service, over HTTPS with a bearer token.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "shop/offers/remote/remote_offer.h"

namespace engine {
class Http;
}

namespace game::loom {

struct SdkKeychain {
  static constexpr const char* PREFS_KEY_REMOTE_OFFERS_STATE = "LOOM_RemoteOffersState";
  static constexpr const char* PREFS_KEY_REMOTE_OFFERS_STATS = "LOOM_RemoteOffersStats";
  static constexpr const char* WEB_API_METHOD_SYNC = "api/timetable";
  static constexpr const char* WEB_API_METHOD_STATS = "api/send_stats";
};

class Api {
 public:
  struct Config {
    std::string url;    // the base address
    std::string token;  // never in the log
    double timeout = 5;
  };

  Api(Http& http, Config config) : http(http), config(std::move(config)) {}

  Task<ApiDataSyncResult> Sync(std::string held_offers);  // empty when the service doesn't answer, or answers nonsense
  Task<bool> SendStats(std::string events);               // whether the service has taken them

 private:
  struct ResponseResult {
    int code = 400;
    std::string resp;
  };
  Task<ResponseResult> CallAsync(std::string path, std::string body);

  Http& http;
  const Config config;
};

}  // namespace game::loom
