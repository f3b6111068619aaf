// This file leads from the result back to the world, to another try, or to the next level. The board goes and comes
// only behind a fan.
#include "analytics/measurements/loading_time_measurement.h"
#include "analytics/stats_util.h"
#include "assets/assets.h"
#include "common/exception_handling.h"
#include "common/g.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "core/log.h"
#include "match3/flow/bonus_levels.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/mode/result/ui_m3_victory.h"
#include "match3/mode/start/ui_last_level.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/session/game_session.h"
#include "match3/view/ui_m3.h"
#include "records/world/locations.h"
#include "ui/loading/loading_tasks.h"
#include "ui/ui.h"
#include "world/idle/location_textures_manager.h"
#include "world/locations/location.h"
#include "world/scene/world_scene_context.h"

namespace game {

// M3LevelLeave may be asked for twice within a frame: by the back key, and by the button.
void GameModeM3::M3LevelLeave(Event outcome, std::uint32_t outcome_arg) {
  // The flag goes down before any task is submitted, so a second call finds it false and queues no
  // second reload. M3LevelBegin raises it; M3NextLevelReject lowers it without asking.
  if (!std::exchange(is_in_level, false)) return;
  StatsUtil::SetScreen(EnumScreenFunnel::M3LoadingExitLevel);
  // M3CheckNextLevel may already have remembered the game and cleared current_game. Remembering
  // again would put null into last_game, and ResolveLoadingUI would fall back to the Normal fan.
  if (current_game) RememberGame();
  env.loader->Submit(std::make_shared<LoadingTaskWithUIAsync>(
      ResolveLoadingUI(), [this] { ReloadLocation(); }, [this] { return env.loc_assets->IsReloadingLocation(); },
      [this] { OnReloadingCompleteAfterM3Leave(); }, [this, outcome, outcome_arg] { Fire(outcome, outcome_arg); }));
}

// M3LevelLeave and M3NextLevelReject both come through here. The cleanup is handed to the reload
// as a callback and isn't run by this method itself.
void GameModeM3::ReloadLocation() {
  loading_timer = std::make_unique<ProfilingTimer>("M3: Leave level, reload location",
                                                   LoadingTimeMeasurement(EnumGameLoadingInterval::M3LevelLeave));
  const Location* location = G::self->location_context->current_location();
  env.loc_assets->ReloadLocation(location ? location->proto->id : 0, [this] { DoCleanup(); });
}

// The windows go first, since the board was given a bare pointer to the session in its setup; only
// then is current_game cleared.
void GameModeM3::DoCleanup() {
  UI::Close<UIM3VictorySummaryBase>();
  UI::Close<UIM3LevelDescription>({.immediately = true});
  CloseM3UI(true);
  // After M3NextLevelReject current_game is null here already, while after a plain leave it still
  // points to the level played.
  Fire(Event::OutroFieldDestroyed);
  Log::Info("current_game = null, cleanup");
  current_game = nullptr;
  // This takes back the mark pushed by M3LevelBegin. Retries and next levels push none, so a whole
  // row of boards needs just this one pop.
  Assets::PopMark();
  Assets::UnloadUnused(UIM3::ASSETS_M3_MARK, AssetUnloadMode::Everything);
  ExceptionHandling::auto_send_engine_user_report = false;
}

void GameModeM3::OnReloadingCompleteAfterM3Leave() {
  Fire(Event::OutroLoadingComplete);
  // The timer made in ReloadLocation is held until now, so that it spans the whole reload.
  loading_timer = nullptr;
}

// The same session is offered again; Prepare isn't called, so nothing in it is renewed except what
// M3LevelRetry and OpenM3UI set.
void GameModeM3::M3RetryDialog() {
  UIM3LevelDescription::Open(
      current_game, [this] { M3LevelRetry(); }, [this] { M3LevelLeaveRegular(); }, false);
}

// Lives may have been endless for the last try, and be counted again by now.
void GameModeM3::M3LevelRetry() {
  // Tick may have written LivesCostFree into this very session, and it would stay there for the
  // new try.
  current_game->lives_cost = CalculateLivesCost(*current_sequence());
  G::self->location_context->bgm.ResumeMusicForMode(BackgroundMusicManager::Mode::M3);
  LoadBoardAnew();
}

// Retry and next level share this way. The fan waits as long as no UIM3 is active. LoadingTaskM3
// isn't used, so LoadingStarted and LoadingComplete aren't fired.
void GameModeM3::LoadBoardAnew() {
  env.loader->Submit(std::make_shared<LoadingTaskWithUIAsync>(
      ResolveLoadingUI(), [this] { DoRetry(); }, [] { return UIM3::active == nullptr; }));
}

void GameModeM3::DoRetry() {
  // ui_m3 must be let go before OpenM3UI stores the new window in it.
  CloseM3UI(true);
  OpenM3UI();
}

void GameModeM3::SaveM3Next(LevelSequence* sequence, BonusLevels* bonus_lvls) {
  next_sequence = sequence;
  bonus_levels = bonus_lvls;
}

void GameModeM3::M3CheckNextLevel() {
  if (!next_sequence && !bonus_levels) return M3LevelLeaveRegular();
  // RememberGame must come before the clearing: it keeps the ended session owned and lets the fan
  // still know its difficulty.
  RememberGame();
  Log::Info("current_game = null, PlayNext check");
  current_game = nullptr;
  ExceptionHandling::auto_send_engine_user_report = false;
  // Both choices are emptied before use, so neither can lead a later check. A bonus wins over a
  // sequence; without a bonus the sequence can't be null, because the first line has left in that
  // case.
  LevelSequence* const sequence = std::exchange(next_sequence, nullptr);
  if (BonusLevels* const bonus = std::exchange(bonus_levels, nullptr))
    ContinueMode(*bonus);
  else if (!sequence->IsComplete())
    ContinueMode(*sequence);
  else
    UILastLevel::Open([this] { M3NextLevelReject(); });
}

void GameModeM3::ContinueMode(BonusLevels& levels) {
  if (!levels.sequence) return M3NextLevelReject();
  if (!Prepare(*levels.sequence)) return M3LevelLeaveOutOfLives();
  // Prepare creates the session that this writes to, so the order can't be turned round.
  current_game->SetBonusLevels(&levels);
  OpenNextLevelDescription();
}

// ContinueMode leads home when there are no lives for the next level, for more can be had there.
void GameModeM3::ContinueMode(LevelSequence& sequence) {
  if (!Prepare(sequence)) return M3LevelLeaveOutOfLives();
  OpenNextLevelDescription();
}

void GameModeM3::OpenNextLevelDescription() {
  UIM3LevelDescription::Open(
      current_game, [this] { M3LevelPlayNext(); }, [this] { M3NextLevelReject(); }, true);
}

void GameModeM3::M3LevelPlayNext() {
  // Prepare has already swapped current_game, so the count goes to the sequence about to be
  // played, not to the one just finished.
  current_sequence()->conductor.IncAmountLevelsInRow();
  G::self->location_context->bgm.ResumeMusicForMode(BackgroundMusicManager::Mode::M3);
  Fire(Event::IntroConfirmed);
  last_game = nullptr;
  LoadBoardAnew();
}

void GameModeM3::M3NextLevelReject() {
  is_in_level = false;
  // The fan is chosen while current_game still points to the refused level. After UILastLevel
  // there is no such level, and last_game decides.
  const WindowClass& loading_ui = ResolveLoadingUI();
  Log::Info("current_game = null, Rejected PlayNext level");
  current_game = nullptr;
  Assets::UnloadUnused(UIM3::ASSETS_M3_MARK, AssetUnloadMode::Everything);
  env.loader->Submit(std::make_shared<LoadingTaskWithUIAsync>(
      loading_ui, [this] { ReloadLocation(); }, [this] { return env.loc_assets->IsReloadingLocation(); },
      [this] { OnReloadingCompleteAfterM3Leave(); }, [this] { Fire(Event::OutroDone); }));
}

// A lost level is offered again instead.
bool GameModeM3::PlayNext() {
  if (!current_game || !current_game->is_win) return false;
  // Either attempt only stores its choice in next_sequence or bonus_levels; M3CheckNextLevel acts
  // on it later.
  return TryPlayNextInChampsTmnt() || TryPlayNextMainLevelSequence();
}

bool GameModeM3::TryPlayNextInChampsTmnt() {
  const auto* champs = current_game ? current_game->FindLastAttachedTmnt<TmntChamps>() : nullptr;
  if (!champs || champs->SecondsLeft(G::GetTimeStamp()) == 0) return false;
  next_sequence = &champs->GetLevelSequence();
  return true;
}

bool GameModeM3::TryPlayNextMainLevelSequence() {
  LevelSequence* const played = current_sequence();
  LevelSequenceManager& levels = *G::self->m3_levels;
  LevelSequence* const main = levels.GetMainSequence();
  // Only a main or a bonus level leads on to the main sequence, so after a bonus level the player
  // returns to it.
  if (!played || !main || (!played->is_bonus && !played->is_main)) return false;
  if (main->IsComplete() || !main->conductor.CanStayInGameMode()) return false;
  const std::uint32_t number = main->GetLevelNumber();
  BonusLevels* const bonus = levels.GetBonusLevels();
  if (bonus && bonus->HasBonusOnLevel(number)) {
    // Suppose the main sequence stands at level 40: with a bonus on 40, that bonus is activated
    // and saved, and level 40 itself waits; without one, level 40 is next.
    bonus->ActivateBonusLevel(bonus->GetBonusOnLevel(number), number);
    bonus_levels = bonus;
  } else {
    next_sequence = main;
  }
  return true;
}

}  // namespace game
