/*
 * Runs the whole game for a test: starts it from a state, takes away the features that the state
 * did not ask for, and plays it mostly through taps and the back key. The constructor, Restart and
 * Kill all end in StartAndPlay, which changes the loaded records before Play is pressed. Waits go
 * through StepUntil, and Require turns one that has failed into an exception. A level goes from
 * OpenLevel through EnterLevel to the board, and LeaveLevelWindows leads out of it. Windows and
 * UIM3::active are looked up anew after steps, since either may have gone in the meantime.
 */
#include "testing/game/played_game.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "account/sign_in/ui_attention_restore.h"
#include "competitions/win_streak/win_streak_hub.h"
#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/input/event_system.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/result/ui_m3_banners.h"
#include "match3/mode/result/ui_m3_loss.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/sim/rules/match_hinter.h"
#include "match3/view/panels/ui_booster_presentation.h"
#include "match3/view/ui_m3.h"
#include "minievents/mesa_manager.h"
#include "minievents/mesa_scheduler.h"
#include "records/match3/levels.h"
#include "records/offers/base.h"
#include "records/progression/daily_quests.h"
#include "records/progression/rewards.h"
#include "records/settings/attention.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "script/modules/builder.h"
#include "shop/results/billing_result_base.h"
#include "testing/game/prepared_player.h"
#include "testing/game/test_season.h"
#include "testing/gateway/services.h"
#include "testing/visits/visits.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/windows/active_window.h"
#include "ui/windows/ui_attention.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

// The first shown object at or below the root from which the path leads to a shown one.
SceneObject* FindShownBelow(SceneObject& root, std::string_view path) {
  // A hidden object hides all below it, so the whole branch is given up here.
  if (!root.IsActive()) return nullptr;
  // The path is tried from this object before its children, so the match nearest the root on a
  // branch wins.
  if (SceneObject* found = root.Find(path); found && found->IsActive()) return found;
  for (int i = 0; i < root.ChildCount(); ++i)
    if (SceneObject* found = FindShownBelow(root.Child(i), path)) return found;
  return nullptr;
}

// Only the first hit counts: if it is neither the object nor something below it, another object
// lies over that point and would get the tap.
bool TakesTaps(const SceneObject& object) {
  std::vector<PointerHit> hits;
  EventSystem::Current()->Raycast(Harness::ScreenPoint(object), hits);
  return !hits.empty() && hits.front().object && hits.front().object->IsBelow(object);
}

// Some lock everything but their own button.
void GoOnWithLesson(Harness& game) {
  // A bubble matters here only while input is locked; otherwise the caller can use the ordinary
  // buttons.
  const UITutorialBubble* const lesson = UI::input_enabled() ? nullptr : UI::Find<UITutorialBubble>();
  if (!lesson) return;
  const SceneObject& button = *lesson->tap_to_continue_btn();
  if (TakesTaps(button)) game.Tap(Harness::ScreenPoint(button));
}

// The hub is told of each removal while the streak still exists, and only then is it popped.
void EndWinStreaks(WinStreakHub& hub) {
  for (; !hub.all.empty(); hub.all.pop_back()) hub.OnRemoved(*hub.all.back());
}

// No player reaches level INT32_MAX, so the gifts stay locked without their records being removed.
// A record that the content lacks is passed over.
void PutGiftsOutOfReach(Configs& configs) {
  if (auto* const daily = configs.Find<ConfDailyRewards>("@daily_rewards")) daily->unlock_level_index = INT32_MAX;
  if (auto* const absence = configs.Find<ConfAbsenceRewards>("@rewards/absence_rewards"))
    for (ConfAbsenceReward& reward : absence->rewards) reward.min_m3_level = INT32_MAX;
}

// KeepOffersAway leaves only the seasons' tickets for sale.
void KeepOffersAway(Configs& configs) {
  const ConfVEXA never = vexa::Reference("offers", "never");
  if (auto* const plan = configs.Find<ConfSpecialOffersPlan>("@marketing/offer/plan"))
    plan->plans_for_you_start_condition = never;
  configs.Foreach<ConfSpecialOffersSurpriseBox>(
      [&](ConfSpecialOffersSurpriseBox& box) { box.available_condition = never; });
  // Tickets keep their own condition, since has_battle_pass decides about the seasons and not
  // has_offers.
  configs.Foreach<ConfSpecialOffer>([&](ConfSpecialOffer& offer) {
    if (offer.group != EnumSpecialOfferGroup::GoldenTicket) offer.start_condition = never;
  });
}

