#include "net/http_client.h"

#include <algorithm>

#include "core/log.h"
#include "engine/online/http.h"
#include "records/net/remote_error.h"

namespace game {
namespace {

std::string ReadMessage(MsgPackDataReader& reader) {
  std::string message;
  try {
    reader.ReadString(message);
  } catch (const MsgPackFormatError&) {
    // The error's code says enough.
  }
  return message;
}

}  // namespace

// One call's place in the queue. It lives in the frame of the task that waits for it, and leaves the queue with it.
struct HttpClient::Request {
  Request(HttpClient& client, IRpc& call, double timeout)
      : client(&client), id(++client.ids), p(call), timeout(timeout), create_time(client.GetTime()) {
    client.reqs.push_back(this);
  }
  ~Request() {
    if (!client) return;
    if (http_req) client->http.Abort(http_req);
    Leave();
  }
  void Leave() {
    std::erase(client->reqs, this);
    client = nullptr;
  }
  bool IsStarted() const { return http_req != nullptr; }

  HttpClient* client;  // none once it has left the queue
  std::uint32_t id;
  IRpc& p;
  std::shared_ptr<const engine::HttpCall> http_req;
  double timeout;
  bool use_gzip = true;
  float create_time;
};

HttpClient::HttpClient(engine::Http& http, std::string server_url, std::string version_header_name,
                       std::string client_version, Clock get_time, MetaFactory struct_factory)
    : http(http),
      server_url(std::move(server_url)),
      version_header_name(std::move(version_header_name)),
      client_version(std::move(client_version)),
      GetTime(std::move(get_time)),
      struct_factory(struct_factory) {}

HttpClient::~HttpClient() {
  while (!reqs.empty()) {
    Request& request = *reqs.front();
    Cancel(request);
    request.Leave();
  }
}

engine::Task<bool> HttpClient::Call(IRpc& call, double timeout) {
  Request request(*this, call, timeout);
  while (request.client && !request.client->TryProcessRequest(request)) co_await engine::NextFrame{};
  co_return !call.isFailed();
}

bool HttpClient::TryProcessRequest(Request& request) {
  IRpc& call = request.p;
  if (!request.IsStarted() && reqs.front() == &request) {
    if (!Encode(call)) {
      request.Leave();
      return true;
    }
    ++total_num;
    total_sent += static_cast<std::int64_t>(writer.bytes().size());
    Start(request);
    return false;
  }
  if (!call.isFailed()) {
    if (!request.IsStarted()) return false;
    if (!request.http_req->IsDone()) {
      if (AgeOf(request) <= HANG_THRESHOLD_SEC) return false;
      Cancel(request);
      request.Leave();
      return true;
    }
  }
  reader.reset({});
  if (!call.isFailed()) Decode(request);
  total_recvd += static_cast<std::int64_t>(reader.pos());
  reader.reset({});  // its bytes go with the request
  request.Leave();
  if (call.isFailed()) OnError(call);
  return true;
}

bool HttpClient::Encode(IRpc& call) {
  writer.reset();
  const auto ctx = MetaSyncContext::NewForWrite(writer, MetaSyncContextOpts::USE_MASK);
  MetaIoError code = writer.BeginContainer(2);
  if (code == MetaIoError::NONE) code = writer.WriteI32(call.getCode());
  if (code == MetaIoError::NONE) code = Meta::SyncSafe(ctx, call.getRequest());
  if (code == MetaIoError::NONE) code = writer.EndContainer();
  if (code == MetaIoError::NONE) return true;
  call.setError(std::make_unique<RemoteError>(code, std::string(call.getName()) + " failed to encode:" + NameOf(code)));
  return false;
}

void HttpClient::Start(Request& request) {
  engine::HttpRequest post{.method = "POST", .url = server_url, .body = std::string(writer.bytes())};
  post.headers = {{"Accept-Encoding", request.use_gzip ? "gzip, identity" : "identity"},
                  {version_header_name, client_version}};
  if (request.timeout > 0) post.connect_timeout = post.timeout = request.timeout;
  request.http_req = http.Send(std::move(post));
}

void HttpClient::Decode(Request& request) {
  IRpc& call = request.p;
  const engine::HttpCall& answer = *request.http_req;
  const std::string name(call.getName());
  const auto fail = [&](auto code, std::string what) {
    call.setError(std::make_unique<RemoteError>(code, name + std::move(what)));
  };
  if (!answer.has_response || !answer.response.IsSuccess()) {
    return fail(EnumRpcError::NET_ERROR, ", WWW error: (" + std::string(engine::NameOf(answer.state)) + ") " +
                                             (answer.error.empty() ? answer.response.status_text : answer.error));
  }

  reader.reset(answer.response.body);
  std::int32_t code = 0;
  MetaIoError error = MetaIoError::GENERIC;
  try {
    error = reader.BeginContainer();
    if (error == MetaIoError::NONE) error = reader.ReadI32(code);
  } catch (const MsgPackFormatError&) {
    error = MetaIoError::GENERIC;
  }
  if (error != MetaIoError::NONE) return fail(error, " failed to parse header:" + NameOf(error));
  if (code < 0) {
    const std::string message = ReadMessage(reader);
    const auto server_error = EnumServerError(code);
    return fail(server_error, " server error: " + NameOf(server_error) + ", " + message);
  }
  if (code != call.getCode()) return fail(MetaIoError::FAIL_READ, " unexpected response code: " + std::to_string(code));
  error = Meta::SyncSafe(MetaSyncContext::NewForRead(struct_factory, reader), call.getResponse());
  if (error != MetaIoError::NONE) return fail(MetaIoError::FAIL_READ, " failed to parse body:" + NameOf(error));
  call.setError(nullptr);
}

void HttpClient::Cancel(Request& request) {
  request.p.setError(std::make_unique<RemoteError>(EnumRpcError::CLIENT_CANCELLED, ""));
  if (request.http_req) http.Abort(request.http_req);
}

float HttpClient::AgeOf(const Request& request) const { return std::max(0.f, GetTime() - request.create_time); }

}  // namespace game
