/*
 * Plays a mahjong field without a view: every callback that waits for a continuation gets it at
 * once, and pairs come from the field's own hints.
 */
#include "testing/game/mahjong_player.h"

#include "records/events/mahjong_field.h"

namespace game {

MahjongPlayer::MahjongPlayer(Configs& configs, const ConfMahjongField& level, std::uint32_t seed)
    : field(std::make_shared<MahjongField>(configs, level, storage, "", false)) {
  storage.current_level_rseed = seed;
  field->SetTurnsLogic(&turns);
  field->CreateTiles();
  const auto go_on = [this](const MahjongField::Continuation& done) {
    done();
    field->Update();
  };
  field->OnMerged.Add([this](auto&, auto&) { field->Update(); });
  field->OnBox.Add([go_on](auto&, const auto& done) { go_on(done); });
  field->OnBonus.Add([go_on](auto&, auto&, const auto& done) { go_on(done); });
  for (auto* shuffle : {&field->OnShuffle, &field->OnShuffleRepartition})
    shuffle->Add([this](const auto& done) {
      ++shuffles;
      done();
    });
}

// Needs at least one hint. The hint is copied, as selecting the first tile may change the list.
// Choice 7 of 3 hints takes index 1; a hint that names one tile twice is selected once.
void MahjongPlayer::TakePair(std::size_t choice) {
  const MahjongHint pair = field->available_hints.at(choice % field->available_hints.size());
  field->OnSelect(*pair.tile_1);
  if (pair.tile_2 != pair.tile_1) field->OnSelect(*pair.tile_2);
}

int MahjongPlayer::Play() {
  int moves = 0;
  // Steps of 7 vary the choice: with 5 hints, the first moves take 0, 2 and 4.
  for (; !field->IsLevelComplete(); ++moves) TakePair(std::size_t(moves) * 7);
  return moves;
}

}  // namespace game
