// This file leads a level from the play button to the first move.
#include "match3/mode/game_mode_m3.h"

#include <algorithm>
#include <array>

#include "analytics/measurements/loading_time_measurement.h"
#include "analytics/stats_util.h"
#include "assets/assets.h"
#include "common/exception_handling.h"
#include "common/g.h"
#include "common/side_activities.h"
#include "core/log.h"
#include "match3/flow/bonus_levels.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/session/game_session.h"
#include "match3/session/m3_assistant.h"
#include "match3/session/m3_conf_repo.h"
#include "match3/session/m3_tutorial.h"
#include "match3/session/player_boosters.h"
#include "match3/session/temporary_boosters.h"
#include "match3/sim/extensions.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/spawning/spawn_assistant.h"
#include "match3/view/ui_m3.h"
#include "progression/inventory/infinity_stock.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "progression/inventory/stock_regenerators.h"
#include "script/runtime/interpreter.h"
#include "tutorials/tutorial.h"
#include "ui/loading/loading_tasks.h"
#include "ui/loading/ui_loading_fan.h"
#include "ui/ui.h"
#include "world/idle/location_textures_manager.h"
#include "world/markers.h"

namespace game {
namespace {

// Boosters that reports count. The super rainbows aren't among them.
constexpr std::array tracked_boosters = {
    EnumStock::M3_BOOSTER_RAINBOW,
    EnumStock::M3_BOOSTER_HBBOMB,
    EnumStock::M3_BOOSTER_DOUBLE_ROCKET,
    EnumStock::M3_BOOSTER_HAMMER,
    EnumStock::M3_BOOSTER_SLEDGEHAMMER,
    EnumStock::M3_BOOSTER_GLOVE,
    EnumStock::M3_BOOSTER_BONUS_MOVES,
    EnumStock::M3_BOOSTER_EXTRA_MOVES,
    EnumStock::M3_BOOSTER_ONE_MOVE,
    EnumStock::M3_BOOSTER_BURNING_ROCKET,
    EnumStock::M3_BOOSTER_BURNING_RAINBOW,
    EnumStock::M3_BOOSTER_BURNING_HBBOMB,
    EnumStock::M3_BOOSTER_BURNING_HBOMB,
    EnumStock::M3_BOOSTER_BURNING_VBOMB,
    EnumStock::M3_BOOSTER_BURNING_BBOMB,
    EnumStock::M3_BOOSTER_BURNING_HAMMER,
    EnumStock::M3_BOOSTER_BURNING_SLEDGEHAMMER,
    EnumStock::M3_BOOSTER_BURNING_GLOVE,
    EnumStock::M3_BOOSTER_WINSTREAK_STEPS,
    EnumStock::M3_BOOSTER_WINSTREAK_BUG,
    EnumStock::M3_BOOSTER_WINSTREAK_BBOMB,
    EnumStock::M3_BOOSTER_WINSTREAK_HVBOMB,
    EnumStock::M3_BOOSTER_WINSTREAK_RAINBOW,
    EnumStock::M3_BOOSTER_WINSTREAK_VBOMB,
};

}  // namespace

// Loads the level behind a fan.
class GameModeM3::LoadingTaskM3 final : public LoadingTaskWithUI {
 public:
  explicit LoadingTaskM3(GameModeM3& mode) : LoadingTaskWithUI(mode.ResolveLoadingUI()), mode(mode) {}

 protected:
  NodePtr GetWorkerNode() override {
    using SysScript::DelegateExecOnce;
    // The steps below capture a bare this. Each node holds self as well, so the task lives as long
    // as any step may still run.
    const auto self = shared_from_this();
    const auto once = [&](std::function<void()> step) {
      return MakeNode<DelegateExecOnce>([self, step = std::move(step)] { step(); });
    };
    // The location is unloaded before the board opens, so the two needn't be in memory together.
    // The two ticks let the new window settle before LoadingComplete is fired.
    return Script::Seq(once([this] {
                         timer = std::make_unique<ProfilingTimer>(
                             "M3: Enter level", LoadingTimeMeasurement(EnumGameLoadingInterval::M3LevelEnter));
                         mode.Fire(Event::LoadingStarted);
                       }),
                       once([this] { mode.env.loc_assets->UnloadLocation(); }), once([this] { mode.OpenM3UI(); }),
                       once([this] { mode.WarmUpScripts(); }), MakeNode<SysScript::WaitForTicks>(2), once([this] {
                         mode.Fire(Event::LoadingComplete);
                         timer = nullptr;
                       }));
  }

