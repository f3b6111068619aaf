#include "testing/game/random_player.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/canvas/button.h"
#include "engine/device/screen.h"
#include "match3/view/ui_m3.h"
#include "tutorials/tutorial.h"
#include "ui/windows/active_window.h"

namespace game {
namespace {

std::string PathOf(const SceneObject& object) {
  return object.Parent() ? PathOf(*object.Parent()) + "/" + object.Name() : object.Name();
}

bool IsOnTheScreen(Vec2 point) {
  const Screen& screen = Screen::Get();
  return point.x > 0 && point.y > 0 && point.x < float(screen.Width()) && point.y < float(screen.Height());
}

}  // namespace

void RandomPlayer::PlayForADay() {
  game.ComeHome();
  for (int i = random.Range(2, 8); i > 0; --i) DoSomething();
  CheckStock();
  GoAway();
}

void RandomPlayer::DoSomething() {
  if (OneIn(3))
    PlayALevel();
  else
    LookAround();
  game.ComeHome();
}

// Follows a button of the house to wherever it leads, and taps there for a while.
void RandomPlayer::LookAround() {
  for (int taps = random.Range(1, 8); taps > 0; --taps) {
    if (!TapAButton() || OneIn(8)) {
      const Vec2 anywhere{float(random.Range(1, Screen::Get().Width())),
                          float(random.Range(1, Screen::Get().Height()))};
      Write(Format("taps at {0}, {1}", {anywhere.x, anywhere.y}));
      game.Tap(anywhere);
    }
    game.Step(random.Value() * 2);
    if (UIM3::active) return PlayALevel();
  }
}

bool RandomPlayer::TapAButton() {
  if (!game.StepUntil([] { return UI::input_enabled() && !UI::in_animation(); }, 3)) return false;
  std::vector<Button*> buttons;
  for (auto window = UI::windows.rbegin(); window != UI::windows.rend() && buttons.empty(); ++window)
    if ((*window)->go && (*window)->go->IsActive()) (*window)->go->CollectInChildren(buttons, Search::ActiveOnly);
  std::erase_if(buttons, [](const Button* button) {
    return !button->IsInteractable() || !IsOnTheScreen(Harness::ScreenPoint(button->Owner()));
  });
  if (buttons.empty()) return false;
  const SceneObject& chosen = buttons[std::size_t(random.Range(0, int(buttons.size())))]->Owner();
  Write("taps " + PathOf(chosen));
  game.Tap(Harness::ScreenPoint(chosen));
  return true;
}

void RandomPlayer::PlayALevel() {
  if (!UIM3::active) {
    game.ComeHome();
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
  for (int i = 0; i < moves && UIM3::active && UIM3::active->game_phase && !UIM3::active->m3->IsGameOver(true); ++i) {
    game.MakeMove();
    game.StepUntil([] { return !UIM3::active || UIM3::active->m3->IsIdle(false, true); }, 20);
  }
  if (!UIM3::active || !UIM3::active->game_phase) return;
  if (OneIn(8)) return GoAway();
  if (OneIn(3)) {
    Write("loses it");
    UIM3::active->EndGame(false, true);
    game.Step(3);
  } else {
    Write("wins it");
    game.WinOpenLevel();
  }
}

void RandomPlayer::GoAway() {
  const std::int64_t seconds = OneIn(12)  ? -game.HOUR  // the clock is set back
                               : OneIn(8) ? random.Range(2, 9) * game.DAY
                                          : random.Range(1, 30) * game.HOUR;
  game.gateway.is_away = OneIn(4);
  const bool is_killed = OneIn(3);
  Write(Format("{0}, for {1} hours{2}", {is_killed ? "is killed" : "leaves", seconds / game.HOUR,
                                         game.gateway.is_away ? ", and the servers are away" : ""}));
  is_killed ? game.Kill(seconds) : game.Restart(seconds);
}

void RandomPlayer::CheckStock() {
  game.inventory().ForeachItem([&](std::uint32_t id, std::int64_t amount) {
    EXPECT_GE(amount, 0) << "of " << id << Diary();
    return false;
  });
}

void RandomPlayer::Write(std::string what) {
  const auto errors = game.UnexpectedErrors();
  if (errors.size() > errors_seen) diary.push_back("ERROR " + errors[errors_seen]->text);
  errors_seen = errors.size();
  diary.push_back(std::move(what));
}

std::string RandomPlayer::Diary() const {
  std::string lines;
  for (std::size_t i = diary.size() - std::min<std::size_t>(diary.size(), 60); i < diary.size(); ++i)
    lines += "\n  " + diary[i];
  return lines;
}

}  // namespace game