// LetWindowsComeAtOnce spares tests the level after which a feature would welcome the player. Only where all features
// are there do they take turns as the records say.
void LetWindowsComeAtOnce(const Root& root) {
  // This is a copy, handed to Init below; from then on ui_attention goes by these numbers instead
  // of the loaded ones.
  auto turns = SettingsOf<ConfGameActivitiesSettings>(*root.conf, "@global/game_activities_settings");
  turns.start_attention = turns.return_attention = turns.max_attention = 2;
  for (ConfUIAttentionCost& group : turns.ui_list) group.after_start = true;
  root.ui_attention->Init(turns, [idle = root.idle_mode] { return idle->cycle; });
}

}  // namespace

PlayedGame::PlayedGame(const char* state_name) : PlayedGame(FindVisit(state_name)) {}

// A new game, or a state with a prepare function, begins from an empty path; any other begins from
// a shared prepared player. NotLaunched holds the start back, so that calendar, settings and
// services are in place first. A new game has every feature, whatever the state's flags say.
PlayedGame::PlayedGame(GameState state)
    : RunningGame(NotLaunched{}, state.is_new_game || state.prepare ? std::filesystem::path() : PreparedPlayer(state)),
      gets_gifts(state.gets_gifts || state.is_new_game),
      has_daily_quests(state.has_daily_quests || state.is_new_game),
      has_battle_pass(state.has_battle_pass || state.is_new_game),
      has_win_streaks(state.has_win_streaks || state.is_new_game),
      has_mini_events(state.has_mini_events || state.is_new_game),
      has_offers(state.has_offers || state.is_new_game) {
  MoveCalendar(state.date);
  Set(Settings::GAME_I18N_DEFAULT_LANGUAGE, state.language);
  gateway.now = now;
  // The server address and the skipping of tutorials are static, so AtTheEnd resets them;
  // otherwise they would carry over into the next test of the same program.
  if (state.with_server) {
    Settings::USE_SERVER = true;
    Settings::SetGameServer(Gateway::Url());
    AtTheEnd([] { Settings::SetGameServer(""); });
    AddServices(gateway);
  }
  Tutorial::debug_skip_all.Set(state.knows_everything);
  AtTheEnd([] { Tutorial::debug_skip_all.Set(false); });
  if (!state.is_new_game) Preferences::Get().SetString("GvntScheduleDemo_CurrentBP", "{}");  // no live events
  // The hook may write preferences, so it runs before the flush and before any launch, the one in
  // Prepare included.
  if (state.before_start) state.before_start(*this);
  Preferences::Get().Flush();
  if (state.prepare) Prepare(state);
  StartAndPlay();
}

// Quitting happens here because the gateway and this class's OnFrame would already be gone in the
// base destructor. It comes before the check, so errors logged on the way out count too.
PlayedGame::~PlayedGame() {
  Quit();
  for (const LogEvent* error : UnexpectedErrors()) ADD_FAILURE() << "In the log: " << error->text << error->stack;
}

// An expected text matches anywhere in an error and covers any number of them; one that never
// turns up is not reported. The pointers lead into log and hold only as long as its entries stay.
std::vector<const LogEvent*> PlayedGame::UnexpectedErrors() const {
  std::vector<const LogEvent*> errors;
  for (const LogEvent& error : log) {
    const auto is_it = [&](const std::string& part) { return error.text.find(part) != std::string::npos; };
    if (std::ranges::none_of(expected_errors, is_it)) errors.push_back(&error);
  }
  return errors;
}

// Windows are noted once per call, so one that opens and closes between two calls does not get
// into windows_seen.
void PlayedGame::OnFrame(double seconds) {
  gateway.Pump(seconds);
  for (const auto& window : UI::windows) windows_seen.emplace(window->type.Name());
}

// Some features look at the player only while loading, so the state is made in a run of its own.
void PlayedGame::Prepare(const GameState& state) {
  // This run gets only as far as the title screen. Level, tasks and stock are set before the
  // state's own function, which can therefore build on them; StartAndPlay then launches a second
  // time.
  Launch();
  Require(StepUntil([this] { return game_mode() == GameMode::TitleScreen; }, 60), "The title screen does not come");
  BringPlayerTo(state);
  state.prepare(*this);
  Quit();
  gateway.DropEverything();
}