 private:
  GameModeM3& mode;
  std::unique_ptr<ProfilingTimer> timer;
};

// The event's value is the index, so the names must stand in the order of the enum, and a new
// event needs its name here; there is no check of the range.
const char* NameOf(GameModeM3::Event event) {
  static constexpr const char* NAMES[] = {
      "IntroShown",      "IntroCancelled",      "IntroConfirmed", "LoadingStarted",
      "LoadingComplete", "OutroFieldDestroyed", "OutroDone",      "OutroLoadingComplete",
      "NotEnoughLives",  "SessionStart",        "SessionEnd"};
  return NAMES[std::size_t(event)];
}

GameModeM3::GameModeM3() : m3_shuffle_bag(std::make_unique<M3RandShuffleBag<std::int32_t>>(seeds_random)) {}
GameModeM3::~GameModeM3() = default;

// Init also runs when the game begins anew, which may have been in the middle of a level.
void GameModeM3::Init(Environment environment) {
  env = std::move(environment);
  // A level that was broken off never came to DoCleanup, so its flags, asset marks and saved next
  // level are cleared here. The loop stops at the first mark that isn't the board's.
  is_in_level = ExceptionHandling::auto_send_engine_user_report = false;
  while (Assets::CurrentMark() == UIM3::ASSETS_M3_MARK) Assets::PopMark();
  SaveM3Next(nullptr, nullptr);
  configs = std::make_unique<M3ConfRepo>(*G::self->conf);
  tutorial = std::make_unique<M3Tutorial>();
}

// The answer follows current_game: it changes as soon as Prepare swaps sessions, and is null
// between levels.
LevelSequence* GameModeM3::current_sequence() const {
  return current_game ? current_game->GetLevelSequence() : nullptr;
}

bool GameModeM3::IsRegeneratedLives(std::uint32_t stock_proto_id) const {
  // The cast fails when the player's lives aren't a stock that regenerates, and then no item
  // counts as such lives.
  const auto* stock = dynamic_cast<const StockRegenerator*>(env.player_lives);
  return stock && stock->stock_proto_id == stock_proto_id;
}

ItemAmount GameModeM3::CalculateLivesCost(LevelSequence& sequence) const {
  const ItemAmount cost = sequence.GetCurrentLevelLivesCost();
  // Endless lives make a level free only if it is paid for with those lives. A level that costs
  // another item keeps its price.
  return env.player_lives->IsUnlimited() && IsRegeneratedLives(cost.proto_id) ? M3GameSession::LivesCostFree : cost;
}

bool GameModeM3::Prepare(LevelSequence& sequence) {
  const ItemAmount cost = CalculateLivesCost(sequence);
  // The price is checked before anything changes, so a refusal leaves session and current_game as
  // they were.
  if (!env.inventory->Has(cost)) {
    Log::Info("NotEnoughLives");
    Fire(Event::NotEnoughLives);
    return false;
  }
  auto start_boosters = std::make_shared<M3GameSession::BoosterIds>();
  // Where starting boosters aren't allowed, the session gets an empty list, not null.
  if (sequence.CanUseStartingBoosters()) *start_boosters = env.rules->start_boosters;
  // The outgoing session moves to previous and stays alive, for the old board or last_game may
  // still point to it.
  previous = std::exchange(session, std::make_shared<M3GameSession>(*this, sequence, std::move(start_boosters),
                                                                    G::self->side_activities->Entries()));
  current_game = session.get();
  current_game->m3_assistant = G::self->m3_assistant.Get();
  current_game->lives_cost = cost;
  Fire(Event::IntroShown);
  return true;
}

void GameModeM3::RememberGame() {
  // ended shares ownership of the session, while last_game is only a pointer into it; they are set
  // together so that the pointer stays good after Prepare replaces session.
  ended = session;
  last_game = current_game;
}

void GameModeM3::Commence(LevelSequence& sequence, std::function<void()> on_cancel) {
  // When lives are short, on_cancel isn't called; the NotEnoughLives event is the only sign.
  if (Prepare(sequence)) StartPrepared(std::move(on_cancel), false);
}

void GameModeM3::Commence(BonusLevels& levels, std::function<void()> on_cancel) {
  // Bonus levels without a sequence are passed over silently, with no event.
  if (!levels.sequence || !Prepare(*levels.sequence)) return;
  current_game->SetBonusLevels(&levels);
  StartPrepared(std::move(on_cancel), true);
}

// A contest that these levels would not count for warns first.
void GameModeM3::StartPrepared(std::function<void()> on_cancel, bool reject_first) {
  const auto play = [this, on_cancel] { OpenUIM3LevelDescription(on_cancel); };
  // The order matters to on_cancel: for a main level it still finds current_game set, for a bonus
  // level it finds null. This holds for the warning only; the description window rejects first in
  // both cases.
  const auto cancel = [this, on_cancel, reject_first] {
    if (reject_first) M3LevelReject();
    if (on_cancel) on_cancel();
    if (!reject_first) M3LevelReject();
  };
  // True means that a warning has been shown and will call play or cancel itself; false means the
  // level goes straight on to its description.
  if (!G::self->side_activities->WarnBeforeLevel(*current_sequence(), play, cancel)) play();
}

void GameModeM3::OpenUIM3LevelDescription(std::function<void()> on_cancel) {
  UIM3LevelDescription::Open(
      current_game, [this] { M3LevelBegin(); },
      [this, on_cancel = std::move(on_cancel)] {
        M3LevelReject();
        if (on_cancel) on_cancel();
      },
      false);
}

void GameModeM3::M3LevelReject() {
  Log::Info("current_game = null, Rejected level");
  current_game = nullptr;
  Fire(Event::IntroCancelled);
}

void GameModeM3::M3LevelBegin() {
  Fire(Event::IntroConfirmed);
  last_game = nullptr;
  // The mark must be in place before the loading task is submitted. DoCleanup pops it and unloads
  // by the same name.
  Assets::PushMark(UIM3::ASSETS_M3_MARK);
  is_in_level = true;
  env.loader->Submit(std::make_shared<LoadingTaskM3>(*this));
}

// The fan follows the level at hand, or the last one once current_game is cleared. Any difficulty
// other than Hard and VeryHard gets the plain fan.
const WindowClass& GameModeM3::ResolveLoadingUI() const {
  const M3GameSession* game = current_game ? current_game : last_game;
  const auto difficulty = game ? game->GetDifficulty() : M3LevelOfDifficulty::Normal;
  if (difficulty == M3LevelOfDifficulty::VeryHard) return WindowClass::Of<UILoadingFanVeryHard>();
  if (difficulty == M3LevelOfDifficulty::Hard) return WindowClass::Of<UILoadingFanHard>();
  return WindowClass::Of<UILoadingFan>();
}

// The first swap shall not wait for its script.
void GameModeM3::WarmUpScripts() const {
  // A mod_id of 0 means that the rules name no swap script.
  if (Interpreter::instance().module_loader && env.rules->swap_script.mod_id != 0)
    Interpreter::instance().LoadModule(HashedName(env.rules->swap_script.mod_id));
}

void GameModeM3::OpenM3UI() {
  // The counter is raised after the comparison, so the visit is asked for at the first board only,
  // not at retries or later levels.
  if (count_game_m3_in_session++ == 0) UIMarkersUtil::VisitQuestsNextTime();
  // The board opens while a fan covers the screen, and ResolveLoadingUI may have picked any of the
  // three, so none of them may be closed here.
  static const std::vector<const WindowClass*> fan_ui = {
      &WindowClass::Of<UILoadingFan>(), &WindowClass::Of<UILoadingFanHard>(), &WindowClass::Of<UILoadingFanVeryHard>()};
  UI::CloseAllExcept(fan_ui);
  if (G::self->tutorial) G::self->tutorial->Clear();  // a lesson of the last board would go on with what is gone
  if (!current_game) {
    Log::Info("Current game is null");
    return M3LevelLeaveRegular();
  }
  UIM3& window = UI::OpenSync<UIM3>();
  ui_m3 = &window;
  M3GameSession& game = *current_game;
  // Retrying a level keeps the bag, so the next seed is drawn from where the last try left off.
  // Another level id fills it afresh.
  if (game.level->id != last_played_level_id) InitShuffleBag();
  last_played_level_id = game.level->id;
  game.SetTurnForAdverWasTaken(false);
  game.rseed = m3_shuffle_bag->Next();

  const G& g = *G::self;
  struct M3LevelSetup setup;
  setup.configs = configs.get();
  setup.level = game.level;
  setup.rseed = game.rseed;
  setup.start.selected_start_boosters = game.boosters.selected;
  setup.start.bonuses = game.boosters.bonuses;
  setup.start.assistant = GetM3SpawnAssistant();
  setup.start.inventory = MakePlayerBoosters(*configs);
  *tutorial = M3Tutorial(game.GetLevelSequence());
  // The tutorial object is assigned in place for each board, so the pointer handed over is still
  // the one that Init made.
  setup.start.tutorial = tutorial.get();
  setup.level_number = game.level_number;
  setup.session = &game;
  setup.ads_surprise_box_reward = ads_surprise_box_reward;
  setup.offer_surprise_box_reward = offer_surprise_box_reward;
  setup.tutorial = g.tutorial.Get();
  setup.vfx_simplification = g.m3_vfx_simplification.Get();
  window.Init(std::move(setup));

  // Both calls below go through ui_m3, and the booster check reaches into its m3, so they must
  // follow window.Init.
  SetupEndGameHandler();
  game.used_free_ad_booster = IsFreeAdBoosterEquipped();
  // A retried session comes back Finished from the last try. Only from Idle does Tick start the
  // active phase again.
  game.phase = M3GameSession::Phase::Idle;
  game.continues = 0;
  ExceptionHandling::auto_send_engine_user_report = true;  // with the level's replay, should it fail
}

// A level without seeds plays the same board every time.
void GameModeM3::InitShuffleBag() {
  // Without the reset, the seeds of the last level would stay in the bag and be dealt to this one.
  m3_shuffle_bag->Reset();
  for (const std::int32_t seed : current_game->level->rseeds) m3_shuffle_bag->Add(seed, 1);
  if (current_game->level->rseeds.empty()) m3_shuffle_bag->Add(1, 1);
}

// GetM3SpawnAssistant returns an assistant that does nothing where the player may not be helped.
std::shared_ptr<M3ISpawnAssistant> GameModeM3::GetM3SpawnAssistant() const {
  const M3Assistant* assistant = current_game->m3_assistant;
  // Help is withheld when there is no assistant, when it is locked, and on levels with a tutorial.
  // Otherwise it depends on the attempt number and the days missed.
  if (!assistant || assistant->IsLocked() || M3Extensions::GetTutorial(*current_game->level))
    return std::make_shared<M3BaseSpawnAssistant>();
  return M3Creator::CreateAssistant(*env.rules, *current_game->level, current_sequence()->GetCurrentLevelAttempt(),
                                    assistant->GetFactorByMissedDays());
}

// The handlers belong to one window, so each new board needs them set again. Victory is tracked by
// its own callback when the goals are met, apart from OnEndGame.
void GameModeM3::SetupEndGameHandler() {
  ui_m3->OnEndGame = [this](bool won, std::int32_t reward, bool can_buy_moves) {
    OnCompleteLevel(won, reward, can_buy_moves);
  };
  ui_m3->OnGoalsComplete = [this] { MetaGameTrackVictory(); };
  ui_m3->OnGiveUp = [this] { OnPrematureGiveUp(); };
}

bool GameModeM3::IsFreeAdBoosterEquipped() const {
  return !ui_m3->m3->boosters->GetTemporaryBoosters().empty();
}

void GameModeM3::CloseM3UI(bool immediately) {
  // ui_m3 may be null already, so closing twice does no harm.
  if (ui_m3) UI::Close(*ui_m3, immediately);
  ui_m3 = nullptr;
}

void GameModeM3::Tick() {
  env.player_lives->HoldRenewStamp();
  // After Prepare the old board can still be open while current_game is the next level's session.
  // Without the last comparison, the old turns and goals would be copied into the new session and
  // start its active phase.
  if (!current_game || !ui_m3 || !ui_m3->m3 || ui_m3->m3_session != current_game) return;
  const M3Sim& m3 = *ui_m3->m3;
  current_game->turns_taken = std::uint32_t(m3.turns_num());
  current_game->goals.Update(m3.goals);
  if (env.player_lives->IsUnlimited() && IsRegeneratedLives(current_game->lives_cost.proto_id)) {
    current_game->lives_cost = M3GameSession::LivesCostFree;  // they may become endless in the middle of a level
    env.player_lives->HoldRelease();
  }
  // The turns were copied just above, so the phase starts in the same tick that sees the first
  // turn.
  if (current_game->phase == M3GameSession::Phase::Idle && current_game->turns_taken != 0) ActivePhaseStart();
}

// The first turn makes the level count: the start is reported, lives are held, and boosters are
// entered as used. A level left before that has done none of this.
void GameModeM3::ActivePhaseStart() {
  Msg("Entering M3 session active phase");
  LevelSequence& sequence = *current_sequence();
  if (ui_m3) sequence.ReportLevelStart(ui_m3->rand_seed);
  current_game->phase = M3GameSession::Phase::Active;
  current_game->active_level_profile = sequence.GetCurrentLevelProfile();
  // Only regenerated lives can be held; another kind of price is passed over. Tick releases the
  // hold if lives become endless.
  if (IsRegeneratedLives(current_game->lives_cost.proto_id)) env.player_lives->Hold(current_game->lives_cost.amount);
  ConsiderM3livesSpentForFreeBoosters();
  TrackSelectedBoostersAsUsed();
  TrackWinStreakBoostersAsUsed();
  // Boosters brought into the level are counted above, and those spent from now on reach the count
  // through this subscription. With one hammer selected and two gloves spent later, used holds 1
  // and 2.
  inventory_events = env.inventory->GetEventsHandler().OnEvent.Subscribe(
      [this](const EventsSystem<InventoryEvent>::Payload& change) { TrackUsedBoosters(change.e); });
  Fire(Event::SessionStart);
}

void GameModeM3::ActivePhaseEnd() {
  Msg("Leaving M3 session active phase");
  // Dropping the subscription comes first, so that nothing spent after the level is added to its
  // count.
  inventory_events = {};
  current_game->ClearBoosters();
  current_game->phase = M3GameSession::Phase::Finished;
}

void GameModeM3::TrackUsedBoosters(const InventoryEvent& event) {
  if (event.op == InventoryOp::Spent) TrackUsedBoosters(event.proto_id, event.amount);
}

void GameModeM3::TrackUsedBoosters(std::uint32_t proto_id, std::int64_t amount) {
  // Amounts add up per booster. Ids outside tracked_boosters are ignored, so callers may pass
  // whatever a slot or an inventory event holds.
  if (amount != 0 && current_game && std::ranges::find(tracked_boosters, EnumStock(proto_id)) != tracked_boosters.end())
    current_game->boosters.used[proto_id] += amount;
}

void GameModeM3::TrackSelectedBoostersAsUsed() {
  for (const std::uint32_t id : *current_game->boosters.selected) TrackUsedBoosters(id, 1);
}

void GameModeM3::TrackWinStreakBoostersAsUsed() {
  // Each bonus counts as one use, whatever its amount.
  for (const ItemAmount& bonus : *current_game->boosters.bonuses) TrackUsedBoosters(bonus.proto_id, 1);
}

// Lives that the player spends count up to a booster for an advertisement; then the count begins anew.
void GameModeM3::ConsiderM3livesSpentForFreeBoosters() {
  const std::int64_t cost = current_game->lives_cost.amount;
  // A free level has a cost of 0 and leaves the count untouched.
  if (!env.limits || !env.time_getter || cost == 0) return;
  constexpr EnumLimit SPENT = EnumLimit::ads_video_m3_start_free_booster_m3lives_use;
  if (!env.limits->TryGetConf(SPENT)) return;
  // With a maximum of 5 and a count of 4, a cost of 1 gives 5, which isn't above the maximum, and
  // is added. The next cost of 1 would give 6, so the count is removed instead, and that cost
  // isn't entered in the new one.
  if (env.limits->TryGetValue(SPENT) + cost > env.limits->GetMaxValue(SPENT))
    env.limits->Remove(SPENT);
  else
    env.limits->Add(SPENT, std::int32_t(cost), env.time_getter());
}

}  // namespace game
