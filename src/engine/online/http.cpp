#include "engine/online/http.h"

#include <curl/curl.h>

#include <algorithm>
#include <list>
#include <utility>

#include "engine/online/network.h"

namespace engine {
namespace {

constexpr std::size_t MOST_HEADERS = 256;
// Holds for requests without a timeout of their own: below one byte a second for this long, curl
// gives the transfer up as timed out.
constexpr long LONGEST_SILENCE = 30;  // seconds

// Header names don't differ by case. The characters are taken as unsigned because tolower is
// undefined for negative values.
bool SameName(std::string_view a, std::string_view b) {
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

// Also removes the line break that curl leaves at the end of each header line.
std::string_view Trim(std::string_view text) {
  while (!text.empty() && std::isspace(static_cast<unsigned char>(text.front()))) text.remove_prefix(1);
  while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.remove_suffix(1);
  return text;
}

}  // namespace

std::string_view NameOf(HttpState state) {
  // Indexed by the state's number, so the order here has to follow HttpState.
  constexpr std::string_view names[] = {"Initial", "Queued",  "Processing",         "Finished",
                                        "Error",   "Aborted", "ConnectionTimedOut", "TimedOut"};
  return names[static_cast<int>(state)];
}

// The first match counts. A missing header and an empty one look the same, and the view lasts only
// as long as the response's headers do.
std::string_view HttpResponse::Header(std::string_view name) const {
  for (const auto& [key, value] : headers)
    if (SameName(key, name)) return value;
  return {};
}

struct Http::Multi {
  // One request from Send until its delivery. Curl holds plain pointers to it, so it must stay at
  // its address, and its handle must be out of the multi handle before it is destroyed.
  struct Running {
    HttpRequest request;
    std::shared_ptr<HttpCall> call = std::make_shared<HttpCall>();
    Done done;
    CURL* easy = nullptr;
    curl_slist* headers = nullptr;
    std::shared_ptr<const Network::Exchange> exchange;  // in place of the library's handle
    std::int64_t received = 0;
    // Starts below 0 so that progress is reported once even before the first byte has come.
    std::int64_t reported = -1;
    bool aborted = false;
    bool ended = false;

    ~Running() {
      curl_slist_free_all(headers);
      if (easy) curl_easy_cleanup(easy);
    }
    void End(HttpState state, std::string error = {}) {
      call->state = state;
      call->error = std::move(error);
      ended = true;
    }
  };

  CURLM* handle = nullptr;
  std::list<std::shared_ptr<Running>> running;
  std::string trusted;