void PlayedGame::StartAndPlay() {
  // Launch loads the records anew, so all changes below are repeated at every start. The test's
  // update goes first, before the title screen, and the cuts after it have the last word where
  // both touch the same value.
  Launch();
  if (update) update(*root().conf);
  AwaitTitleScreen();
  if (!gets_gifts) PutGiftsOutOfReach(*root().conf);
  if (auto* const quests = root().conf->Find<ConfDailyQuestNewbieQuest>("@daily_quests/newbie_quest");
      quests && !has_daily_quests)
    quests->newbie_level = INT32_MAX;
  if (!has_battle_pass && !HasBegunSeasons()) FinishOwnSeasons();
  if (!has_win_streaks) EndWinStreaks(*root().win_streak_hub);
  if (!has_offers) KeepOffersAway(*root().conf);
  // Win streaks and daily quests are not asked about: lacking only those, a game keeps the turns
  // that the records give.
  const bool has_everything = gets_gifts && has_battle_pass && has_mini_events && has_offers;
  if (!has_everything) LetWindowsComeAtOnce(root());
  if (!has_mini_events) root().mesa_manager->scheduler->all.clear();
  // The listener is added before Play, so no step is missed. Nothing here empties steps, so it
  // goes on growing over restarts.
  mode().events.OnEvent.Add([this](const auto& event) { steps.push_back(event.e); });
  PressPlay();
}

// The question can lie over a title screen that is already there, so it is looked for first.
// Without keeps_own_game it is ignored here, and the test has to answer it.
void PlayedGame::AwaitTitleScreen() {
  const auto is_asked = [this] { return keeps_own_game && UI::Find<UIAttentionRestore>(); };
  const auto is_there = [&] { return is_asked() || game_mode() == GameMode::TitleScreen; };
  // At most two answers can lead on: the title screen has to be found without a question by the
  // third look, and a third answer ends in the exception below.
  for (int questions = 0; questions < 3; ++questions) {
    Require(StepUntil(is_there, 60), "The title screen does not come");
    if (!is_asked()) return;
    ChooseGame(keeps_own_game());
  }
  Require(false, "The player is asked again and again which game goes on");
}

void PlayedGame::ChooseGame(bool is_own) {
  // If the confirmation is already open, its red button leads back to the choice, so that both
  // cases go on from the same window.
  if (UI::Find<UIAttentionRestoreConfirmation>()) Press("green_and_red_btn_anchor/red_btn");
  Await<UIAttentionRestore>();
  Press(is_own ? "plate_left_anchor" : "plate_right_anchor");
  Press("plate_anim/green_btn");
  Await<UIAttentionRestoreConfirmation>();
  Press("green_and_red_btn_anchor/green_btn");
}

void PlayedGame::PressPlay() {
  Step(1);
  AwaitTitleScreen();  // a question that the servers were slow to ask comes over it
  // Several results may be waiting; one is closed per second until none is open.
  for (; UI::Exists<UIBillingResultBase>(UI::Open); Step(1))
    UI::Find<UIBillingResultBase>()->CloseSelf();  // of what the store has kept for the player
  Press(PLAY);
  Step(1);
  Tap(Vec2{5, 5});  // it has read the book's page before
  Require(StepUntil([this] { return game_mode() != GameMode::TitleScreen; }, 30), "Play leads nowhere");
}

// The calendar moves between the two runs, while no game is there to see it jump. The seconds are
// added to the game's present time and not to the first day.
void PlayedGame::Restart(std::int64_t seconds_away) {
  Quit();
  gateway.DropEverything();
  MoveCalendar(seconds_away);
  StartAndPlay();
}

// Terminate ends the game without its usual leave, so the Quit inside Restart has nothing left to
// save, and whatever was not yet saved is lost.
void PlayedGame::Kill(std::int64_t seconds_away) {
  Terminate();
  Restart(seconds_away);
}

GameModeM3& PlayedGame::mode() const {
  return *root().idle_mode->m3_mode;
}

// Gives an empty text without debts; an item 7 of which there are -2 adds " 7 (-2)", with the
// space in front.
std::string PlayedGame::Debts() const {
  std::string debts;
  inventory().ForeachItem([&](std::uint32_t id, std::int64_t amount) {
    if (amount < 0) debts += Format(" {0} ({1})", {id, amount});
    return false;
  });
  return debts;
}

int PlayedGame::level() const {
  return int(root().m3_levels->GetCurrentLevelNumber());
}

