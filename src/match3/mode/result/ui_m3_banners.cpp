/*
 * Opens and fills the banners at the start and end of a level. Open picks a window class by
 * difficulty and starts an asynchronous load; Init then hands over the session and the level data,
 * and Start, which relies on them, writes the texts. From there Update counts the time until the
 * banner closes itself, and OnRelease empties what was filled.
 */
#include "match3/mode/result/ui_m3_banners.h"

#include <algorithm>

#include "analytics/stats_util.h"
#include "common/g.h"
#include "common/l.h"
#include "engine/scene/scene.h"
#include "match3/mode/horoscope_look.h"
#include "match3/session/game_session.h"
#include "match3/session/m3_conf_repo.h"
#include "services/haptics.h"
#include "ui/place.h"
#include "ui/texts/reading.h"
#include "ui/ui.h"

namespace game {
namespace {

// Any difficulty other than Hard or VeryHard gets the normal window.
template <class Normal, class Hard, class VeryHard>
const WindowClass& ByDifficulty(const M3ConfLevel& level) {
  switch (level.difficulty) {
    case M3LevelOfDifficulty::VeryHard: return WindowClass::Of<VeryHard>();
    case M3LevelOfDifficulty::Hard: return WindowClass::Of<Hard>();
    default: return WindowClass::Of<Normal>();
  }
}

// The level is captured by reference and the banner keeps its address, so it must outlive both the
// loading and the banner.
void OpenResult(const WindowClass& type, M3GameSession* game, const M3ConfLevel& level) {
  const auto init = [game, &level](UIWindowBase& base) { dynamic_cast<UIM3ResultBanner&>(base).Init(game, level); };
  UI::OpenAsync(type, {.init = init}).Forget();
}

}  // namespace

void UIM3Banner::Update() {
  timer += Scenes::Get().clock.delta;
  // The longer time wins: with SHOW_TIME 2 and a reading time of 3.5 the banner stays 3.5 seconds,
  // unless a touch ends it sooner.
  if (UI::IsTouchBegan() || timer >= std::max(SHOW_TIME, reading_time)) CloseSelf();
}

UIM3Start::UIM3Start() : UIM3Banner(2) {}
// Defined here because the header merely declares M3ConfRepo, and unique_ptr needs the full type
// to delete it.
UIM3Start::~UIM3Start() = default;

void UIM3Start::Open(const M3ConfLevel& level, M3GameSession* game, const std::deque<M3Goals::Goal>& summed_goals) {
  // The goals are copied, since the caller's deque may be gone when the window has loaded.
  const auto init = [game, summed_goals](UIWindowBase& base) {
    dynamic_cast<UIM3Start&>(base).Init(summed_goals, game);
  };
  UI::OpenAsync(ByDifficulty<UIM3StartNormal, UIM3StartHard, UIM3StartVeryHard>(level), {.init = init}).Forget();
}

void UIM3Start::Init(const std::deque<M3Goals::Goal>& board_goals, M3GameSession* session) {
  StatsUtil::SetScreen(EnumScreenFunnel::M3Level);
  summed_goals = board_goals;
  game = session;
  // Made before the goals panel, which is built with it.
  configs = std::make_unique<M3ConfRepo>(*G::self->conf);
  goals = std::make_unique<UIHorizontalGoals>(Part("pivot/goals_horizontal_panel"), *configs);
}

bool UIM3Start::IsBonusLevel() const {
  return game && game->IsBonusLevel();
}

void UIM3Start::Start() {
  // A bonus level with more than one goal keeps the ordinary title, as coins are then not the
  // whole task.
  const bool collects_coins = IsBonusLevel() && summed_goals.size() == 1;
  Part("pivot/title_panel/text_title").Show(!collects_coins);
  Part("pivot/title_panel/text_bonus_level").Show(collects_coins);
  Part("pivot/title_panel/text_title").Write(L::T("Твои цели:"));
  Part("pivot/title_panel/text_bonus_level").Write(L::T("Собери как можно больше монет!"));
  goals->Init(summed_goals);
  const Place plate = Part("top_plate/plate");
  SetActiveAllChildren(plate, false);
  for (const char* part : {"text", "decor"}) plate[part].Show();
  // Without a session there is no hint, and reading_time stays 0, so SHOW_TIME alone decides.
  if (!game) return;
  const MesaGameplayM3Accumulation* gameplay = FindHoroscopeGameplay(game);
  if (gameplay && gameplay->IsLevelDisposable())
    UseHoroscopeLook(Part("pivot"), "decor", "gradient_backplate/backplate");
  if (G::self->tmnt_hub) ShowHint();
  // Measured after ShowHint, so that the hint's text counts towards the time.
  reading_time = FirstReadingTime(*Part("top_plate"));
}

void UIM3Start::OnRelease() {
  // Null if the window is released before Init.
  if (goals) goals->Clean();
  lent_layouts.GiveBack();
  UIM3Banner::OnRelease();
}

void UIM3ResultBanner::ShowText(std::string text, bool celebrates) {
  const Place plate = Part("gradient_backplate");
  // Kept so that OnRelease can empty the label.
  tf = &plate["gradient_backplate/goals_completed_backplate/text"].As<Label>();
  tf->text = std::move(text);
  plate["gradient_backplate/goals_completed_backplate/celebration"].Show(celebrates);
  const MesaGameplayM3Accumulation* gameplay = FindHoroscopeGameplay(game);
  if (gameplay && gameplay->IsLevelDisposable(*level)) UseHoroscopeLook(plate, "decor", "gradient_backplate/backplate");
}

void UIM3ResultBanner::OnRelease() {
  if (tf) tf->text.clear();
  UIM3Banner::OnRelease();
}

void UIM3Win::Open(M3GameSession* game, const M3ConfLevel& level) {
  OpenResult(ByDifficulty<UIM3WinNormal, UIM3WinHard, UIM3WinVeryHard>(level), game, level);
}

void UIM3Win::Start() {
  ShowText(L::T("Мы справились!"), true);
  Haptics::Vibrate(EnumVibration::UIM3Win);
}

void UIM3Loss::Open(M3GameSession* game, const M3ConfLevel& level) {
  OpenResult(ByDifficulty<UIM3LossNormal, UIM3LossHard, UIM3LossVeryHard>(level), game, level);
}

void UIM3Loss::Start() {
  ShowText(L::T("Цели не выполнены"), false);
}

// Closes the banner early, as a touch does, instead of waiting out its ten seconds.
bool UIM3Loss::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
