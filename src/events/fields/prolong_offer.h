// The offer that sells more time for an event.
#pragma once

namespace game {

class GvntBase;
class SpecialOffer;

SpecialOffer* FindProlongOffer(const GvntBase& gvnt);  // none unless the event has one

}  // namespace game
