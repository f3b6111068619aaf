/*
 * Tries the sources of levels in a fixed order, and gives null when there is no main sequence, or
 * when the main one is complete and no champions' tournament is active and allowed.
 */
#include "competitions/tournaments/ui_tmnt_helper.h"

#include "match3/flow/level_sequence_manager.h"

namespace game {

LevelSequence* UITmntHelper::GetMainOrChampsSequence(const TmntHub& hub, LevelSequenceManager& levels) {
  LevelSequence* const main = levels.FindMainSequence();
  if (!main) return nullptr;
  const BonusLevels* const bonus = levels.GetBonusLevels();
  // A due bonus is checked before completeness, so it wins even over a finished main sequence.
  if (bonus && bonus->HasBonusOnLevel(main->GetLevelNumber())) return bonus->sequence.get();
  if (!main->IsComplete()) return main;
  const auto* const champs = hub.FindAvailable<TmntChamps>();
  return champs && TmntExtensions::IsActive(*champs) && champs->IsAllowed() ? &champs->GetLevelSequence() : nullptr;
}

}  // namespace game
