#include "testing/gateway/gateway.h"

#include <algorithm>
#include <utility>

#include "core/coding/crc32.h"
#include "engine/base/error.h"
#include "net/http_client_ws.h"
#include "records/autogen_bundle.h"
#include "records/meta.h"
#include "records/msgpack.h"
#include "records/net/account_calls.h"

namespace game {
namespace {

using Exchange = Network::Exchange;
using SocketState = Network::Socket::State;

bool IsOurs(std::string_view url) {
  const std::size_t scheme = url.find("://");
  return scheme != url.npos && url.substr(scheme + 3).starts_with(Gateway::HOST);
}

// Leaves the reader at the request.
std::int32_t ReadCode(MsgPackDataReader& reader) {
  std::int32_t code = 0;
  if (reader.BeginContainer() != MetaIoError::NONE || reader.ReadI32(code) != MetaIoError::NONE)
    throw Error("The gateway was sent something that is no call");
  return code;
}

void BreakOff(Exchange& exchange, HttpState state, std::string error) {
  exchange.result.state = state;
  exchange.result.error = std::move(error);
  exchange.has_ended = true;
}

void Reply(Exchange& exchange, HttpResponse response) {
  exchange.result = {.state = HttpState::Finished, .response = std::move(response), .has_response = true};
  exchange.has_ended = true;
}

}  // namespace

Gateway::Gateway() {
  stand_in = this;
}

Gateway::~Gateway() {
  stand_in = nullptr;
  DropEverything();
}

std::shared_ptr<const Exchange> Gateway::Send(const HttpRequest& request) {
  if (!IsOurs(request.url)) return nullptr;
  const std::lock_guard guard(posts_lock);
  return posts_.emplace_back(Post{request, std::make_shared<Exchange>()}).exchange;
}

std::shared_ptr<Gateway::Socket> Gateway::Connect(const std::string& url) {
  return IsOurs(url) ? sockets.emplace_back(std::make_shared<Socket>()) : nullptr;
}

void Gateway::Pump(double seconds) {
  time += seconds;
  std::vector<Post> posts;
  {
    const std::lock_guard guard(posts_lock);
    posts.swap(posts_);
  }
  for (const Post& post : posts) Serve(post);

  if (is_away) DropSockets();
  std::erase_if(sockets, [](const auto& socket) { return socket->state == SocketState::Closed; });
  for (const auto& socket : std::vector(sockets)) Serve(socket);

  for (Delayed& each : std::exchange(delayed, {})) {
    if (each.due <= time)
      each.deliver();
    else
      delayed.push_back(std::move(each));
  }
  for (const std::string& push : std::exchange(pushes, {}))
    for (const auto& socket : sockets)
      if (socket->state == SocketState::Open) socket->to_client.push_back(push);
}

void Gateway::After(double seconds, std::function<void()> deliver) {
  delayed.push_back({time + seconds, std::move(deliver)});
}

void Gateway::Serve(const Post& post) {
  if (is_away) return BreakOff(*post.exchange, HttpState::Error, "Couldn't connect to server");
  for (auto web = web_.rbegin(); web != web_.rend(); ++web)  // the longest address first
    if (post.request.url.starts_with(web->first)) {
      HttpResponse response = web->second(post.request);
      if (lies) response.body = LiarAbout(Crc32::Compute(web->first)).Distort(std::move(response.body));
      if (otherwise.delay == 0) return Reply(*post.exchange, std::move(response));
      return After(otherwise.delay, [exchange = post.exchange, response] { Reply(*exchange, response); });
    }
  if (post.request.method == "POST" && post.request.url.starts_with(Url("/gateway"))) return ServeCall(post);
  Reply(*post.exchange, {.status = 404, .status_text = "Not Found"});
}

void Gateway::ServeCall(const Post& post) {
  const auto& [request, exchange] = post;
  const Mishap mishap = TakeMishap(request.body);
  if (mishap.loses_request) return BreakOff(*exchange, HttpState::Error, "Failed sending data to the peer");
  if (mishap.is_repeated) Answer(request.body, Channel::Http);
  const HttpResponse response{.status = 200, .body = Answer(request.body, Channel::Http, mishap.refusal)};
  if (mishap.loses_reply) return BreakOff(*exchange, HttpState::Error, "Server returned nothing");

  const std::shared_ptr<Exchange> waiting = exchange;
  if (request.timeout > 0 && mishap.delay > request.timeout)
    After(request.timeout, [waiting] { BreakOff(*waiting, HttpState::TimedOut, "Timeout was reached"); });
  else
    After(mishap.delay, [waiting, response] { Reply(*waiting, response); });
}

void Gateway::Serve(const std::shared_ptr<Socket>& socket) {
  if (socket->state == SocketState::Connecting) socket->state = SocketState::Open;
  for (const std::string& message : std::exchange(socket->to_server, {}))
    if (socket->state == SocketState::Open) ServeMessage(socket, message);
}

void Gateway::ServeMessage(const std::shared_ptr<Socket>& socket, const std::string& message) {
  const Mishap mishap = TakeMishap(message);
  if (mishap.loses_request) return DropSockets();
  const std::string reply = Answer(message, Channel::Socket, mishap.refusal);
  if (mishap.loses_reply) return DropSockets();
  const std::size_t times = mishap.is_repeated ? 2 : 1;
  After(mishap.delay, [socket, reply, times] { socket->to_client.insert(socket->to_client.end(), times, reply); });
}

Mishap Gateway::TakeMishap(const std::string& bytes) {
  MsgPackDataReader reader(bytes);
  std::deque<Mishap>& mishaps = routes[ReadCode(reader)].mishaps;
  if (mishaps.empty()) return otherwise;
  const Mishap next = mishaps.front();
  mishaps.pop_front();
  return next;
}

std::string Gateway::Answer(const std::string& bytes, Channel channel, EnumServerError refusal) {
  MsgPackDataReader reader(bytes);
  const std::int32_t code = ReadCode(reader);
  Route& route = routes[code];
  if (!route.handle) {
    unknown_calls.push_back(code);
    refusal = EnumServerError::GENERIC;
  }
  IRpc* call = nullptr;
  if (refusal == EnumServerError::NONE) {
    call = route.received.emplace_back(route.make()).get();
    const auto form = channel == Channel::Http ? MetaSyncContextOpts::USE_MASK : MetaSyncContextOpts::NONE;
    const auto reading = MetaSyncContext::NewForRead(AutogenBundle::createById, reader, form);
    if (Meta::SyncSafe(reading, call->getRequest()) != MetaIoError::NONE)
      throw Error("The gateway can't read the request of " + std::string(call->getName()));
    bytes_of_call = bytes;
    try {
      route.handle(*call);
    } catch (const Refusal& refused) {
      refusal = refused.error;
    }
  }

  Lies* const liar = lies ? &LiarAbout(std::uint32_t(code) * 2 + (channel == Channel::Socket)) : nullptr;
  // A copy that lags behind doesn't know the player yet. Those who let players in do.
  if (liar && code != RPC_LOGIN::CODE && liar->IsBehind()) refusal = EnumServerError::BAD_PLAYER;
  if (liar && call) {
    liar->MakeUp(call->getResponse());
    // Servers that put another game in the place of the player's own without asking mean it.
    if (auto* const identity = dynamic_cast<RPC_GET_IDENTITY*>(call)) identity->rsp.is_forced = false;
  }
  MsgPackDataWriter writer;
  writer.BeginContainer(channel == Channel::Socket ? 3 : 2);
  if (channel == Channel::Socket) writer.WriteU8(HttpClientWS::PACKET_RPC);
  if (refusal == EnumServerError::NONE) {
    writer.WriteI32(code);
    Meta::SyncSafe(MetaSyncContext::NewForWrite(writer), call->getResponse());
  } else {
    writer.WriteI32(std::int32_t(refusal));
    writer.WriteString("refused");
  }
  writer.EndContainer();
  std::string reply(writer.bytes());
  return liar ? liar->Distort(std::move(reply)) : reply;
}

Lies& Gateway::LiarAbout(std::uint32_t topic) {
  return liars.try_emplace(topic, int(std::uint32_t(*lies) * 65'537 + topic)).first->second;
}

void Gateway::ForgetReceived() {
  for (auto& [code, route] : routes) route.received.clear();
}

void Gateway::Push(BaseMetaStruct& record) {
  MsgPackDataWriter writer;
  writer.BeginContainer(3);
  writer.WriteU8(HttpClientWS::PACKET_STRUCT);
  writer.WriteU32(record.CLASS_ID());
  Meta::SyncSafe(MetaSyncContext::NewForWrite(writer), record);
  writer.EndContainer();
  pushes.emplace_back(writer.bytes());
}

void Gateway::DropSockets() {
  for (const auto& socket : std::exchange(sockets, {})) socket->state = SocketState::Broken;
}

void Gateway::DropEverything() {
  const std::lock_guard guard(posts_lock);
  for (const Post& post : std::exchange(posts_, {})) BreakOff(*post.exchange, HttpState::Error, "The connection broke");
  delayed.clear();
  pushes.clear();
  DropSockets();
}

}  // namespace game
