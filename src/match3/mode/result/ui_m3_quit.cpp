/*
 * Asks for confirmation before a level is left and reports the answer. Open chooses the window
 * class, Init stores the session, and Start fills in the texts, the remaining goals and the
 * warning bubble. TryQuit is the one place that sets quit; the continue button and Back just close
 * the window, which counts as staying. OnClose sends the statistics and passes quit to OnComplete.
 */
#include "match3/mode/result/ui_m3_quit.h"

#include "common/g.h"
#include "common/l.h"
#include "match3/session/game_session.h"
#include "match3/session/m3_conf_repo.h"
#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/mesa_extensions.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {
namespace {

// The kind of session goes before the difficulty, so a hard horoscope level gets the horoscope
// window.
const WindowClass& QuitVariant(const M3GameSession& game) {
  if (MesaExtensions::IsFosterKidSession(game)) return WindowClass::Of<UIM3QuitFosterKid>();
  if (MesaExtensions::IsNestlingSession(game)) return WindowClass::Of<UIM3QuitNestling>();
  if (MesaExtensions::IsHoroscopeSession(game)) return WindowClass::Of<UIM3QuitHoroscope>();
  switch (game.GetDifficulty()) {
    case M3LevelOfDifficulty::VeryHard: return WindowClass::Of<UIM3QuitVeryHard>();
    case M3LevelOfDifficulty::Hard: return WindowClass::Of<UIM3QuitHard>();
    default: return WindowClass::Of<UIM3QuitNormal>();
  }
}

}  // namespace

UIM3Quit::UIM3Quit() = default;
UIM3Quit::~UIM3Quit() = default;

// Loading is asynchronous and init holds references: the board and the session must still exist
// when the window is ready.
void UIM3Quit::Open(const M3Sim& m3, M3GameSession& game, Complete OnComplete, SpecialOffersManager* special_offers) {
  const auto init = [&m3, &game, OnComplete, special_offers](UIWindowBase& base) {
    dynamic_cast<UIM3Quit&>(base).Init(m3, game, OnComplete, special_offers);
  };
  UI::OpenAsync(QuitVariant(game), {.init = init}).Forget();
}

void UIM3Quit::Init(const M3Sim& board, M3GameSession& session, Complete on_complete,
                    SpecialOffersManager* special_offers) {
  m3 = &board;
  game = &session;
  OnComplete = std::move(on_complete);
  active = UIM3FailedBubble::Features::Of(session, false, special_offers);
}

// Before Init there is no session, which counts as no bonus level.
bool UIM3Quit::IsBonusLevel() const {
  return game && game->IsBonusLevel();
}

void UIM3Quit::Start() {
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  Part("plate/title/txt").Write(L::T("Выйти?"));
  // A level that costs no lives gives no warning; the text is written all the same but stays
  // hidden.
  Part("plate/txt").Show(game->lives_cost.amount > 0);
  Part("plate/txt").Write(GetWarning());
  Part("plate/btn1/image/txt").Write(L::T("Продолжить"));
  Part("plate/btn1").OnPress([this] { CloseSelf(); });
  Part("plate/btn2/image/txt").Write(L::T("Выйти"));
  Part("plate/btn2").OnPress([this] { TryQuit(); });
  ShowGoals();
  failed_bubble =
      std::make_unique<UIM3FailedBubble>(Part("assembly_failed_bubble"), *game, lent_layouts.Adder(), active);
}

std::string UIM3Quit::GetWarning() const {
  return L::T("Ты потеряешь жизнь!");
}
std::string UIM3QuitFosterKid::GetWarning() const {
  return L::T("Если сдашься сейчас, потеряешь одну улыбку!");
}
std::string UIM3QuitNestling::GetWarning() const {
  return L::T("Если сдашься сейчас, то потеряешь одно перо!");
}

// Special rewards are at stake only on a disposable level. If the event or its gameplay is
// missing, the warning about a life is used.
std::string UIM3QuitHoroscope::GetWarning() const {
  const auto* horoscope = G::self->mesa_manager->Get<MesaHoroscope>();
  const bool is_disposable = horoscope && horoscope->m3_gameplay && horoscope->m3_gameplay->IsLevelDisposable();
  return is_disposable ? L::T("Если сдашься сейчас, потеряешь особые награды.") : UIM3Quit::GetWarning();
}

// A level that only gathers coins has nothing to complete.
void UIM3Quit::ShowGoals() {
  // The slots are made from the level's goals, while the counts come from the board's summed goals
  // by index, so both lists must have the same order.
  configs = std::make_unique<M3ConfRepo>(*G::self->conf);
  goals = std::make_unique<UIHorizontalGoals>(
      Part("plate/panel"), *configs, GoalSlotPaths{.tpl = "grid/icon", .counter = "goals_counter", .icon = ""});
  goals->Init(M3Extensions::GetGoals(*game->level));
  const auto& summed = m3->goals.summed_goals;
  // On a bonus level with a single goal the slot is not ticked off even when the goal is complete.
  // In other cases a goal of 20 with 13 collected shows 7, and is marked once it is complete.
  const bool collects_coins = IsBonusLevel() && summed.size() == 1;
  for (std::size_t i = 0; i < summed.size(); ++i) {
    goals->ShowCount(i, summed[i].required_num - summed[i].collected_num);
    goals->MarkComplete(i, summed[i].is_complete() && !collects_coins);
  }
}

// A bubble that has just appeared keeps the window open and quit false; the player has to press
// again.
void UIM3Quit::TryQuit() {
  if (failed_bubble->ShowIfNecessary()) return;
  quit = true;
  CloseSelf();
}

// Back means staying in the level, so no warning is needed.
bool UIM3Quit::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIM3Quit::OnClose() {
  if (failed_bubble) {
    // This window has no continue steps, so the index is fixed at 1.
    failed_bubble->SendStats(1, UIM3FailedBubbleWndType::UIM3Quit,
                             quit ? UIM3FailedBubbleAction::Left : UIM3FailedBubbleAction::Continued);
    failed_bubble->HideIfNecessary();
  }
  // Taken out before the call, so the answer is given at most once.
  if (const Complete told = std::exchange(OnComplete, nullptr)) told(quit);
  UIWindowBase::OnClose();
}

void UIM3Quit::OnRelease() {
  lent_layouts.GiveBack();
  UIWindowBase::OnRelease();
}

}  // namespace game
