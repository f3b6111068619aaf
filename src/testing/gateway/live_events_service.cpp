#include "testing/gateway/live_events_service.h"

#include "records/net/gvnt_calls.h"
#include "testing/gateway/gateway.h"

namespace game {

LiveEventsService::LiveEventsService(Gateway& gateway) : gateway(gateway) {
  events.reserve(20);  // tests keep references
  gateway.On<RPC_GVNT_SYNC>([this](RPC_GVNT_SYNC& call) {
    call.rsp.stamp = this->gateway.now();
    call.rsp.available = events;
  });
}

GvntInfo& LiveEventsService::Announce(EnumGvntType type, std::uint32_t duration) {
  GvntInfo& event = events.emplace_back();
  event.id = std::uint32_t(events.size());
  event.type = type;
  event.status = EnumGvntStatus::Active;
  event.ctime = event.stime = event.srtime = gateway.now();
  event.ftime = event.stime + duration;
  return event;
}

void LiveEventsService::End(GvntInfo& event) const {
  event.status = EnumGvntStatus::Finished;
  event.ftime = event.frtime = gateway.now();
}

}  // namespace game
