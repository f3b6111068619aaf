// A queue through which scripts pass each other messages of four numbers.
#pragma once

#include <cstdint>
#include <deque>

#include "engine/base/engine_ns.h"

namespace game {

struct SyncChanEvent {
  std::int32_t type = 0, arg1 = 0, arg2 = 0, arg3 = 0;
};

class SyncChan {
 public:
  void Send(std::int32_t type, std::int32_t arg1, std::int32_t arg2, std::int32_t arg3) {
    events.push_back({type, arg1, arg2, arg3});
  }

  // Recv answers false and sets all four values to 0 when there is no message.
  bool Recv(std::int32_t& type, std::int32_t& arg1, std::int32_t& arg2, std::int32_t& arg3) {
    const bool received = !events.empty();
    const SyncChanEvent event = received ? events.front() : SyncChanEvent();
    if (received) events.pop_front();
    type = event.type;
    arg1 = event.arg1;
    arg2 = event.arg2;
    arg3 = event.arg3;
    return received;
  }

 private:
  std::deque<SyncChanEvent> events;
};

}  // namespace game
