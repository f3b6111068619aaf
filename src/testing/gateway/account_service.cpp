/*
 * Registers the answers that a starting game needs: some calls are accepted with an untouched
 * response, others get the fixed player, and error reports are collected. The handlers keep this,
 * so the service must live as long as they can be called.
 */
#include "testing/gateway/account_service.h"

#include "records/net/account_calls.h"
#include "records/net/save_calls.h"
#include "testing/gateway/gateway.h"

namespace game {

AccountService::AccountService(Gateway& gateway) {
  const auto agree = [](IRpc&) {};
  gateway.On<RPC_CHECK_CLIENT_VERSION>(agree);
  gateway.On<RPC_CHECK_SAVE_CONFLICT>(agree);
  gateway.On<RPC_CHECK_QA_USER>(agree);
  gateway.On<RPC_TRY_ADD_IDENTITY>(agree);
  gateway.On<RPC_SAVE_GAME>(agree);
  gateway.On<RPC_CREATE_PLAYER>([&gateway](RPC_CREATE_PLAYER& call) {
    call.rsp.player_id = PLAYER_ID;
    call.rsp.ext_id = EXT_ID;
    call.rsp.stamp = gateway.now();
  });
  gateway.On<RPC_LOGIN>([](RPC_LOGIN& call) { call.rsp.ticket = TICKET; });
  gateway.On<RPC_EMERGENCY_GET_SAVE>([this](RPC_EMERGENCY_GET_SAVE& call) {
    // Until a test sets emergency_save, the call is refused instead of answered with an empty
    // save.
    if (!emergency_save) throw Gateway::Refusal{};
    call.rsp.data = *emergency_save;
  });
  gateway.OnWeb("/gateway_clienterror", [this](const engine::HttpRequest& request) {
    client_errors.push_back(request.body);
    return HttpResponse{.status = 200};
  });
}

}  // namespace game