  static std::size_t TakeHeader(char* data, std::size_t size, std::size_t count, void* user);
  static std::size_t TakeBody(char* data, std::size_t size, std::size_t count, void* user);
  void Start(Running& running);
  static void TakeResult(Running& running);
  void Deliver();
};

// Curl calls this once for each header line and fails the transfer if it gets back another number
// than it gave.
std::size_t Http::Multi::TakeHeader(char* data, std::size_t size, std::size_t count, void* user) {
  const auto& running = *static_cast<Running*>(user);
  auto& response = running.call->response;
  const std::string_view line = Trim({data, size * count});
  if (line.starts_with("HTTP/")) {  // a redirect or an interim reply begins anew
    response.headers.clear();
    const auto code = line.find(' ');
    // In "HTTP/1.1 404 Not Found" the second space is at 12, and what follows it is the text. A
    // status line without such a text leaves it empty.
    const auto text = code == line.npos ? line.npos : line.find(' ', code + 1);
    response.status_text = text == line.npos ? "" : Trim(line.substr(text));
  } else if (const auto colon = line.find(':'); colon != line.npos && response.headers.size() < MOST_HEADERS) {
    // Only the first colon divides, as a value may hold more of them. Lines beyond MOST_HEADERS
    // are dropped without failing the request.
    response.headers.emplace_back(Trim(line.substr(0, colon)), Trim(line.substr(colon + 1)));
    // What a request tells one server is not for whoever it is sent on to.
    if (SameName(response.headers.back().first, "Location"))
      curl_easy_setopt(running.easy, CURLOPT_HTTPHEADER, nullptr);
  }
  return size * count;
}

// Returning less than the piece makes curl end the transfer, which Pump reports as an Error. With
// on_data the body stays empty and largest_body doesn't apply.
std::size_t Http::Multi::TakeBody(char* data, std::size_t size, std::size_t count, void* user) {
  auto& running = *static_cast<Running*>(user);
  const std::string_view piece(data, size * count);
  running.received += static_cast<std::int64_t>(piece.size());
  if (running.request.on_data) return running.request.on_data(piece) ? piece.size() : 0;
  auto& body = running.call->response.body;
  // Subtracting avoids a sum that could overflow, and the min keeps the difference from falling
  // below 0. With a limit of 10 and 7 bytes there, a piece of 3 fits and one of 4 is refused.
  if (piece.size() > running.request.largest_body - std::min(body.size(), running.request.largest_body)) return 0;
  body.append(piece);
  return piece.size();
}

void Http::Multi::Start(Running& running) {
  const HttpRequest& request = running.request;
  running.call->state = HttpState::Processing;
  if (Network* network = Network::stand_in) running.exchange = network->Send(request);
  if (running.exchange) return;

  CURL* easy = running.easy = curl_easy_init();
  curl_easy_setopt(easy, CURLOPT_URL, request.url.c_str());
  curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
  // The first address may be plain http, but a redirect is followed only to https.
  curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "https");
  // Other methods aren't repeated elsewhere; their caller gets the redirect itself as the reply.
  curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, request.method == "GET" || request.method == "HEAD" ? 1L : 0L);
  curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 5L);
  curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
  // A request that ends while its host is being looked up leaves that to its thread. The library would wait for it, and
  // the game would stand still for seconds wherever there is a network but no way out of it.
  curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);
  if (request.connect_timeout > 0)
    curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(request.connect_timeout * 1000));
  // This limits the whole transfer. Without it a long download may take its time as long as bytes
  // keep coming.
  if (request.timeout > 0) {
    curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeout * 1000));
  } else {
    curl_easy_setopt(easy, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(easy, CURLOPT_LOW_SPEED_TIME, LONGEST_SILENCE);
  }
  if (!trusted.empty()) curl_easy_setopt(easy, CURLOPT_CAINFO, trusted.c_str());

  if (request.method == "HEAD") {
    curl_easy_setopt(easy, CURLOPT_NOBODY, 1L);
  } else if (request.method != "GET") {
    // POST makes curl send a body, and the custom name then replaces only the word, so PUT and
    // others go the same way.
    curl_easy_setopt(easy, CURLOPT_POST, 1L);
    curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, request.method.c_str());
    // Curl doesn't copy the body; it stays in the Running for as long as the handle does. The size
    // is given because the body may contain zero bytes.
    curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body.data());
    curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
    // An empty Expect keeps curl from announcing a larger body and waiting for the server's
    // consent before sending it.
    running.headers = curl_slist_append(running.headers, "Expect:");
  }
  for (const auto& [name, value] : request.headers) {
    if (SameName(name, "Accept-Encoding")) {  // the library undoes what it asked for itself
      curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, value.find("gzip") != value.npos ? "gzip" : "identity");
      // Without gzip only curl's "identity" is sent. With it, the request's own line goes into the
      // list below and takes the place of curl's.
      if (value.find("gzip") == value.npos) continue;
    }
    // A line break would turn one header into several, and a colon would end the name early. Such
    // headers are left out silently.
    if (value.find_first_of("\r\n") != value.npos || name.find_first_of("\r\n:") != name.npos) continue;
    if (constexpr std::string_view BYTES = "bytes="; SameName(name, "Range") && value.starts_with(BYTES)) {
      // Curl wants the range without its unit: "bytes=100-" becomes "100-". Other units go out as
      // ordinary headers.
      curl_easy_setopt(easy, CURLOPT_RANGE, value.c_str() + BYTES.size());  // it holds wherever the file lies
      continue;
    }
    running.headers = curl_slist_append(running.headers, (name + ": " + value).c_str());
  }
  // Set after the loop because the first append creates the list. Curl keeps the pointer without
  // copying, so the Running frees the list only at its own end.
  curl_easy_setopt(easy, CURLOPT_HTTPHEADER, running.headers);
  curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, TakeHeader);
  curl_easy_setopt(easy, CURLOPT_HEADERDATA, &running);
  curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, TakeBody);
  curl_easy_setopt(easy, CURLOPT_WRITEDATA, &running);
  // Lets Pump find the Running again from a finished handle.
  curl_easy_setopt(easy, CURLOPT_PRIVATE, &running);
  curl_multi_add_handle(handle, easy);
}