// The set counts a level once however often the sequence has it, and those named "/again" are left
// out: ids 5, 6, 5 make 2.
int PlayedGame::LevelsCount() const {
  LevelSequence& levels = *root().m3_levels->FindMainSequence();
  std::set<std::uint32_t> different;
  for (std::int32_t i = 0; i < levels.GetLevelsCount(); ++i) {
    const std::uint32_t id = levels.GetLevelIdAt(i);
    if (!root().conf->Get<M3ConfLevel>(id).strid.ends_with("/again")) different.insert(id);
  }
  return int(different.size());
}

void PlayedGame::Require(bool holds, const std::string& otherwise) const {
  if (holds) return;
  throw Error(Format("{0}. Mode: {1}; input locks: {2}; windows: {3}",
                     {otherwise, NameOf(game_mode()), UI::input_disabled_stack(), OpenWindows()}));
}

std::string PlayedGame::OpenWindows() const {
  std::string names;
  for (const auto& window : UI::windows) names += (names.empty() ? "" : ", ") + std::string(window->type.Name());
  return names;
}

// An unregistered name gives false at once, without waiting. After the extra 1.5 seconds the
// window is not looked for again, unlike in Await.
bool PlayedGame::WaitFor(const std::string& window, float seconds) {
  const WindowClass* type = WindowClass::Find(window);
  if (!type || !StepUntil([type] { return UI::Find(*type) != nullptr; }, seconds)) return false;
  Step(1.5f);
  return true;
}

// Windows go from the top down, and the rest of the scene comes last, so a button in a window wins
// over one of the same name in the house.
SceneObject* PlayedGame::FindShown(std::string_view path) const {
  for (auto window = UI::windows.rbegin(); window != UI::windows.rend(); ++window)
    if (SceneObject* found = (*window)->go ? FindShownBelow(*(*window)->go, path) : nullptr) return found;
  return IsShown(path) ? Find(path) : nullptr;
}

// The path must be ready on two frames running, and it is looked up once more for the tap, because
// the object may have moved or been replaced in between.
bool PlayedGame::TryToPress(std::string_view path, float seconds) {
  const auto is_ready = [&] { return UI::input_enabled() && !UI::in_animation() && FindShown(path); };
  const auto stands_there = [&] {
    if (!is_ready()) return false;
    Step();  // a window that has just opened begins to move only now
    return is_ready();
  };
  if (!StepUntil(stands_there, seconds)) return false;
  Tap(ScreenPoint(*FindShown(path)));
  return true;
}

void PlayedGame::Press(std::string_view path, float seconds) {
  Require(TryToPress(path, seconds), "Nothing to press at " + std::string(path));
}

void PlayedGame::TapAnything() {
  for (const char* button : {"continue_btn", "top_panel_anim/close_btn"})
    if (SceneObject* const found = FindShown(button)) return Tap(ScreenPoint(*found));
}

bool PlayedGame::IsAtHome() const {
  return game_mode() == GameMode::StoryManaged && UI::Find<UIIdleHud>() && !UIIdleHudBase::IsHidden() &&
         !UI::HaveOpenWindowOrDialog() && !UI::Exists<UILongLoadingIndicator>(UI::Any) && UI::input_enabled() &&
         !UI::in_animation() && !root().tutorial->IsBusy();
}

// As nothing can happen to stop it, this either ends at home or throws.
void PlayedGame::ComeHome() {
  ComeHomeUnless([] { return false; });
}

bool PlayedGame::ComeHomeUnless(const std::function<bool()>& happens) {
  constexpr float QUIET = 2;
  constexpr int MOST_ATTEMPTS = 200;
  for (int attempt = 0; attempt < MOST_ATTEMPTS && !happens(); ++attempt) {
    // Being home once is not enough: the house must stay undisturbed for QUIET seconds, since a
    // window may still be on its way. StepUntil giving false means that nothing came.
    if (IsAtHome() && !StepUntil([&] { return happens() || !IsAtHome(); }, QUIET)) return true;
    // Answering the question starts the game anew, so the way leads through the title screen and
    // Play again before going on.
    if (keeps_own_game && UI::Find<UIAttentionRestore>()) {
      AwaitTitleScreen();
      PressPlay();
    }
    // Whatever came gets patience seconds to leave by itself before it is dismissed.
    if (!StepUntil([&] { return happens() || IsAtHome(); }, patience)) Dismiss(attempt);
  }
  // The loop ends either because the event has happened or because the attempts have run out; only
  // the latter throws.
  Require(happens(), "There is no way home");
  return false;
}

