/*
 * Chooses what the player plays next, in a fixed order: a match-3 game that is already running
 * decides for itself, then comes a bonus tied to the current level number, then the main sequence,
 * then TmntChamps. HasNextLevel answers from the same sources without opening anything, so a new
 * source has to be added to both.
 */
#include "world/next_level.h"

#include "common/g.h"
#include "common/game_loop.h"
#include "competitions/competition_windows.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/game_mode_m3.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

// Null without a hub, without an allowed TmntChamps, or while it is being counted, so callers need
// a single check.
TmntChamps* FindActiveChamps() {
  const TmntHub* hub = G::self->tmnt_hub.Get();
  auto* champs = hub ? hub->FindAllowed<TmntChamps>() : nullptr;
  return champs && !TmntExtensions::IsBeingCounted(*champs) ? champs : nullptr;
}

}  // namespace

bool UIM3Helper::IsActiveTmntChamps() {
  return FindActiveChamps() != nullptr;
}

bool UIM3Helper::TryPlayTmntChampsNextLevel() {
  TmntChamps* champs = FindActiveChamps();
  if (!champs) return false;
  OpenTmntChamps(*champs);
  return true;
}

bool UIM3Helper::HasNextLevel() {
  const LevelSequenceManager* const levels = G::self->m3_levels.Get();
  LevelSequence* const main = levels ? levels->FindMainSequence() : nullptr;
  // A missing manager or sequence also answers true, which is why levels is not null below.
  if (!main || !main->IsComplete()) return true;
  const BonusLevels* const bonus = levels->GetBonusLevels();
  return (bonus && bonus->HasBonusOnLevel(main->GetLevelNumber())) || IsActiveTmntChamps();
}

bool UIM3Helper::PlayNextLevel(bool show_last_level) {
  LevelSequenceManager* levels = G::self->m3_levels.Get();
  GameModeIdle* idle = G::self->idle_mode.Get();
  LevelSequence* main = levels && idle ? levels->GetMainSequence() : nullptr;
  if (!main) return false;
  if (G::self->game_loop->current_mode() == GameMode::M3 && idle->m3_mode->current_game)
    return idle->m3_mode->PlayNext();
  const std::uint32_t number = main->GetLevelNumber();
  if (BonusLevels* bonus = levels->GetBonusLevels(); bonus && bonus->HasBonusOnLevel(number)) {
    bonus->ActivateBonusLevel(bonus->GetBonusOnLevel(number), number);
    idle->PlayM3Bonus(*bonus);
    return true;
  }
  if (!main->IsComplete()) {
    idle->PlayM3(*main);
    return true;
  }
  // Reached only when the main sequence is complete.
  if (TryPlayTmntChampsNextLevel()) return true;
  if (show_last_level) idle->PlayM3(*main);  // which says that none is left
  return false;
}

}  // namespace game
