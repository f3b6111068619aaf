// Plays a level of mahjong to its end, with nobody who shows it.
#pragma once

#include <memory>

#include "events/mahjong/mahjong_field.h"
#include "events/mahjong/mahjong_level_storage.h"
#include "events/mahjong/mahjong_turns.h"

namespace game {

class MahjongPlayer {
 public:
  MahjongPlayer(Configs& configs, const ConfMahjongField& level, std::uint32_t seed);
  MahjongPlayer(const MahjongPlayer&) = delete;

  void TakePair(std::size_t choice = 0);  // or open a box; of the moves that there are
  int Play();                             // the number of moves

  int shuffles = 0;

 private:
  struct FreeTurns final : IMahjongFieldTurnsLogic {
    bool CanMakeTurn() const override { return true; }
    void MakeTurn() override {}
  };

  MahjongLevelSequenceStorage storage{EnumMahjongFieldTag{}};
  FreeTurns turns;

 public:
  const std::shared_ptr<MahjongField> field;
};

}  // namespace game
