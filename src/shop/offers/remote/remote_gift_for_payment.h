// Changes that a remote offer makes to the record of the gifts for payments.
#pragma once

#include <optional>

#include "records/offers/multipliers.h"
#include "shop/offers/remote/remote_offer.h"

namespace game::RemoteGiftForPayment {

// Apply returns the record with the remote offer's changes, or nothing if the remote offer names goods that the game
// doesn't know.
std::optional<ConfSpecialOfferGiftForPayment> Apply(const loom::RemoteOffer& remote,
                                                    ConfSpecialOfferGiftForPayment conf);
bool IsSane(const loom::RemoteOffer& remote);

}  // namespace game::RemoteGiftForPayment
