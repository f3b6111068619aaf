/*
 * Plays a PlayedGame by chance. PlayForADay lets DoSomething look around the house or play levels
 * a few times, then ends the day in GoAway, which may lead through ComeBack to Start and a restart
 * of the game. Around a restart, Start compares what the player had won with what is there now, in
 * `won`, and `kept` says how much of it must have survived. With a second device, `told` holds
 * what the servers must know by then. Errors are let through unless the gateway lies; then
 * StartAgain restarts until the game runs.
 */
#include "testing/game/random_player.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <utility>

#include "account/sign_in/ui_attention_restore.h"
#include "core/text/format.h"
#include "engine/canvas/button.h"
#include "engine/canvas/input_field.h"
#include "engine/device/screen.h"
#include "engine/input/input.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/view/ui_m3.h"
#include "save/game_data.h"
#include "testing/game/other_device.h"
#include "testing/gateway/save_service.h"
#include "tutorials/tutorial.h"
#include "ui/windows/active_window.h"
#include "world/hud/hud_elements.h"

namespace game {
namespace {

// The borders count as outside: on a screen 100 wide, x = 0 and x = 100 are off it and x = 1 to 99
// may be on it, which are just the values that SomePoint draws.
bool IsOnTheScreen(Vec2 point) {
  const Screen& screen = Screen::Get();
  return point.x > 0 && point.y > 0 && point.x < float(screen.Width()) && point.y < float(screen.Height());
}

bool IsAskedWhichGame() {
  return UI::Exists<UIAttentionRestore>(UI::Any);
}

}  // namespace

// The handler covers the whole body, so an Error out of a restart in GoAway lands here too. Range
// leaves out its upper end, so a day has two to seven things.
void RandomPlayer::PlayForADay() try {
  game.ComeHome();
  for (int i = random.Range(2, 8); i > 0; --i) DoSomething();
  CheckStock();
  game.gateway.ForgetReceived();
  GoAway();
} catch (const Error& problem) {
  // Only lying servers excuse an Error; with honest ones it goes on to the test.
  if (!game.gateway.lies) throw;
  StartAgain(problem.what());
}

// StartAgain is the only way on from some dialogs. The last attempt finds servers that are whole again.
void RandomPlayer::StartAgain(const std::string& problem) {
  Write("stands still: " + problem);
  const auto lies = game.gateway.lies;
  // Five attempts, counted 4 to 0. Each sets is_away anew, so a connection that GoAway cut is back
  // except in the attempt numbered 1, and attempt 0 drops the lies. They are put back from the
  // copy once a start succeeds; if the last attempt fails too, its Error goes up.
  for (int attempts = 4;; --attempts) {
    game.gateway.is_away = attempts == 1;
    if (attempts == 0) game.gateway.lies.reset();
    try {
      ComeBack(true, game.HOUR);
      game.gateway.lies = lies;
      return;
    } catch (const Error& again) {
      Write(std::string("still stands: ") + again.what());
      if (attempts == 0) throw;
    }
  }
}

void RandomPlayer::DoSomething() try {
  // Without lies or another device nothing is drawn, and is_away stays as the last GoAway left it.
  if (game.gateway.lies || has_other_device) game.gateway.is_away = OneIn(6);
  if (OneIn(3))
    PlayALevel();
  else
    LookAround();
  game.ComeHome();
  CheckIcons();
} catch (const Error&) {
  // The question about two games may cut off whatever was going on, so an Error under that window
  // is no failure. Any other Error goes up to PlayForADay.
  if (!IsAskedWhichGame()) throw;
  Write("is asked in the middle of it which game goes on");
  game.ComeHome();
}

// No window opens by itself while an icon plays an animation.
void RandomPlayer::CheckIcons() {
  // A house without this HUD counts as at rest, and so does a UI that waits for the player, since
  // waiting longer would not end that.
  const auto are_at_rest = [] {
    const auto* const hud = UI::Find<UIIdleHudExt>();
    return !hud || !hud->IsPlayingActivities() || UI::RequiresUserInteraction();
  };
  EXPECT_TRUE(game.StepUntil(are_at_rest, 30)) << "An icon never comes to rest" << Diary();
}

// Follows the buttons of the house to wherever they lead.
void RandomPlayer::LookAround() {
  for (int things = random.Range(2, 20); things > 0; --things) {
    // TryAControl does its own tap, so a random point is touched only in one case of eight or when
    // there was no control to tap.
    if (OneIn(8) || !TryAControl()) TouchAnything();
    if (OneIn(6)) LookAway();
    game.Step(random.Value() * 2);
    if (IsAskedWhichGame()) return;
    // A tap may have opened a level. PlayALevel then finds UIM3::active set and skips its own way
    // into one.
    if (UIM3::active) return PlayALevel();
    if (OneIn(40)) return GoAway();
  }
}

void RandomPlayer::TouchAnything() {
  // Both points are drawn even for a tap or a hold, so each kind of touch uses up as many random
  // numbers and a seed stays comparable.
  const Vec2 from = SomePoint(), to = SomePoint();
  switch (random.Range(0, 3)) {
    case 0: Write(Format("taps at {0}, {1}", {from.x, from.y})); return game.Tap(from);
    case 1: Write(Format("holds {0}, {1}", {from.x, from.y})); return game.Hold(from, 1.6f);
    default: Write(Format("drags {0}, {1} to {2}, {3}", {from.x, from.y, to.x, to.y})); return game.Drag(from, to);
  }
}

bool RandomPlayer::TryAControl() {
  // False means that nothing was tapped, either because input stayed locked or because no control
  // was found. LookAround and TryTheBoardsControls rely on that.
  if (!game.StepUntil([] { return UI::input_enabled() && !UI::in_animation(); }, 3)) return false;
  Selectable* const control = LeastTriedControl();
  if (!control) return false;
  // The path and the type are read before the tap, because the tap may close the window and
  // destroy the control. The try is also counted first, so a control whose tap throws is not the
  // favourite again.
  const std::string path = control->Owner().Path();
  ++tries[path];
  Write("taps " + path);
  const bool is_text = dynamic_cast<InputField*>(control) != nullptr;
  game.Tap(Harness::ScreenPoint(control->Owner()));
  if (is_text) {
    Input::Get().TypeText(OneIn(2) ? "Марта" : "42");
    if (OneIn(2)) Input::Get().PressKey(Key::Enter);
    game.Step();
  }
  return true;
}

// LeastTriedControl chooses in the topmost window that has controls. Nobody starts the whole game over by chance.
Selectable* RandomPlayer::LeastTriedControl() {
  std::vector<Selectable*> controls;
  // Goes from the last window, the topmost, downwards. The filter runs inside the loop, so a
  // window whose controls are all disabled or off the screen lets the next one below have its
  // turn.
  for (auto window = UI::windows.rbegin(); window != UI::windows.rend() && controls.empty(); ++window) {
    if ((*window)->go && (*window)->go->IsActive()) (*window)->go->CollectInChildren(controls, Search::ActiveOnly);
    std::erase_if(controls, [](const Selectable* control) {
      return !control->IsInteractable() || !IsOnTheScreen(Harness::ScreenPoint(control->Owner())) ||
             control->Owner().Name() == "start_over_btn";
    });
  }
  if (controls.empty()) return nullptr;
  // One time in three the counts are ignored, so that well-known controls are used again as well.
  if (OneIn(3)) return controls[std::size_t(random.Range(0, int(controls.size())))];
  // min_element takes the first of equals, so the rotation lets chance decide between them. With
  // counts 1, 0, 0 and a rotation by 2 the order becomes 0, 1, 0, and the control that was third
  // is chosen.
  std::ranges::rotate(controls, controls.begin() + random.Range(0, int(controls.size())));
  // operator[] enters an unknown path with 0, so untried controls come before all that have been
  // tapped.
  return *std::ranges::min_element(controls, {},
                                   [this](const Selectable* control) { return tries[control->Owner().Path()]; });
}

Vec2 RandomPlayer::SomePoint() {
  const Screen& screen = Screen::Get();
  return {float(random.Range(1, screen.Width())), float(random.Range(1, screen.Height()))};
}

void RandomPlayer::PlayALevel() {
  if (!UIM3::active) {
    game.ComeHome();
    if (G::self->m3_levels->GetMainSequence()->IsComplete()) return Write("has played all levels");
    // Without a life no level can be opened, so the calendar moves on by an hour first; the step
    // lets the game see it.
    if (game.Has(EnumStock::M3_LIFE) == 0) {
      Write("waits for a life");
      game.MoveCalendar(game.HOUR);
      game.Step(1);
      game.ComeHome();
    }
    game.OpenLevel();
  }
  const int moves = random.Range(0, 6);
  Write(Format("plays level {0}, {1} moves", {game.level(), moves}));
  // Zero to five moves. A move may end the level or close its window, so all of this is asked
  // again before each one.
  for (int i = 0; i < moves && UIM3::active && UIM3::active->game_phase && !UIM3::active->m3->IsGameOver(true); ++i) {
    if (OneIn(4)) TryTheBoardsControls();
    if (OneIn(5)) LookAway();
    // The controls or the pause just above may have led out of the level, and MakeMove needs one.
    if (!UIM3::active || !UIM3::active->game_phase) return;
    game.MakeMove();
    game.StepUntil([] { return !UIM3::active || UIM3::active->m3->IsIdle({.check_tasks = true}); }, 20);
  }
  if (!UIM3::active || !UIM3::active->game_phase) return;
  // Of the levels still open here, 1/8 are left in the middle, 7/24 are lost and 7/12 are won.
  if (OneIn(8)) return GoAway();
  if (OneIn(3)) {
    Write("loses it");
    UIM3::active->EndGame({.is_win = false, .can_buy_moves = true});
    game.Step(3);
  } else {
    Write("wins it");
    game.WinOpenLevel();
  }
}

// Boosters, the pause and what they lead to; and back to the board.
void RandomPlayer::TryTheBoardsControls() {
  // One to three controls, and none after the first failed try.
  for (int things = random.Range(1, 4); things > 0 && TryAControl(); --things) game.Step(random.Value() * 2);
  // Either the level is gone, or the board is free again with no window or dialog over it and
  // input enabled; otherwise the next move would meet a covered board.
  game.ComeHomeUnless([] { return !UIM3::active || (!UI::HaveOpenWindowOrDialog() && UI::input_enabled()); });
}

// On a phone the game goes on where it was, however long that takes.
void RandomPlayer::LookAway() {
  game.Step(random.Value() * 2);
  // Half the time 1 to 59 minutes, otherwise 1 to 59 hours.
  const std::int64_t seconds = OneIn(2) ? random.Range(1, 60) * 60 : random.Range(1, 60) * game.HOUR;
  Write(Format("looks away for {0} minutes at {1}", {seconds / 60, game.OpenWindows()}));
  game.scenes.Pause(true);
  // The calendar jumps between the two calls of Pause without a frame, so the game meets the whole
  // gap at once when it resumes.
  game.MoveCalendar(seconds);
  game.scenes.Pause(false);
  game.Step(random.Value() * 3);
}

void RandomPlayer::GoAway() {
  // Outside a level half of the departures are only a pause. Inside one the game is always ended,
  // so that restarts in the middle of a level are tried often.
  if (!UIM3::active && OneIn(2)) return LookAway();
  // One in twelve sets the clock back by an hour; of the rest, one in eight lasts 2 to 8 days and
  // the others 1 to 29 hours.
  const std::int64_t seconds = OneIn(12)  ? -game.HOUR  // the clock is set back
                               : OneIn(8) ? random.Range(2, 9) * game.DAY
                                          : random.Range(1, 30) * game.HOUR;
  // Set before ComeBack, so that both the departure and the starts after it meet the same servers.
  game.gateway.is_away = OneIn(4);
  const bool is_killed = OneIn(3);
  Write(Format("{0}, for {1} hours{2}", {is_killed ? "is killed" : "leaves", seconds / game.HOUR,
                                         game.gateway.is_away ? ", and the servers are away" : ""}));
  ComeBack(is_killed, seconds);
}

// ComeBack first looks in at once, when nothing is over yet, perhaps with a release.
void RandomPlayer::ComeBack(bool is_killed, std::int64_t seconds) {
  if (releases && OneIn(3)) Write("gets a release: " + releases->Next(game.folder));
  Start(is_killed, 0);
  // The second start follows an orderly departure even if the first followed a kill, and only here
  // does time pass.
  Start(false, seconds);
}

// Start may lead nowhere. Then the next one has the same to keep.
void RandomPlayer::Start(bool after_a_kill, std::int64_t seconds_away) {
  using enum Winnings::Kept;
  // Still true if an earlier Start threw before its end. The game may then be half started, so it
  // is neither asked to save nor compared, and `won` and `kept` stay as they were before the first
  // attempt.
  const bool is_repeated = std::exchange(is_starting, true);  // minutes later
  if (!is_repeated) {
    if (has_other_device) TellServers(after_a_kill);
    kept = ForEver;
    // A dialog may have ended the game. Under a question between two games, or in the middle of a scene, it can't save.
    const auto can_save = [this] { return !game.scenes.HasQuit() && G::self->game_data->CanSave(); };
    const auto is_saved = [&] { return !can_save() || !G::self->game_data->HasNews(); };
    // Waits for a save before the game is ended, or a kill would take what is new with it. A level
    // under way is exempt.
    if (!UIM3::active) EXPECT_TRUE(game.StepUntil(is_saved, 2)) << "Nothing saves what is new" << Diary();
    if (can_save()) {
      // Also moves `won` up to the present, the state that the check after the restart compares
      // with. If the game can't save, the older state stays and only ForEver is asked for.
      CheckWinnings(ForEver);
      kept = game.gateway.lies ? WhileItLasts : WhileServersSaySo;
    }
  }
  // std::min can lower `kept` but never raise it, so these cases don't widen what was demanded
  // above.
  if (UIM3::active || seconds_away != 0 || is_repeated) kept = std::min(kept, UntilSpent);
  after_a_kill ? game.Terminate() : game.Leave();
  // Between the end of one run and the next start, the only time when no game has the folder open.
  if (has_other_device && OneIn(2)) TakeOtherDevice();
  game.Restart(seconds_away);
  // Not reached if Restart throws; that is how the next Start knows that it is a repetition.
  is_starting = false;
  CheckWinnings(kept);
  if (has_other_device && !game.gateway.is_away)
    EXPECT_EQ(game.gateway.Get<SaveService>().ConflictOf(game.root().game_data->EXT_ID()), "")
        << "Two devices go on with one game, and nobody asks" << Diary();
}

void RandomPlayer::JoinOnOtherDevice() {
  // Winnings() takes stock of the running game, so this has to come before the join, and the one
  // for `won` after it.
  won_there = Winnings();
  // The qualified name reaches the free function, which the method of the same name would hide.
  game::JoinOnOtherDevice(game);
  won = Winnings();
  has_other_device = true;
  // The callback holds `this`, so the player must stay where it is for as long as the game may
  // ask.
  game.keeps_own_game = [this] { return KeepsOwnGame(); };
}

DataGame RandomPlayer::GameAtServers() const {
  return game.gateway.Get<SaveService>().PlayerWith(game.root().game_data->EXT_ID()).game;
}

// The servers know everything when the player leaves by themselves, or has been at home with a connection: within
// seconds, or a minute after it has come back. What a kill keeps from them is still on this device.
void RandomPlayer::TellServers(bool is_killed) {
  // While the servers hold an open conflict, `told` stays as it is, and KeepsOwnGame will check
  // against it.
  if (!game.gateway.Get<SaveService>().ConflictOf(game.root().game_data->EXT_ID()).empty()) return;
  told.reset();
  // `told` is empty from here on, so after an early return nothing is demanded of the servers.
  if (game.gateway.is_away || UIM3::active || game.scenes.HasQuit() || !G::self->game_data->CanSave()) return;
  const auto lacking = [this] { return Winnings(GameAtServers()).LostSince(Winnings()); };
  if (OneIn(2)) {
    // Up to 70 seconds in steps of one, and none if the servers lack nothing already.
    for (int seconds = 0; seconds < 70 && !lacking().empty(); ++seconds) game.Step(1);
    if (!G::self->game_data->CanSave()) return;  // a reward has come that waits for a tap
    EXPECT_EQ(lacking(), "") << "The servers never hear of it" << Diary();
  } else if (is_killed) {
    return;
  }
  // Takes stock of the present. A player who leaves without having waited gets here too, because
  // Leave still tells the servers.
  told.emplace();
}

void RandomPlayer::TakeOtherDevice() {
  Write("takes the other device");
  game.TakeOtherDevice();
  // What was won belongs to a device, so it changes places along with the files. Otherwise the
  // next check would compare one device with the other.
  std::swap(won, won_there);
  std::swap(kept, kept_there);
  kept = std::min(kept, Winnings::Kept::UntilSpent);  // it may have been lying there for days
}

// KeepsOwnGame answers the question which game goes on.
bool RandomPlayer::KeepsOwnGame() {
  const Winnings servers(GameAtServers());
  // Compared before the choice, which replaces what is known about either game.
  if (told) EXPECT_EQ(servers.LostSince(*told, Winnings::Kept::WhileItLasts), "") << "The servers lack it" << Diary();
  const bool keeps = OneIn(4);
  Write(keeps ? "keeps the game of this device" : "goes on with the game of the other device");
  if (keeps) {
    told.reset();
  } else {
    // From now on the servers' game is the one to compare with; the winnings of this device are
    // given up and must not be missed at the next check.
    won = servers;
    kept = Winnings::Kept::UntilSpent;
  }
  return keeps;
}

void RandomPlayer::CheckWinnings(Winnings::Kept which) {
  // `won` moves on even if the check fails, so one loss is reported once and not again at each
  // later start.
  const Winnings before = std::exchange(won, Winnings());
  EXPECT_EQ(won.LostSince(before, which), "") << Diary();
}

void RandomPlayer::CheckStock() {
  if (!game.gateway.lies) EXPECT_EQ(game.Debts(), "") << Diary();
}

void RandomPlayer::Write(std::string what) {
  const auto errors = game.UnexpectedErrors();
  // Only the first new error is noted, ahead of the action that follows it. With 2 seen and 5
  // there now, errors[2] is written and the next two are passed over.
  if (errors.size() > errors_seen) diary.push_back("ERROR " + errors[errors_seen]->text);
  errors_seen = errors.size();
  diary.push_back(std::move(what));
}

std::string RandomPlayer::Diary(std::size_t most) const {
  std::string lines;
  // The inner min keeps the unsigned difference from wrapping: 75 lines with `most` at 60 start at
  // 15, and 10 lines start at 0.
  for (std::size_t i = diary.size() - std::min(diary.size(), most); i < diary.size(); ++i) lines += "\n  " + diary[i];
  return lines;
}

}  // namespace game
