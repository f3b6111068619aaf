#include "net/http_client_ws.h"

#include <algorithm>

#include "engine/online/websocket.h"

namespace game {

// One call's place in the queue. It lives in the frame of the task that waits for it, and leaves the queue with it.
struct HttpClientWS::Request {
  enum Status { INIT, SENT, DONE };

  Request(HttpClientWS& client, IRpc& rpc) : client(&client), id(++client.ids), rpc(rpc), start_time(client.GetTime()) {
    client.reqs.push_back(this);
  }
  ~Request() {
    if (client) Leave();
  }
  void Leave() {
    std::erase(client->reqs, this);
    client = nullptr;
  }

  HttpClientWS* client;  // none once it has left the queue
  std::uint32_t id;
  IRpc& rpc;
  Status status = INIT;
  float start_time;
  float send_time = 0;
};

HttpClientWS::HttpClientWS(std::string uri, Clock get_time, MetaFactory struct_factory)
    : uri(std::move(uri)),
      GetTime(std::move(get_time)),
      struct_factory(struct_factory),
      self(std::make_shared<HttpClientWS*>(this)) {}

HttpClientWS::~HttpClientWS() {
  Disconnect();
  *self = nullptr;
}

bool HttpClientWS::is_connected() const { return ws && ws->IsOpen(); }

engine::Task<bool> HttpClientWS::Connect(float timeout) {
  const auto alive = self;  // this client may go while we wait
  const float start = GetTime();
  const auto is_late = [this, start, timeout] { return GetTime() - start > timeout; };
  while (*alive && is_connecting && !is_late()) co_await engine::NextFrame{};
  if (!*alive) co_return false;
  if (is_connected()) co_return true;
  if (is_late()) co_return false;

  is_connecting = true;
  try {
    ws = std::make_unique<engine::WebSocket>(uri);
    ws->on_open = [this] { OnConnected(); };
    ws->on_binary = [this](std::string_view message) { Receive(message); };
    ws->on_error = [this](const std::string& what) { DisconnectWithError({EnumRpcError::NET_ERROR, what}); };
    ws->on_closed = [this](int, const std::string&) { CloseWebSocket(); };
    ws->Open();
    while (*alive && ws && !is_connected() && !is_late()) {
      co_await engine::NextFrame{};
      if (*alive) Pump();
    }
  } catch (const std::exception&) {
    // An address that is none, say: the attempt has failed like any other.
  }
  if (!*alive) co_return false;
  const bool connected = is_connected();
  if (!connected) CloseWebSocket();
  is_connecting = false;

  // Messages come at any time, not just while a call waits.
  if (connected) {
    [](std::shared_ptr<HttpClientWS*> client) -> engine::Task<void> {
      while (*client && (*client)->ws) {
        (*client)->Pump();
        co_await engine::NextFrame{};
      }
    }(alive).Forget();
  }
  co_return connected;
}

void HttpClientWS::Pump() {
  closed_ws.reset();
  if (ws) ws->Pump();
}

engine::Task<bool> HttpClientWS::Call(IRpc& rpc, float call_timeout, float connect_timeout) {
  const auto alive = self;
  Request request(*this, rpc);
  if (!is_connected()) Connect(connect_timeout).Forget();
  while (request.client && !TrySendTick(request, call_timeout, connect_timeout)) co_await engine::NextFrame{};
  const bool ok = !rpc.isFailed();
  if (!ok && *alive) OnError(rpc);
  co_return ok;
}

bool HttpClientWS::TrySendTick(Request& request, float call_timeout, float connect_timeout) {
  if (request.status == Request::DONE) {
    request.Leave();
    return true;
  }
  if (request.status == Request::SENT) {
    if (GetTime() - request.send_time <= call_timeout) return false;
    DisconnectWithError({EnumRpcError::CLIENT_CANCELLED, ""});
    return true;
  }
  if (reqs.front() != &request) return false;
  if (!is_connected()) {
    if (GetTime() - request.start_time <= connect_timeout) return false;
    DisconnectWithError({EnumRpcError::NET_ERROR, "Connect timeout"});
    return true;
  }
  if (!Encode(request.rpc)) {
    request.Leave();
    return true;
  }
  try {
    ws->Send(std::string(writer.bytes()));
  } catch (const std::exception& what) {
    DisconnectWithError({EnumRpcError::NET_ERROR, what.what()});
    return true;
  }
  request.status = Request::SENT;
  request.send_time = GetTime();
  total_sent += static_cast<std::int64_t>(writer.bytes().size());
  return false;
}

bool HttpClientWS::Encode(IRpc& rpc) {
  writer.reset();
  MetaIoError code = writer.BeginContainer(2);
  if (code == MetaIoError::NONE) code = writer.WriteI32(rpc.getCode());
  if (code == MetaIoError::NONE) code = Meta::SyncSafe(MetaSyncContext::NewForWrite(writer), rpc.getRequest());
  if (code == MetaIoError::NONE) code = writer.EndContainer();
  if (code == MetaIoError::NONE) return true;
  rpc.setError(std::make_unique<RemoteError>(code, std::string(rpc.getName()) + " failed to encode:" + NameOf(code)));
  return false;
}

void HttpClientWS::Receive(std::string_view message) {
  try {
    Take(message);
  } catch (const MsgPackFormatError&) {
    // What can't be understood is dropped.
  }
}

void HttpClientWS::Take(std::string_view message) {
  reader.reset(message);
  std::uint8_t kind = 0;
  if (reader.BeginContainer() != MetaIoError::NONE || reader.ReadU8(kind) != MetaIoError::NONE) return;
  if (kind == PACKET_STRUCT) {
    std::uint32_t class_id = 0;
    if (reader.ReadU32(class_id) != MetaIoError::NONE) return;
    const auto record = struct_factory(class_id);
    if (record && Meta::SyncSafe(MetaSyncContext::NewForRead(struct_factory, reader), *record) == MetaIoError::NONE)
      OnPacket(*record);
  } else if (kind == PACKET_RPC) {
    const auto sent = std::ranges::find(reqs, Request::SENT, &Request::status);
    if (sent == reqs.end()) return;
    (*sent)->status = Request::DONE;  // whatever its reply holds
    Decode((*sent)->rpc);
  }
}

void HttpClientWS::Decode(IRpc& rpc) {
  const std::string name(rpc.getName());
  const auto fail = [&](auto code, std::string what) {
    rpc.setError(std::make_unique<RemoteError>(code, name + std::move(what)));
  };
  std::int32_t code = 0;
  MetaIoError error = reader.ReadI32(code);
  if (error != MetaIoError::NONE) return fail(error, " failed to parse code:" + NameOf(error));
  if (code < 0) {
    std::string message;
    reader.ReadString(message);
    return fail(EnumServerError(code), " server error: " + message);
  }
  if (code != rpc.getCode())
    return fail(MetaIoError::FAIL_READ,
                " got RPC code: " + std::to_string(code) + ", expected: " + std::to_string(rpc.getCode()));
  error = Meta::SyncSafe(MetaSyncContext::NewForRead(struct_factory, reader), rpc.getResponse());
  if (error != MetaIoError::NONE) return fail(MetaIoError::FAIL_READ, " failed to parse body:" + NameOf(error));
  rpc.setError(nullptr);
}

void HttpClientWS::Disconnect() { DisconnectWithError({EnumRpcError::NET_ERROR, "Disconnected"}); }

void HttpClientWS::DisconnectWithError(const RemoteError& error) {
  while (!reqs.empty()) {
    Request& request = *reqs.front();
    request.rpc.setError(std::make_unique<RemoteError>(error));
    request.Leave();
  }
  CloseWebSocket();
}

void HttpClientWS::CloseWebSocket() {
  if (!ws) return;
  // It may be calling us right now, so it goes with the next pump.
  closed_ws = std::move(ws);
  closed_ws->Close();
  if (!is_connecting) OnDisconnected();
}

}  // namespace game
