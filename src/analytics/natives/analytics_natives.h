// What scripts report, and what they may ask of the player, the time, tests, switches and offers.
#pragma once

namespace game {

class NativeList;

const NativeList& AnalyticsNatives();
const NativeList& PlayerInfoNatives();
const NativeList& OfferNatives();

}  // namespace game
