// The tags that some special offers show in the bank.
#pragma once

#include <string>

#include "records/offers/base.h"

namespace game {

// GetBankSlotTag names the child of a bank slot, in its normal and in its compact layout, that shows the offer's tag.
// It is empty for an offer without one.
std::string GetBankSlotTag(const ConfSpecialOffer& offer);
std::string GetBankSlotCompactTag(const ConfSpecialOffer& offer);

}  // namespace game
