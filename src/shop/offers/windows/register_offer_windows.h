// The windows of special offers.
#pragma once

namespace game {

void RegisterOfferWindows();

}  // namespace game
