// HTTP requests that run beside the frames: nothing blocks, and every callback comes on the main thread from Pump.
//
// Certificates are always checked. A request's state can be polled; its callback, if any, comes once, when it has
// ended.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/url_encoding.h"  // bodies are often forms

namespace engine {

enum class HttpState { Initial, Queued, Processing, Finished, Error, Aborted, ConnectionTimedOut, TimedOut };
std::string_view NameOf(HttpState state);

struct HttpRequest {
  std::string method = "GET";
  std::string url;
  std::vector<std::pair<std::string, std::string>> headers;
  std::string body;
  double connect_timeout = 20;                      // seconds; 0 or less: the library's own
  double timeout = 60;                              // of the whole request; 0 or less: as long as bytes come
  std::size_t largest_body = std::size_t{4} << 20;  // after inflating; a longer reply ends the request with an error
  // `on_data` takes the body piece by piece instead of HttpResponse::body; false ends the request with an error.
  std::function<bool(std::string_view piece)> on_data;
  std::function<void(std::int64_t received, std::int64_t length)> on_progress;  // length 0: not announced
};

struct HttpResponse {
  int status = 0;
  std::string status_text;
  std::vector<std::pair<std::string, std::string>> headers;
  std::string body;

  bool IsSuccess() const { return status >= 200 && status < 300; }
  // Header compares names without regard to case; it is empty when the header is absent.
  std::string_view Header(std::string_view name) const;
};

class HttpCall {
 public:
  HttpState state = HttpState::Initial;
  std::string error;  // what went wrong, in the library's words
  HttpResponse response;
  bool has_response = false;  // the server answered, with whatever status

  bool IsDone() const { return state >= HttpState::Finished; }
  bool IsError() const { return state > HttpState::Finished || (IsDone() && response.status >= 400); }
};

class Http {
 public:
  using Done = std::function<void(const HttpCall&)>;

  Http();
  ~Http();
  Http(const Http&) = delete;
  Http& operator=(const Http&) = delete;

  std::shared_ptr<const HttpCall> Send(HttpRequest request, Done done = {});
  void Abort(const std::shared_ptr<const HttpCall>& call);  // its callback comes with the next Pump
  // Pump moves every request on and delivers what has ended. It is called once a frame.
  void Pump();

  // TrustOnly puts this certificate authority (a PEM file) in place of the system's; tests sign their own server with
  // it.
  void TrustOnly(std::string pem_file);

 private:
  struct Multi;
  std::unique_ptr<Multi> multi_;
};

}  // namespace engine
