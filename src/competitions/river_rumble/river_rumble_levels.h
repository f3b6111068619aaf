// While a river rumble is played on the champions' levels, they come in an order of its own. A player who joins again
// goes on in that order where the last round would have ended.
#pragma once

#include "competitions/river_rumble/river_rumble.h"
#include "competitions/tournaments/tmnt_champs.h"

namespace game {

class TmntChampsLevelsIteratorDecorator final : public ILevelsIterator {
 public:
  TmntChampsLevelsIteratorDecorator(const TmntChamps& tmnt, const RiverRumble& rumble);

  void Init(const ProtoLevelSequence& conf) override { iterator.Init(conf); }
  std::int32_t GetCount() override { return iterator.GetCount(); }
  const ConfM3LevelSequenceEntry& GetAt(std::int32_t index) override;

 private:
  TmntChampsLevelsIterator iterator;
  const RiverRumble& rr;
};

}  // namespace game
