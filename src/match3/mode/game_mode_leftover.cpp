// A level that was being played when the game stopped. Whoever closes the game to escape a loss has lost.
#include "common/g.h"
#include "common/side_activities.h"
#include "competitions/tournaments/tmnt_champs.h"
#include "core/log.h"
#include "core/text/format.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"
#include "progression/inventory/inventory.h"
#include "records/match3/rules.h"
#include "records/save/levels.h"
#include "save/configs.h"
#include "save/settings_of.h"

namespace game {
namespace {

// The order matches the three instant booster slots of the saved row. Each slot stores its id
// beside the amount, and settling reads the id from the row, not from here.
constexpr EnumStock INSTANT_BOOSTERS[] = {EnumStock::M3_BOOSTER_BURNING_HAMMER,
                                          EnumStock::M3_BOOSTER_BURNING_SLEDGEHAMMER,
                                          EnumStock::M3_BOOSTER_BURNING_GLOVE};

// The champions play in an order that comes from a seed: the level that was being played is found by it.
void ReplicateIterator(LevelSequence& sequence, const DataM3PendingSession& row) {
  // Rows of other kinds leave the sequence with the iterator it has.
  if (row.sequence_iterator != EnumM3LevelSequenceIterator::TmntChamps) return;
  sequence.SetLevelsIterator(std::make_unique<TmntChampsLevelsIterator>(
      std::int32_t(row.sequence_iterator_arg), SettingsOf<ConfTmnt>(sequence.configs, "@tmnt").champs));
}

}  // namespace

void GameModeM3::SaveLeftoverSessions(std::vector<DataM3PendingSession>& list) const {
  // Before the first turn the phase is Idle and nothing is at stake; once Finished, the level
  // needs no settling. In both cases the list is left as it was given, not cleared.
  if (!current_game || current_game->phase != M3GameSession::Phase::Active) return;
  const M3GameSession& game = *current_game;
  const auto spent = [&](int i) { return game.GetSpentBoosterAmount(std::uint32_t(INSTANT_BOOSTERS[i])); };
  list.clear();
  DataM3PendingSession& row = list.emplace_back();
  row.level_sequence_id = current_sequence()->id;
  row.booster_1 = game.GetSelectedBoosterIdAt(0);
  row.booster_2 = game.GetSelectedBoosterIdAt(1);
  row.booster_3 = game.GetSelectedBoosterIdAt(2);
  row.instant_booster_1 = std::uint32_t(INSTANT_BOOSTERS[0]);
  row.instant_booster_1_amount = spent(0);
  row.instant_booster_2 = std::uint32_t(INSTANT_BOOSTERS[1]);
  row.instant_booster_2_amount = spent(1);
  row.instant_booster_3 = std::uint32_t(INSTANT_BOOSTERS[2]);
  row.instant_booster_3_amount = spent(2);
  row.turns_taken = game.turns_taken;
  game.goals.Save(row);
  // For other iterators the cast gives null, and the row keeps its default kind, which
  // ReplicateIterator passes over.
  if (const auto* champs = dynamic_cast<const TmntChampsLevelsIterator*>(&current_sequence()->levels())) {
    row.sequence_iterator = EnumM3LevelSequenceIterator::TmntChamps;
    // The sign survives the trip: a seed of -1 is stored as 4294967295 and cast back to -1 by
    // ReplicateIterator.
    row.sequence_iterator_arg = std::uint32_t(champs->GetSeed());
  }
  row.flag_used_free_booster = game.used_free_ad_booster;
  row.lives_cost_proto_id = game.lives_cost.proto_id;
  row.lives_cost_amount = game.lives_cost.amount;
  // The tag is saved because the sequence may carry another one by the time the loss is settled.
  row.ab_audience_tag = current_sequence()->audience_tag;
}

void GameModeM3::ProcessLeftoverSessions(LevelSequenceManager& levels, const std::vector<DataM3PendingSession>& list) {
  for (const DataM3PendingSession& row : list) {
    // The try stands inside the loop, so a row whose sequence can't be found or settled is logged
    // and the remaining rows still get their turn.
    try {
      SettleLeftoverSession(levels.GetSequenceById(row.level_sequence_id), row);
    } catch (const std::exception& error) {
      Log::ErrorRemoteWithStack(Format("Failed to track rage quit for level sequence by id {0}: {1}, skipping",
                                       {row.level_sequence_id, error.what()}));
    }
  }
  Log::Info("current_game = null, During loading");
  // Settling leaves current_game on the last row's session; left so, the mode would seem to be in
  // a level.
  current_game = nullptr;
}

// An interrupted level is rebuilt as a session without a board, filled from the row, and then
// passed through the usual loss tracking.
void GameModeM3::SettleLeftoverSession(LevelSequence& sequence, const DataM3PendingSession& row) {
  ReplicateIterator(sequence, row);
  session = std::make_shared<M3GameSession>(*this, sequence,
                                            std::make_shared<M3GameSession::BoosterIds>(env.rules->start_boosters),
                                            G::self->side_activities->ThoseWhoFollowInterruptedLevels());
  M3GameSession& game = *session;
  // The tracking below works on current_game, so it must be set first; TrackUsedBoosters would
  // silently count nothing without it.
  current_game = &game;
  game.SelectBoosters(M3GameSession::BoosterIds{row.booster_1, row.booster_2, row.booster_3});
  game.turns_taken = row.turns_taken;
  game.used_free_ad_booster = row.flag_used_free_booster != 0;
  game.lives_cost = IInventory::MakeItem(row.lives_cost_proto_id, row.lives_cost_amount);
  // Selected boosters count one each and instant ones by their saved amount: a glove spent twice
  // adds 2, and an amount of 0 adds nothing.
  TrackSelectedBoostersAsUsed();
  TrackUsedBoosters(row.instant_booster_1, row.instant_booster_1_amount);
  TrackUsedBoosters(row.instant_booster_2, row.instant_booster_2_amount);
  TrackUsedBoosters(row.instant_booster_3, row.instant_booster_3_amount);
  game.goals.Load(row);

  // The loss is tracked under the tag the level was played with; afterwards the sequence gets its
  // present tag back.
  const auto tag = std::exchange(sequence.audience_tag, row.ab_audience_tag);
  game.AttachToM3(nullptr);
  MetaGameTrackLoss();
  game.DetachFromM3(nullptr);
  sequence.audience_tag = tag;
}

}  // namespace game