void Http::Multi::TakeResult(Running& running) {
  // Copied into the call that the sender already holds. The body is then taken out and sent
  // through TakeBody, so that on_data and largest_body work as they do for curl.
  HttpCall& call = *running.call = running.exchange->result;
  std::string body = std::exchange(call.response.body, {});
  const bool is_taken = body.empty() || TakeBody(body.data(), 1, body.size(), &running) == body.size();
  call.has_response &= is_taken;
  is_taken ? running.End(call.state, call.error) : running.End(HttpState::Error, "the reply was refused");
}

Http::Http() : multi_(std::make_unique<Multi>()) {
  // Curl's global setup has to run once per process, however many Http objects there are.
  static const bool once = curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
  (void)once;
  multi_->handle = curl_multi_init();
}

Http::~Http() {
  // Curl wants the handles taken out first, then freed, and the multi handle cleaned up last.
  // Requests still under way end without a call to `done`.
  for (auto& running : multi_->running)
    if (running->easy) curl_multi_remove_handle(multi_->handle, running->easy);
  multi_->running.clear();
  curl_multi_cleanup(multi_->handle);
}

// Holds for requests that start from now on; handles already set up keep what they have.
void Http::TrustOnly(std::string pem_file) {
  multi_->trusted = std::move(pem_file);
}

std::shared_ptr<const HttpCall> Http::Send(HttpRequest request, Done done) {
  auto running = std::make_shared<Multi::Running>();
  running->request = std::move(request);
  running->done = std::move(done);
  running->call->state = HttpState::Queued;
  multi_->running.push_back(running);
  return running->call;
}

// Only leaves a mark, because it may be called from on_data, while curl is at work on the handle.
// A later Pump ends the request and calls `done` with Aborted. Calls that have ended or aren't in
// the list are ignored.
void Http::Abort(const std::shared_ptr<const HttpCall>& call) {
  for (auto& running : multi_->running)
    if (running->call == call && !running->ended) running->aborted = true;
}

void Http::Pump() {
  for (auto& running : multi_->running) {
    if (running->ended) continue;
    if (running->aborted) {
      if (running->easy) curl_multi_remove_handle(multi_->handle, running->easy);
      running->End(HttpState::Aborted, "aborted");
    } else if (running->exchange) {
      // An exchange is asked once per Pump, at the earliest in the one after its start.
      if (running->exchange->has_ended) Multi::TakeResult(*running);
    } else if (!running->easy) {
      multi_->Start(*running);
    }
  }

  int active = 0;
  // Doesn't wait for the network. TakeHeader and TakeBody are called from in here.
  curl_multi_perform(multi_->handle, &active);
  int left = 0;
  while (CURLMsg* message = curl_multi_info_read(multi_->handle, &left)) {
    if (message->msg != CURLMSG_DONE) continue;
    Multi::Running* running = nullptr;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &running);
    // Copied now because the message is no longer valid once its handle is removed below.
    const CURLcode result = message->data.result;
    long status = 0;
    double connected = 0;
    curl_easy_getinfo(message->easy_handle, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRETRANSFER_TIME, &connected);
    running->call->response.status = static_cast<int>(status);
    // A 404 is a response too, and its state is Finished. A transfer that broke off has none, even
    // if a status had arrived.
    running->call->has_response = result == CURLE_OK && status != 0;
    curl_multi_remove_handle(multi_->handle, message->easy_handle);
    if (result == CURLE_OK)
      running->End(HttpState::Finished);
    else if (result != CURLE_OPERATION_TIMEDOUT)
      running->End(HttpState::Error, curl_easy_strerror(result));
    else
      running->End(connected > 0 ? HttpState::TimedOut : HttpState::ConnectionTimedOut, curl_easy_strerror(result));
  }
  multi_->Deliver();
}

void Http::Multi::Deliver() {
  // The copy keeps each Running alive during its callbacks, and requests sent from them wait for
  // the next Pump.
  const auto now = running;  // callbacks may send and abort
  for (const auto& one : now) {
    if (one->request.on_progress && one->received != one->reported && one->easy && !one->aborted) {
      one->reported = one->received;
      curl_off_t length = 0;
      curl_easy_getinfo(one->easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
      // Curl gives -1 for an unknown length, which is passed on as 0.
      one->request.on_progress(one->received, std::max<curl_off_t>(length, 0));
    }
    if (!one->ended) continue;
    // Taken out before the call, so `done` comes once and an Abort from within it finds nothing.
    running.remove(one);
    if (one->done) one->done(*one->call);
  }
}

}  // namespace engine