// FindWayOut looks at a lesson or a scene first, then at the topmost window that has a button to leave. A button that
// something else covers can't be tapped.
SceneObject* PlayedGame::FindWayOut() const {
  // The lesson's plate is given without asking TakesTaps, unlike all other finds here.
  if (SceneObject* const lesson = FindShown("tutorial_anim/plate_02")) return lesson;
  if (SceneObject* const scene = FindShown("skip_btn"); scene && TakesTaps(*scene)) return scene;
  for (auto window = UI::windows.rbegin(); window != UI::windows.rend(); ++window)
    for (const char* button : {"continue_btn", "close_btn", "green_btn", "select_btn"})
      if (SceneObject* const found = (*window)->go ? FindShownBelow(*(*window)->go, button) : nullptr;
          found && TakesTaps(*found))
        return found;
  return nullptr;
}

// Dismiss tries several ways by turns: gifts want a tap instead of the back key, and some windows only their button.
void PlayedGame::Dismiss(int attempt) {
  // With input locked nothing is tried, but the attempt is still used up.
  if (!UI::input_enabled()) return;
  const Screen& screen = Screen::Get();
  // Attempts 0, 3, 6 use the back key, 2, 5, 8 a button, and 1, 4, 7 only the tap below. If the
  // back key or the search for a button comes to nothing, the tap follows in the same attempt.
  if (attempt % 3 == 0 && UI::HandleAndroidBackButton()) return;
  if (attempt % 3 == 2)
    if (SceneObject* const way_out = FindWayOut()) return Tap(ScreenPoint(*way_out));
  // The tap goes to the middle of the width, close to the edge: at a width of 1080 to (540, 8). It
  // is left out when nothing is open, so that it does not hit the house.
  if (UI::HaveOpenWindowOrDialog() || root().tutorial->IsBusy()) Tap(Vec2{float(screen.Width()) / 2, 8});
}

void PlayedGame::SkipBonusLevels() {
  const_cast<ConfM3BonusLevels&>(G::self->m3_levels->GetBonusLevels()->conf).enabled = false;
}

// Needs an open board. The cell's place is local to items_holder, so it goes through the world and
// the board's camera to the screen.
Vec2 PlayedGame::CellPoint(int x, int y) const {
  const UIM3& board = *UIM3::active;
  const Vec3 world = board.items_holder->transform.PointToWorld(board.M3ToUIPos(M3Pos(x, y)));
  const Vec3 screen = board.CameraGetRoot()->GetInChildren<Camera>()->WorldToScreen(world);
  return {screen.x, screen.y};
}

// OpenLevel tries several times, for a scene or the end of a race may be due in the house first.
void PlayedGame::OpenLevel() {
  const auto may_start = [] { return UI::Find<UIM3LevelDescription>() != nullptr; };
  const auto is_warned = [] { return UI::Find(*WindowClass::Find("UIRiverRumbleWarning")) != nullptr; };
  for (int attempt = 0; attempt < 5; ++attempt) {
    ComeHome();
    if (!TryToPress("play_btn", 5)) continue;
    StepUntil([&] { return may_start() || is_warned(); }, 5);
    if (is_warned()) Press("green_btn");
    // The window must come and then stay for a second; if it vanishes, the next attempt starts
    // from home. After five failures EnterLevel is still called, and its Await throws.
    if (StepUntil(may_start, 5) && !StepUntil([&] { return !may_start(); }, 1)) break;
  }
  EnterLevel();
}

// An offer may lie over the window before the level.
void PlayedGame::EnterLevel() {
  Await<UIM3LevelDescription>();
  const auto has_gone = [] { return !UI::Find<UIM3LevelDescription>(); };
  // The first press may go to an offer on top, so there is a second. Each has three seconds to
  // take effect.
  for (int presses = 0; presses < 2 && !has_gone(); ++presses, StepUntil(has_gone, 3)) {
    Require(!UI::Exists<UIAttentionRestore>(UI::Any), "The player is asked which game goes on");
    Press("green_btn");
  }
  Require(StepUntil([] { return UIM3::active && UI::input_enabled(); }, 30), "The board does not come");
  Step(3);
  // The result is not checked: if the goals are still there after ten seconds, play goes on
  // regardless.
  StepUntil([] { return !UI::Exists<UIM3Start>(); }, 10);  // the goals pass by
}

