/*
 * Asks before a level is left, in a window class chosen by the level's difficulty, and reports the
 * answer once through a callback. Open hands the board and the session to the window, and Start
 * fills texts, buttons and goals from them, so both must be set before it runs. The buttons and
 * the back key all end in CloseSelf; OnClose then passes on the quit flag, which only TryQuit
 * raises.
 */
#include "match3/mode/ui_m3_quit.h"

#include "common/g.h"
#include "common/l.h"
#include "match3/session/game_session.h"
#include "match3/session/m3_conf_repo.h"
#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

const WindowClass& Variant(const M3GameSession& game) {
  switch (game.GetDifficulty()) {
    case M3LevelOfDifficulty::VeryHard: return WindowClass::Of<UIM3QuitVeryHard>();
    case M3LevelOfDifficulty::Hard: return WindowClass::Of<UIM3QuitHard>();
    default: return WindowClass::Of<UIM3QuitNormal>();
  }
}

}  // namespace

UIM3Quit::UIM3Quit() = default;
UIM3Quit::~UIM3Quit() = default;

void UIM3Quit::Open(const M3Sim& m3, M3GameSession& game, Complete OnComplete, SpecialOffersManager* special_offers) {
  // The window opens asynchronously, and board and session are captured by reference, so both must
  // outlive the opening and then the window.
  const auto init = [&m3, &game, OnComplete, special_offers](UIWindowBase& base) {
    auto& window = dynamic_cast<UIM3Quit&>(base);
    window.m3 = &m3;
    window.game = &game;
    window.OnComplete = OnComplete;
    window.special_offers = special_offers;
  };
  UI::OpenAsync(Variant(game), init, {}, {}, "", true).Forget();
}

void UIM3Quit::Start() {
  UIExtensions::SetAvatar(GetChild("texture_render/pivot"), GetAvatarSpec());
  ChildText("plate/title/txt", L::T("Выйти?"));
  // The warning about a lost life is hidden when the level costs none, that is at an amount of 0.
  GetChild("plate/txt").SetActive(game->lives_cost.amount > 0);
  ChildText("plate/txt", L::T("Ты потеряешь жизнь!"));
  ChildText("plate/btn1/image/txt", L::T("Продолжить"));
  MakeButton("plate/btn1", [this] { CloseSelf(); });
  ChildText("plate/btn2/image/txt", L::T("Выйти"));
  MakeButton("plate/btn2", [this] { TryQuit(); });
  ShowGoals();
  GetChild("assembly_failed_bubble").SetActive(false);  // stub: tells what else would be lost
}

// A level that only gathers coins has nothing to complete.
void UIM3Quit::ShowGoals() {
  configs = std::make_unique<M3ConfRepo>(*G::self->conf);
  goals = std::make_unique<UIHorizontalGoals>(GetChild("plate/panel"), *configs,
                                              GoalSlotPaths{.tpl = "grid/icon", .counter = "goals_counter", .icon = ""});
  goals->Init(M3Extensions::GetGoals(*game->level));
  const auto& summed = m3->goals.summed_goals;
  // Exactly one summed goal on a bonus level: its tick is held back even when the goal counts as
  // complete.
  const bool collects_coins = game->IsBonusLevel() && summed.size() == 1;
  for (std::size_t i = 0; i < summed.size(); ++i) goals->MarkComplete(i, summed[i].is_complete() && !collects_coins);
}

void UIM3Quit::TryQuit() {
  quit = true;
  CloseSelf();
}

bool UIM3Quit::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIM3Quit::OnClose() {
  // The callback is emptied before it is called, so a second close reports nothing.
  if (const Complete told = std::exchange(OnComplete, nullptr)) told(quit);
  UIWindowBase::OnClose();
}

}  // namespace game
