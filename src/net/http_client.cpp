/*
 * Sends queued calls by HTTP, one at a time, and turns the answers into responses or errors. Call
 * puts a Request into reqs, and its task tries it once a frame with TryProcessRequest: at the
 * front it is encoded and handed to Start, and when the answer is there, Decode fills the call.
 * The requests share one writer and one reader, which works because a single request is on the
 * wire.
 */
#include "net/http_client.h"

#include <algorithm>

#include "core/log.h"
#include "engine/online/http.h"
#include "net/wire.h"

namespace game {

// Request is one call's place in the queue. It lives in the frame of the task that waits for it, and leaves the queue
// with it.
struct HttpClient::Request {
  Request(HttpClient& client, IRpc& call, double timeout)
      : client(&client), id(++client.ids), p(call), timeout(timeout), create_time(client.GetTime()) {
    client.reqs.push_back(this);
  }
  ~Request() {
    // The client may be gone by now; its destructor has taken the request out and cleared this
    // pointer.
    if (!client) return;
    if (http_req) client->http.Abort(http_req);
    Leave();
  }
  void Leave() {
    std::erase(client->reqs, this);
    client = nullptr;
  }

  HttpClient* client;  // none once it has left the queue
  std::uint32_t id;
  IRpc& p;
  std::shared_ptr<const HttpCall> http_req;
  bool is_started = false;
  double timeout;
  bool use_gzip = true;
  float create_time;
};

HttpClient::HttpClient(Http& http, std::string server_url, std::string version_header_name, std::string client_version,
                       Clock get_time, MetaFactory struct_factory)
    : http(http),
      server_url(std::move(server_url)),
      version_header_name(std::move(version_header_name)),
      client_version(std::move(client_version)),
      GetTime(std::move(get_time)),
      struct_factory(struct_factory) {}

// Cancel removes the front request, so the loop ends. The tasks find no client at their next frame
// and finish without touching it.
HttpClient::~HttpClient() {
  while (!reqs.empty()) Cancel(*reqs.front());
}

Task<bool> HttpClient::Call(IRpc& call, double timeout) {
  Request request(*this, call, timeout);
  while (request.client && !request.client->TryProcessRequest(request)) co_await NextFrame{};
  co_return !call.isFailed();
}

bool HttpClient::TryProcessRequest(Request& request) {
  IRpc& call = request.p;
  const bool is_too_old = AgeOf(request) > HANG_THRESHOLD_SEC;
  if (!request.is_started && reqs.front() == &request) {
    // Nobody would wait for the answer, so the servers must not act on the call either.
    if (is_too_old) return Cancel(request);
    if (!EncodeCall(writer, call, MetaSyncContextOpts::USE_MASK)) {
      request.Leave();
      return true;
    }
    // Counted before the request starts, so one that http.Send refuses is in the totals too.
    ++total_num;
    total_sent += std::int64_t(writer.bytes().size());
    Start(request);
    return false;
  }
  // A call that failed in Start has no http_req, which must not be looked at then.
  if (!call.isFailed()) {
    if (!request.is_started) return false;
    // Age runs from queueing: a call sent after 9 seconds in the queue has one second left. An
    // answer that is done is still read, however old.
    if (!request.http_req->IsDone()) return is_too_old && Cancel(request);
  }
  reader.reset({});
  if (!call.isFailed()) Decode(request);
  total_recvd += std::int64_t(reader.pos());
  reader.reset({});  // its bytes go with the request
  // Before OnError, so that a listener finds the queue without this request.
  request.Leave();
  if (call.isFailed()) OnError(call);
  return true;
}

void HttpClient::Start(Request& request) {
  // Set before anything can throw. Otherwise a failed start would be encoded and sent again at the
  // next frame.
  request.is_started = true;
  try {
    HttpRequest post{.method = "POST", .url = server_url, .body = std::string(writer.bytes())};
    post.headers = {{"Accept-Encoding", request.use_gzip ? "gzip, identity" : "identity"},
                    {version_header_name, client_version}};
    // With 0 or less the request keeps its own defaults.
    if (request.timeout > 0) post.connect_timeout = post.timeout = request.timeout;
    request.http_req = http.Send(std::move(post));
  } catch (const std::exception& failure) {
    Log::Error(std::string("Request start exception: ") + failure.what());
    request.p.setError(std::make_unique<RemoteError>(EnumRpcError::CLIENT_EXCEPTION, ""));
  }
}

void HttpClient::Decode(Request& request) {
  IRpc& call = request.p;
  const HttpCall& answer = *request.http_req;
  is_silent = answer.state == HttpState::TimedOut || answer.state == HttpState::ConnectionTimedOut;
  if (!answer.has_response || !answer.response.IsSuccess()) {
    return Fail(call, EnumRpcError::NET_ERROR,
                ", WWW error: (" + std::string(engine::NameOf(answer.state)) + ") " +
                    (answer.error.empty() ? answer.response.status_text : answer.error));
  }
  reader.reset(answer.response.body);
  std::int32_t code = 0;
  const MetaIoError error = Safely([&] {
    const MetaIoError begun = reader.BeginContainer();
    return begun == MetaIoError::NONE ? reader.ReadI32(code) : begun;
  });
  if (error != MetaIoError::NONE) return Fail(call, error, " failed to parse header:" + NameOf(error));
  // Checked before the comparison of codes, which would report a server error such as -5 as an
  // unexpected code.
  if (code < 0) {
    const auto server_error = EnumServerError(code);
    return Fail(call, server_error, " server error: " + NameOf(server_error) + ", " + ReadMessage(reader));
  }
  if (code != call.getCode())
    return Fail(call, MetaIoError::FAIL_READ, " unexpected response code: " + std::to_string(code));
  ReadResponse(reader, call, struct_factory);
}

bool HttpClient::Cancel(Request& request) {
  request.p.setError(std::make_unique<RemoteError>(EnumRpcError::CLIENT_CANCELLED, ""));
  if (request.http_req) http.Abort(request.http_req);
  request.Leave();
  return true;
}

float HttpClient::AgeOf(const Request& request) const {
  return std::max(0.f, GetTime() - request.create_time);
}

}  // namespace game
