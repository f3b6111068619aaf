#include "net/http_client_ws.h"

#include <algorithm>

#include "core/log.h"
#include "engine/online/websocket.h"
#include "net/wire.h"

namespace game {
namespace {

// A listener that fails must not keep the socket from reading on, nor calls from ending.
template <class... Args>
void Raise(const Event<Args&...>& event, Args&... args) {
  try {
    event(args...);
  } catch (const std::exception& failure) {
    Log::Error(std::string("A listener of the websocket failed: ") + failure.what());
  }
}

}  // namespace

// Request is one call's place in the queue. It lives in the frame of the task that waits for it, and leaves the queue
// with it.
struct HttpClientWS::Request {
  enum Status { INIT, SENT, DONE };

  Request(HttpClientWS& client, IRpc& rpc) : client(&client), id(++client.ids), rpc(rpc), start_time(client.GetTime()) {
    client.reqs.push_back(this);
  }
  ~Request() {
    if (!client) return;
    client->abandoned += status == SENT;
    Leave();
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

bool HttpClientWS::is_connected() const {
  return ws && ws->IsOpen();
}

// Attempt is an attempt to connect that is under way. It ends with the task that makes it, also when that is cancelled.
struct HttpClientWS::Attempt {
  explicit Attempt(HttpClientWS& client) : client(client.self) { client.is_connecting = true; }
  ~Attempt() {
    if (!*client) return;
    if (!(*client)->is_connected()) (*client)->CloseWebSocket();
    (*client)->is_connecting = false;
  }
  std::shared_ptr<HttpClientWS*> client;
};

Task<bool> HttpClientWS::Connect(float timeout) {
  const auto alive = self;  // this client may go while we wait
  const float start = GetTime();
  const auto is_late = [this, start, timeout] { return GetTime() - start > timeout; };
  while (*alive && is_connecting && !is_late()) co_await NextFrame{};
  if (!*alive) co_return false;
  if (is_connected()) co_return true;
  if (is_late()) co_return false;

  {
    const Attempt attempt(*this);
    try {
      Open();
    } catch (const std::exception&) {
      co_return false;  // an address that is none, say
    }
    while (*alive && ws && !is_connected() && !is_late()) {
      co_await NextFrame{};
      if (*alive) Pump();
    }
  }
  if (!*alive || !is_connected()) co_return false;
  PumpWhileOpen(alive, ws.get()).Forget();
  co_return true;
}

void HttpClientWS::Open() {
  ws = std::make_unique<WebSocket>(uri);
  ws->on_open = [this] { Raise(OnConnected); };
  ws->on_binary = [this](std::string_view message) { Receive(message); };
  ws->on_error = [this](const std::string& what) { DisconnectWithError({EnumRpcError::NET_ERROR, what}); };
  ws->on_closed = [this](int, const std::string&) { CloseWebSocket(); };
  ws->Open();
}

// Messages come at any time, not just while a call waits.
Task<void> HttpClientWS::PumpWhileOpen(std::shared_ptr<HttpClientWS*> client, const WebSocket* socket) {
  while (*client && (*client)->ws.get() == socket) {
    (*client)->Pump();
    co_await NextFrame{};
  }
}

void HttpClientWS::Pump() {
  closed.clear();
  if (ws) ws->Pump();
}

Task<bool> HttpClientWS::Call(IRpc& rpc, float call_timeout, float connect_timeout) {
  const auto alive = self;
  Request request(*this, rpc);
  if (!is_connected()) Connect(connect_timeout).Forget();
  while (request.client && !TrySendTick(request, call_timeout, connect_timeout)) co_await NextFrame{};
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
  if (!EncodeCall(writer, request.rpc, MetaSyncContextOpts::NONE)) {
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
  total_sent += std::int64_t(writer.bytes().size());
  return false;
}

void HttpClientWS::Receive(std::string_view message) {
  try {
    Take(message);
  } catch (const MsgPackFormatError&) {
    // Messages that can't be understood are dropped.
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
    if (!record || record->CLASS_ID() != class_id) return;  // inside of replies something may stand in for it
    if (Meta::SyncSafe(MetaSyncContext::NewForRead(struct_factory, reader), *record) == MetaIoError::NONE)
      Raise<BaseMetaStruct>(OnPacket, *record);
  } else if (kind == PACKET_RPC) {
    if (abandoned > 0) {
      --abandoned;  // the answer to a call that nobody waits for any more
      return;
    }
    const auto sent = std::ranges::find(reqs, Request::SENT, &Request::status);
    if (sent == reqs.end()) return;
    (*sent)->status = Request::DONE;  // whatever its reply holds
    Decode((*sent)->rpc);
  }
}

void HttpClientWS::Decode(IRpc& rpc) {
  std::int32_t code = 0;
  const MetaIoError error = Safely([&] { return reader.ReadI32(code); });
  if (error != MetaIoError::NONE) return Fail(rpc, error, " failed to parse code:" + NameOf(error));
  if (code < 0) return Fail(rpc, EnumServerError(code), " server error: " + ReadMessage(reader));
  if (code != rpc.getCode())
    return Fail(rpc, MetaIoError::FAIL_READ,
                " got RPC code: " + std::to_string(code) + ", expected: " + std::to_string(rpc.getCode()));
  ReadResponse(reader, rpc, struct_factory);
}

void HttpClientWS::Disconnect() {
  DisconnectWithError({EnumRpcError::NET_ERROR, "Disconnected"});
}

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
  // The socket may be calling us right now, so it goes with the next pump.
  closed.push_back(std::move(ws));
  closed.back()->Close();
  abandoned = 0;
  if (!is_connecting) Raise(OnDisconnected);
}

}  // namespace game
