// FeatureAPI is a feature's own gateway to the servers: calls to different ones don't wait for each other. A feature
// names its own beside what asks through it.
#pragma once

#include "common/settings.h"
#include "net/simple_server_api.h"

namespace game {

template <std::string& gateway_url, int timeout = 3>
class FeatureAPI : public SimpleServerAPI {
 public:
  FeatureAPI(ServerAPI& server_api, HttpClient::Clock get_time, bool use_server)
      : SimpleServerAPI(gateway_url, server_api, std::move(get_time), use_server, timeout) {}
};

class PushAPI : public FeatureAPI<Settings::PUSH_GATEWAY> {  // tells the servers where this device hears of news
  using FeatureAPI::FeatureAPI;
};

}  // namespace game
