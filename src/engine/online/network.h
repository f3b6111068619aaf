// Network is what a test puts in the place of the machine's: servers in the same process, which answer on the test's
// clock and not on the machine's. Http and WebSocket ask it first, and go out themselves for addresses that it lacks.
#pragma once

#include <atomic>
#include <deque>
#include <memory>
#include <string>

#include "engine/online/http.h"

namespace engine {

class Network {
 public:
  struct Exchange {
    HttpCall result;                      // the client reads it once the exchange has ended
    std::atomic<bool> has_ended = false;  // clients may run on threads of their own
  };
  // A Socket is for the main thread only.
  struct Socket {
    enum class State { Connecting, Open, Broken, Closed };
    State state = State::Connecting;
    std::deque<std::string> to_server, to_client;
  };

  inline static std::atomic<Network*> stand_in = nullptr;

  virtual ~Network() = default;
  virtual std::shared_ptr<const Exchange> Send(const HttpRequest& request) = 0;
  virtual std::shared_ptr<Socket> Connect(const std::string& url) = 0;
};

}  // namespace engine
