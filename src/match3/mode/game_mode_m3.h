// GameModeM3 is the way through one match-3 level: the choice of boosters, the loading, the board, the result with all
// that follows from it, and from there to the next level, to another try, or back to the world.
//
// Its sources follow that way: game_mode_m3.cpp up to the first move, game_mode_result.cpp from the last one to the
// result windows, game_mode_leave.cpp on from there; game_mode_leftover.cpp is for levels that the game never saw the
// end of.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "common/events_system.h"
#include "common/settled_items.h"
#include "core/time/profiling_timer.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/scene/component.h"
#include "match3/sim/spawning/shuffle_bag.h"
#include "records/shared/shared.h"

namespace game {

class AdsSurpriseBoxReward;
class BonusLevels;
class IInventory;
class IRemoteSwitch;
class LevelSequence;
class LevelSequenceManager;
class Limits;
class LoadingTasksManager;
class LocationTexturesManager;
class M3BoostersInventory;
class M3GameSession;
class M3IConfRepo;
class M3ISpawnAssistant;
class M3Tutorial;
class MesaManager;
class OfferSurpriseBoxReward;
class PeriodicRegenerator;
class UIM3;
class UIQueue;
class WindowClass;
struct DataM3PendingSession;
struct InventoryEvent;
struct M3ConfRules;
struct M3ContinueOffer;

class GameModeM3 : public Component {
 public:
  enum class Event : std::int32_t {
    IntroShown = 0,
    IntroCancelled = 1,
    IntroConfirmed = 2,
    LoadingStarted = 3,
    LoadingComplete = 4,
    OutroFieldDestroyed = 5,
    OutroDone = 6,
    OutroLoadingComplete = 7,
    NotEnoughLives = 8,
    SessionStart = 9,
    SessionEnd = 10,
  };
  using EventData = EventsSystem<Event>::Payload;
  enum class LastGameResult : std::int32_t { NONE = 0, WIN = 1, LOSE = 2 };

  static constexpr std::uint32_t ARG_OUTRO_NO_LIVES = 0xDEAD;
  static constexpr std::uint32_t ARG_SESSION_LOST = 0;
  static constexpr std::uint32_t ARG_SESSION_WON = 1;

  // The environment outlives the mode.
  struct Environment {
    const M3ConfRules* rules = nullptr;
    IInventory* inventory = nullptr;
    LoadingTasksManager* loader = nullptr;
    PeriodicRegenerator* player_lives = nullptr;
    Limits* limits = nullptr;
    std::function<std::uint32_t()> time_getter;
    LocationTexturesManager* loc_assets = nullptr;
    std::function<IRemoteSwitch*()> remote_switch;  // the present one
  };

  GameModeM3();
  ~GameModeM3() override;
  GameModeM3(const GameModeM3&) = delete;

  void Init(Environment environment);
  void Tick();                                          // once a frame while a level is on the screen
  void Reset() { current_game = last_game = nullptr; }  // their levels go

  // Starting a level. Without the lives for it there is no session.
  void Commence(LevelSequence& sequence, std::function<void()> on_cancel = {});
  void Commence(BonusLevels& levels, std::function<void()> on_cancel = {});
  bool Prepare(LevelSequence& sequence);
  void M3LevelBegin();
  LevelSequence* current_sequence() const;
  void ResetShuffleBag() { m3_shuffle_bag->Reset(); }
  void ReplaceShuffleBag(std::unique_ptr<M3IRandShuffleBag<std::int32_t>> bag) { m3_shuffle_bag = std::move(bag); }

  // Ending it: going on for a price, giving up, another try, back to the world.
  void TrackExtraMoves(std::int64_t amount);
  bool ShouldSendRemoteReplay(std::uint32_t level_id) const;
  void M3LevelGiveUp();
  void M3LevelRetry();
  void M3LevelLeaveRegular() { M3LevelLeave(Event::OutroDone, 0); }

  // The next level, after the victory windows.
  void SaveM3Next(LevelSequence* sequence, BonusLevels* bonus_lvls);
  bool PlayNext();
  void ContinueMode(BonusLevels& levels);
  void ContinueMode(LevelSequence& sequence);

  // A level that the save found under way counts as lost. The sequences are loaded before.
  void SaveLeftoverSessions(std::vector<DataM3PendingSession>& list) const;
  void ProcessLeftoverSessions(LevelSequenceManager& levels, const std::vector<DataM3PendingSession>& list);