// Needs an open board. Of equal hints the first cell's stays, as only a greater weight replaces
// it: weights 3, 5, 5 give the second cell. Without any hint no move is made and nothing is
// reported.
void PlayedGame::MakeMove() {
  UIM3& board = *UIM3::active;
  M3Hint best;
  M3MatchHinter hinter;
  for (const auto& cell : board.m3->field->all_cells()) {
    M3Hint hint;
    if (hinter.MatchHint(*board.m3, cell.pos, hint) && (!best.IsValid() || hint.weight > best.weight)) best = hint;
  }
  if (!best.IsValid()) return;
  if (best.direction == M3HintDirection::SELF)
    board.m3_recorder->TryActivateAt(best.start_pos);
  else
    board.m3_recorder->TrySwap(best.start_pos, best.dest_pos());
}

bool PlayedGame::PlayToTheEnd(int moves) {
  // A missing board counts as decided and is asked about first, so the code after it may use
  // UIM3::active.
  const auto is_decided = [] {
    return !UIM3::active || !UIM3::active->game_phase || UIM3::active->m3->IsGameOver(true);
  };
  for (int i = 0; i < moves && !is_decided(); ++i) {
    // False means either that the board did not settle within 60 seconds or, at the end, that the
    // moves ran out undecided. The wait may also end with the decision, hence the second question
    // before the move.
    if (!StepUntil([&] { return is_decided() || UIM3::active->m3->IsIdle({.check_tasks = true}); }, 60)) return false;
    if (!is_decided()) MakeMove();
    Step(0.1f);
  }
  return is_decided();
}

void PlayedGame::ReachGoals() {
  MakeMove();
  Step(1);
  if (!UIM3::active) return;  // a dialog has taken the board away
  bool ends_with_last_move = false;
  auto& field = *UIM3::active->m3->field;
  // Goals of the field and of its present zone are treated alike. The condition chooses which
  // variable is set: a collectable goal is not forced but notes that the level has to be played
  // out, and any other counts as complete.
  for (M3Goals* goals : {&field.goals, &field.zone->goals})
    for (M3Goals::Goal& goal : goals->goals) (goal.is_collectable() ? ends_with_last_move : goal.force_complete) = true;
  if (ends_with_last_move) PlayToTheEnd();
}

void PlayedGame::WinOnBoard() {
  ReachGoals();
  const auto is_taught = [] { return UI::Exists<UITutorialBubble>() || UI::Exists<UIBoosterPresentation>(); };
  // A lesson or a booster's presentation may show such a button too, so it counts as victory only
  // when neither is there.
  const auto is_won = [&] { return FindShown("continue_btn") && !is_taught(); };
  for (int attempt = 0; !StepUntil(is_won, 1); ++attempt) {
    Require(attempt < 60, Format("Level {0} is not won", {level()}));
    // On attempts 9, 19 and so on up to 59, the goals are set again if the board is still in play.
    if (attempt % 10 == 9 && UIM3::active && UIM3::active->game_phase) ReachGoals();  // those of its next field or zone
    Tap("goals_list");  // ends a lesson, and the celebration
  }
  Step(1.5f);
}

void PlayedGame::WinLevel() {
  OpenLevel();
  WinOpenLevel();
}

// Starts from an open board and returns as soon as level and board are gone. Windows that the
// house then opens are left to ComeHome.
void PlayedGame::WinOpenLevel() {
  WinOnBoard();
  Press("continue_btn");
  LeaveLevelWindows();
}

void PlayedGame::LoseLevel() {
  OpenLevel();
  MakeMove();
  // The board comes to rest after the move before it is ended by hand. The loss still allows moves
  // to be bought, which brings the window awaited next; leaving it declines them.
  StepUntil([] { return UIM3::active->m3->IsIdle({.check_tasks = true}); });
  UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
  Await<UIM3LossBuyMoves>();
  LeaveLevelWindows();
}

// Waits two seconds between attempts, at most 30 times.
void PlayedGame::LeaveLevelWindows() {
  const auto has_left = [this] { return game_mode() != GameMode::M3 && !UIM3::active; };
  for (int attempt = 0; !StepUntil(has_left, 2); ++attempt) {
    Require(attempt < 30, "The level is not left");
    GoOnWithLesson(*this);
    if (!UI::input_enabled()) continue;
    // Some windows don't take the back key.
    SceneObject* const button = attempt % 3 == 0 ? nullptr : FindShown(attempt % 3 == 1 ? "continue_btn" : "close_btn");
    // By turns of three the attempts use the back key, "continue_btn" and "close_btn"; if the
    // button is not shown, the back key stands in for it.
    if (button)
      Tap(ScreenPoint(*button));
    else
      UI::HandleAndroidBackButton();
  }
}

}  // namespace game
