#include "testing/gateway/identity_service.h"

#include "records/net/account_calls.h"
#include "records/net/offer_calls.h"
#include "records/net/save_calls.h"
#include "records/net/service_calls.h"
#include "records/net/social_calls.h"
#include "save/configs.h"
#include "testing/gateway/account_service.h"
#include "testing/gateway/gateway.h"

namespace game {

IdentityService::IdentityService(Gateway& gateway) : gateway(gateway) {
  game_of_other.ext_id = "other";
  game_of_other.player.id = OTHER_PLAYER_ID;
  game_of_other.levels.emplace_back().level_sequence_proto_id = Configs::ID("@m3/sequences/main");
  game_of_other.items.emplace_back().proto_id = Configs::ID("@item/stock/money");
  ServeIdentities();
  ServeTransferCodes();
  ServeSocialPlayers();
  ServeDeletions();
}

void IdentityService::ServeIdentities() {
  gateway.On<RPC_TRY_ADD_IDENTITY>([this](auto& call) {
    if (!identities_of_other.contains(call.req.id_value)) return;
    call.rsp.error = RpcErrorAddIdentity::EXISTS;
    call.rsp.conflict_player_id = OTHER_PLAYER_ID;
  });
  gateway.On<RPC_GET_IDENTITY>([this](auto& call) {
    if (!identities_of_other.contains(call.req.id_value)) return;
    call.rsp.player_id = OTHER_PLAYER_ID;
    call.rsp.level = 24;
    call.rsp.coins = 3800;
    call.rsp.last_online = gateway.now();
  });
  gateway.On<RPC_RESTORE_GAME>([this](auto& call) {
    if (call.req.keep_my_data)
      identities_of_other.erase(call.req.id_value);
    else
      call.rsp.restored = game_of_other;
  });
  gateway.On<RPC_SIWA_GET_REFRESH_TOKEN>([](auto& call) { call.rsp.siwa_refresh_token = REFRESH_TOKEN; });
  gateway.On<RPC_SIWA_REVOKE_ACCESS>([](auto&) {});
}

void IdentityService::ServeTransferCodes() {
  gateway.On<RPC_ACCOUNT_TRANSFER_CODE_REQUEST>([](auto& call) { call.rsp.account_transfer_code = OWN_CODE; });
  gateway.On<RPC_ACCOUNT_TRANSFER_CODE_REDEEM>(
      [this](auto& call) { redeemed_codes.insert(call.req.account_transfer_code); });
  gateway.On<RPC_ACCOUNT_TRANSFER_CODE_LOOKUP>([this](auto& call) {
    using enum EnumAccountTransferCodeState;
    const std::string& code = call.req.account_transfer_code;
    call.rsp.status = redeemed_codes.contains(code)            ? Redeemed
                      : code == OWN_CODE || code == OTHER_CODE ? Ready
                                                               : NotFound;
    call.rsp.player_id = code == OWN_CODE ? AccountService::PLAYER_ID : OTHER_PLAYER_ID;
  });
}

void IdentityService::ServeSocialPlayers() {
  gateway.On<RPC_GET_SOC_IDS>([this](auto& call) {
    for (const std::uint32_t id : call.req.player_ids)
      call.rsp.soc_ids.push_back(players.contains(id) ? players.at(id).soc_id : "");
  });
  gateway.On<RPC_GET_SOCIAL_PLAYERS>([this](auto& call) {
    for (const std::uint32_t id : call.req.ids)
      if (players.contains(id)) call.rsp.players.push_back(players.at(id));
  });
}

void IdentityService::ServeDeletions() {
  gateway.On<RPC_ACCOUNT_DELETING_SYNC>([this](auto& call) {
    if (deletions.empty()) deletions = call.req.list;
    call.rsp.list = deletions;
  });
  gateway.On<RPC_ACCOUNT_DELETING_START>([this](auto& call) { deletions = {call.req.info}; });
  gateway.On<RPC_ACCOUNT_DELETING_CANCEL>([this](auto&) { deletions.clear(); });
}

void IdentityService::RequestAccountDeletion(Done done) {
  const double now = gateway.now();
  done({Ticket{.id = 4711, .created_at = now, .cancel_until = now + DAYS_TO_CANCEL * 86'400.0}, support_error});
}

void IdentityService::CancelAccountDeletion(std::int64_t, Done done) {
  done({std::nullopt, support_error});
}

}  // namespace game
