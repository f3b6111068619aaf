#include "net/clubs_api.h"

#include "common/settings.h"
#include "net/server_api.h"
#include "records/autogen_bundle.h"
#include "records/net/club_calls.h"
#include "records/net/club_room_calls.h"

namespace game {
namespace {

// Later versions of the game may say in a room what this one doesn't know. It is read as a message without a meaning,
// or else the whole history would be lost with it.
Poly<BaseMetaStruct> CreateRecord(std::uint32_t class_id) {
  Poly<BaseMetaStruct> known = AutogenBundle::createById(class_id);
  return known ? std::move(known) : Poly<BaseMetaStruct>(ClubRoomMessage());
}

}  // namespace

ClubsAPI::ClubsAPI(ServerAPI& server_api, HttpClientWS::Clock get_time, bool use_server)
    : server_api(&server_api),
      use_server(use_server),
      http_ws(Settings::CLUBS_GATEWAY, std::move(get_time), CreateRecord) {}

float ClubsAPI::GetTimeoutFor(const IRpc* call) {
  return dynamic_cast<const RPC_CLUB_LIST*>(call) ? CALL_TIMEOUT_INCREASED_SEC : HttpClientWS::CALL_TIMEOUT_SEC;
}

Task<bool> ClubsAPI::Call(IRpc& call) {
  const std::weak_ptr life = this->life;
  OnCallStart(call);
  const bool ok = co_await DoCall(call, life);
  if (!life.expired()) OnCallOver(call);
  co_return ok;
}

Task<bool> ClubsAPI::DoCall(IRpc& call, std::weak_ptr<const char> life) {
  if (!use_server) {
    call.setError(std::make_unique<RemoteError>(EnumRpcError::NET_ERROR, "No server"));
    co_return false;
  }
  const std::string ticket = co_await server_api->TryGetSessionTicket(false);
  if (life.expired()) {
    call.setError(std::make_unique<RemoteError>(EnumRpcError::NET_ERROR, "Disconnected"));
    co_return false;
  }
  if (ticket.empty()) {
    call.setError(std::make_unique<RemoteError>(EnumServerError::BAD_AUTH, "No session ticket"));
    co_return false;
  }
  call.SetTicket(ticket);
  const bool ok = co_await http_ws.Call(call, GetTimeoutFor(&call), HttpClientWS::CONNECT_TIMEOUT_SEC);
  if (!ok && !life.expired()) http_ws.Disconnect();
  co_return ok;
}

}  // namespace game
