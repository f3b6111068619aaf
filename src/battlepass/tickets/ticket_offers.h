// Where players are offered the season's golden ticket outside of the season's own windows.
#pragma once

#include <memory>

#include "common/side_activities.h"

namespace game {

class BattlePassHub;

std::shared_ptr<void> OfferTicketIn(const OfferSpot& spot, const BattlePassHub& hub);  // what it shows; none: nothing

}  // namespace game
