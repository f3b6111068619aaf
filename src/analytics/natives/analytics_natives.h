// Script functions for reports, and for questions about the player, the time, tests, switches and offers.
#pragma once

namespace game {

class NativeList;

const NativeList& AnalyticsNatives();
const NativeList& PlayerInfoNatives();
const NativeList& OfferNatives();

}  // namespace game