  EventsSystem<Event> events;
  M3GameSession* current_game = nullptr;  // prepared or played
  M3GameSession* last_game = nullptr;     // last ended or left
  LastGameResult last_game_result = LastGameResult::NONE;
  bool is_in_level = false;
  Ref<UIM3> ui_m3;
  AdsSurpriseBoxReward* ads_surprise_box_reward = nullptr;
  std::vector<OfferSurpriseBoxReward*> offer_surprise_box_reward;

 private:
  class LoadingTaskM3;

  void Fire(Event event, std::uint32_t arg = 0) { events.Fire(event, arg); }

  // From the play button to the board
  bool IsRegeneratedLives(std::uint32_t stock_proto_id) const;
  ItemAmount CalculateLivesCost(LevelSequence& sequence) const;
  void RememberGame();
  void StartPrepared(std::function<void()> on_cancel, bool reject_first);
  void OpenUIM3LevelDescription(std::function<void()> on_cancel);
  void M3LevelReject();
  const WindowClass& ResolveLoadingUI() const;
  void WarmUpScripts() const;
  void OpenM3UI();
  void InitShuffleBag();  // the level's own seeds come once each, before one comes again
  std::shared_ptr<M3ISpawnAssistant> GetM3SpawnAssistant() const;
  void SetupEndGameHandler();
  bool IsFreeAdBoosterEquipped() const;
  void CloseM3UI(bool immediately);

  // An attempt counts from its first move on.
  void ActivePhaseStart();
  void ActivePhaseEnd();
  void TrackUsedBoosters(const InventoryEvent& event);
  void TrackUsedBoosters(std::uint32_t proto_id, std::int64_t amount);
  void TrackSelectedBoostersAsUsed();
  void TrackWinStreakBoostersAsUsed();
  void ConsiderM3livesSpentForFreeBoosters();

  // The result
  void MetaGameTrackVictory();
  void MetaGameTrackLoss();
  void OnCompleteLevel(bool level_won, std::int32_t reward, bool can_buy_moves);
  void TrySendReplayToServer(bool is_win);
  void ShowVictoryUISummary();
  void M3WinReactionSequence(bool is_rich_summary);
  void M3LossReactionSequence(std::function<void()> on_end);

  // The offer of more moves
  void ShowBuyMovesUI();
  static Task<void> OfferMoves(Ref<GameModeM3> mode);
  void OnBuyMovesUIComplete(bool use_bonus_moves, bool purchase_moves, bool free_move);
  void OnBonusMovesUsed();
  void OnPurchaseMoves();
  void AutoBuyMovesOnBankPurchase(const SettledItems& rewards);
  void OnGetFreeMove();
  void M3LevelPlayOn(const M3ContinueOffer& offer);
  void M3LevelPlayOn(std::vector<std::int32_t> boosters);
  void M3LevelSetup();

  // Giving up, and leaving for the world, another try or the next level
  void OnPrematureGiveUp();
  void OnPrematureGiveUpDecision(bool will_quit);
  void M3LevelLeave(Event outcome, std::uint32_t outcome_arg);
  void M3LevelLeaveOutOfLives() { M3LevelLeave(Event::OutroDone, ARG_OUTRO_NO_LIVES); }
  void ReloadLocation();
  void DoCleanup();
  void OnReloadingCompleteAfterM3Leave();
  void M3RetryDialog();
  void LoadBoardAnew();
  void DoRetry();
  void M3CheckNextLevel();
  void OpenNextLevelDescription();
  void M3LevelPlayNext();
  void M3NextLevelReject();
  bool TryPlayNextInChampsTmnt();
  bool TryPlayNextMainLevelSequence();
  void SettleLeftoverSession(LevelSequence& sequence, const DataM3PendingSession& row);

  Environment env;
  std::unique_ptr<M3IConfRepo> configs;
  std::shared_ptr<M3GameSession> session;   // the current one, or the last one while there is none
  std::shared_ptr<M3GameSession> previous;  // windows may still show it
  std::shared_ptr<M3GameSession> ended;     // the last game, which may be older
  std::unique_ptr<M3Tutorial> tutorial;     // of the level on the board
  std::uint32_t last_played_level_id = 0;
  std::uint32_t count_game_m3_in_session = 0;
  M3SimpleRandom seeds_random;
  std::unique_ptr<M3IRandShuffleBag<std::int32_t>> m3_shuffle_bag;
  LevelSequence* next_sequence = nullptr;
  BonusLevels* bonus_levels = nullptr;
  std::unique_ptr<ProfilingTimer> loading_timer;
  Subscription inventory_events;
  std::function<void(const std::string&)> Msg = [](const std::string&) {};
};

const char* NameOf(GameModeM3::Event event);

}  // namespace game
