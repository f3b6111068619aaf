// ClubsAPI is the client's end of the clubs' channel: one websocket for the calls of windows and background checks, and
// for what the chat room says.
#pragma once

#include <cstdint>
#include <memory>

#include "net/http_client_ws.h"

namespace game {

class ServerAPI;

class ClubsAPI {
 public:
  static constexpr float CALL_TIMEOUT_INCREASED_SEC = 9;  // for the list of clubs

  ClubsAPI(ServerAPI& server_api, HttpClientWS::Clock get_time, bool use_server);

  Task<bool> Connect() { return http_ws.Connect(HttpClientWS::CONNECT_TIMEOUT_SEC); }
  void Disconnect() { http_ws.Disconnect(); }
  bool is_connected() const { return http_ws.is_connected(); }

  // `Call` does what HttpClient::Call does. A call that fails takes the connection and all other calls with it. It
  // fails, too, when this channel goes meanwhile.
  Task<bool> Call(IRpc& call);
  static float GetTimeoutFor(const IRpc* call);

  // Background checks keep off the channel while a window uses it.
  void PushInteractiveUsage() { ++interactive_usage; }
  void PopInteractiveUsage() { interactive_usage -= interactive_usage > 0; }
  bool is_used_interactively() const { return interactive_usage > 0; }

  Event<IRpc&> OnCallStart, OnCallOver;
  Event<BaseMetaStruct&>& OnPacket() { return http_ws.OnPacket; }
  Event<>& OnConnected() { return http_ws.OnConnected; }
  Event<>& OnDisconnected() { return http_ws.OnDisconnected; }
  Event<IRpc&>& OnError() { return http_ws.OnError; }

  ServerAPI* server_api;  // borrowed

 private:
  Task<bool> DoCall(IRpc& call, std::weak_ptr<const char> life);

  std::int32_t interactive_usage = 0;
  const bool use_server;
  HttpClientWS http_ws;
  const std::shared_ptr<const char> life = std::make_shared<char>();
};

}  // namespace game
