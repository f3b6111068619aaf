/*
 * Answers the battle pass sync with the gateway's time and whatever seasons holds at the moment of
 * the call.
 */
#include "testing/gateway/battle_pass_service.h"

#include "records/net/battle_pass_calls.h"
#include "testing/gateway/gateway.h"

namespace game {

BattlePassService::BattlePassService(Gateway& gateway) {
  gateway.On<RPC_BATTLE_PASS_SYNC>([this, &gateway](RPC_BATTLE_PASS_SYNC& call) {
    call.rsp.stamp = std::uint32_t(gateway.now());
    call.rsp.available = seasons;
  });
}

}  // namespace game
