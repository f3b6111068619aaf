#include "competitions/river_rumble/river_rumble_levels.h"

#include <algorithm>

#include "competitions/tournaments/tmnt_hub.h"

namespace game {

TmntChampsLevelsIteratorDecorator::TmntChampsLevelsIteratorDecorator(const TmntChamps& tmnt, const RiverRumble& rumble)
    : iterator(rumble.seed, tmnt.Hub().config().champs), rr(rumble) {}

// Past the end it begins anew, once.
const ConfM3LevelSequenceEntry& TmntChampsLevelsIteratorDecorator::GetAt(std::int32_t index) {
  const std::int32_t count = iterator.GetCount(), shifted = index + rr.offset_progress;
  return iterator.GetAt(shifted < count ? shifted : std::min(shifted - count, count - 1));
}

}  // namespace game
