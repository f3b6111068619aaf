/*
 * Answers each offer sync with the gateway's time and the offers as they stand at that moment.
 */
#include "testing/gateway/update_offers_service.h"

#include "testing/gateway/gateway.h"

namespace game {

UpdateOffersService::UpdateOffersService(Gateway& gateway) {
  gateway.On<RPC_UPDATE_OFFER_SYNC>([this, &gateway](RPC_UPDATE_OFFER_SYNC& call) {
    call.rsp.stamp = std::uint32_t(gateway.now());
    call.rsp.available = offers;
  });
}

}  // namespace game
