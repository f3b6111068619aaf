// HttpClientWS carries calls, and records that the server pushes, over one websocket. A reply answers the oldest call
// that was sent. A call made while there is no connection starts one.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/task.h"
#include "records/meta.h"
#include "records/msgpack.h"
#include "records/net/remote_error.h"
#include "records/rpc.h"

namespace engine {
class WebSocket;
}

namespace game {

class HttpClientWS {
 public:
  static constexpr std::uint8_t PACKET_RPC = 0;     // kind of a call's reply
  static constexpr std::uint8_t PACKET_STRUCT = 1;  // kind of a pushed record
  static constexpr float CONNECT_TIMEOUT_SEC = 5;
  static constexpr float CALL_TIMEOUT_SEC = 5;

  using Clock = std::function<float()>;

  HttpClientWS(std::string uri, Clock get_time, MetaFactory struct_factory);
  ~HttpClientWS();  // fails the calls that are still under way
  HttpClientWS(const HttpClientWS&) = delete;
  HttpClientWS& operator=(const HttpClientWS&) = delete;

  Task<bool> Connect(float timeout);
  // `Call` does what HttpClient::Call does. A call that gets no reply in time takes all others and the connection with
  // it.
  Task<bool> Call(IRpc& rpc, float call_timeout = CALL_TIMEOUT_SEC, float connect_timeout = CONNECT_TIMEOUT_SEC);
  void Disconnect();
  void DisconnectWithError(const RemoteError& error);
  void CloseWebSocket();

  bool is_connected() const;
  bool is_connecting = false;
  std::int64_t total_sent = 0;  // bytes

  Event<BaseMetaStruct&> OnPacket;
  Event<IRpc&> OnError;
  Event<> OnConnected;
  Event<> OnDisconnected;

 private:
  struct Request;
  struct Attempt;

  bool TrySendTick(Request& request, float call_timeout, float connect_timeout);  // whether it is done
  void Receive(std::string_view message);
  void Take(std::string_view message);
  void Decode(IRpc& rpc);
  void Open();
  void Pump();
  static Task<void> PumpWhileOpen(std::shared_ptr<HttpClientWS*> client, const WebSocket* socket);

  const std::string uri;
  const Clock GetTime;
  const MetaFactory struct_factory;
  std::unique_ptr<WebSocket> ws;
  std::vector<std::unique_ptr<WebSocket>> closed;  // may still be calling us
  std::uint32_t ids = 0;
  std::vector<Request*> reqs;  // in the frames of the waiting tasks
  int abandoned = 0;           // calls whose replies will still come, though their tasks were cancelled
  MsgPackDataWriter writer;
  MsgPackDataReader reader;
  std::shared_ptr<HttpClientWS*> self;  // tasks that outlive this client find nothing
};

}  // namespace game
