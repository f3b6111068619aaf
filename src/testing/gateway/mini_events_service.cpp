/*
 * Answers the mini-events sync with the gateway's current time and the whole list that a test has
 * planned.
 */
#include "testing/gateway/mini_events_service.h"

#include "records/net/mesa_calls.h"
#include "testing/gateway/gateway.h"

namespace game {

MiniEventsService::MiniEventsService(Gateway& gateway) {
  gateway.On<RPC_MESA_SYNC>([this, &gateway](RPC_MESA_SYNC& call) {
    call.rsp.stamp = std::uint32_t(gateway.now());
    call.rsp.available = planned;
  });
}

}  // namespace game
