// SimpleServerAPI is the client of one feature's gateway: it sends over a connection of its own with the ticket of the
// main session.
#pragma once

#include <string>

#include "net/http_client.h"

namespace game {

class ServerAPI;

class ISimpleServerAPI {
 public:
  virtual ~ISimpleServerAPI() = default;
  virtual Task<bool> Call(IRpc& call) = 0;  // see HttpClient::Call
  virtual Event<IRpc&>& OnError() = 0;      // calls that were sent and failed
};

class SimpleServerAPI : public ISimpleServerAPI {
 public:
  SimpleServerAPI(std::string gateway_url, ServerAPI& server_api, HttpClient::Clock get_time, bool use_server,
                  double ticketed_timeout = HttpClient::CALL_TIMEOUT_SEC);

  Task<bool> Call(IRpc& call) override;
  Event<IRpc&>& OnError() override { return client.OnError; }

  ServerAPI* server_api;  // borrowed

 private:
  const bool use_server;
  const double ticketed_timeout;
  HttpClient client;
};

}  // namespace game
