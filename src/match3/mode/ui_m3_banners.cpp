/*
 * Opens and runs the short banners at the start and end of a level. Each Open picks the window
 * class by the level's difficulty and lets the UI create it later, so what the window needs is
 * handed over by the init callback before Start fills in the texts. The shared base counts the
 * time and closes the banner once its show time is over.
 */
#include "match3/mode/ui_m3_banners.h"

#include "analytics/stats_util.h"
#include "common/g.h"
#include "common/l.h"
#include "engine/scene.h"
#include "match3/session/game_session.h"
#include "match3/session/m3_conf_repo.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr const char* BANNER_TEXT = "gradient_backplate/gradient_backplate/goals_completed_backplate/text";

template <class Normal, class Hard, class VeryHard>
const WindowClass& ByDifficulty(const M3ConfLevel& level) {
  // Any difficulty other than the two named gets the normal variant.
  switch (level.difficulty) {
    case M3LevelOfDifficulty::VeryHard: return WindowClass::Of<VeryHard>();
    case M3LevelOfDifficulty::Hard: return WindowClass::Of<Hard>();
    default: return WindowClass::Of<Normal>();
  }
}

}  // namespace

void UIM3Banner::Update() {
  timer += Scenes::Get().clock.delta;
  // With a show time of 2 and frames of 0.5 s the banner closes on the fourth frame.
  if (timer >= SHOW_TIME) CloseSelf();
}

bool UIM3Banner::OnAndroidBack() {
  CloseSelf();
  return true;
}

UIM3Start::UIM3Start() : UIM3Banner(2) {}
// Defined here because the header only declares M3ConfRepo, and unique_ptr needs the full type to
// delete it.
UIM3Start::~UIM3Start() = default;

void UIM3Start::Open(const M3ConfLevel& level, M3GameSession* game, const std::deque<M3Goals::Goal>& summed_goals) {
  // The goals are captured by value because the window opens after this call may have returned.
  // The session is captured as a pointer and must live on until then.
  const auto init = [game, summed_goals](UIWindowBase& base) {
    auto& window = dynamic_cast<UIM3Start&>(base);
    StatsUtil::SetScreen(EnumScreenFunnel::M3Level);
    window.summed_goals = summed_goals;
    window.game = game;
  };
  UI::OpenAsync(ByDifficulty<UIM3StartNormal, UIM3StartHard, UIM3StartVeryHard>(level), init, {}, {}, "", true).Forget();
}

bool UIM3Start::IsBonusLevel() const { return game && game->IsBonusLevel(); }

void UIM3Start::Start() {
  // A bonus level with one summed goal gets the coin title; with two goals it keeps the usual one.
  const bool collects_coins = IsBonusLevel() && summed_goals.size() == 1;
  GetChild("pivot/title_panel/text_title").SetActive(!collects_coins);
  GetChild("pivot/title_panel/text_bonus_level").SetActive(collects_coins);
  ChildText("pivot/title_panel/text_title", L::T("Твои цели:"));
  ChildText("pivot/title_panel/text_bonus_level", L::T("Собери как можно больше монет!"));
  configs = std::make_unique<M3ConfRepo>(*G::self->conf);
  // The configs come first, as the goals panel is built on them.
  goals = std::make_unique<UIHorizontalGoals>(GetChild("pivot/goals_horizontal_panel"), *configs);
  goals->Init(summed_goals);
  SceneObject& plate = GetChild("top_plate/plate");  // stub: what the level may win in events and competitions
  for (int i = 0; i < plate.ChildCount(); ++i) plate.Child(i).SetActive(false);
  // The prefix picks the free function, since the window's own GetChild hides it. A name before
  // the double colon is looked up as a namespace or type, so the game field does not get in the
  // way.
  for (const char* part : {"text", "decor"}) game::GetChild(plate, part).SetActive(true);
}

void UIM3Start::OnRelease() {
  if (goals) goals->Clean();
  UIM3Banner::OnRelease();
}

void UIM3Win::Open(M3GameSession*, const M3ConfLevel& level) {
  UI::OpenAsync(ByDifficulty<UIM3WinNormal, UIM3WinHard, UIM3WinVeryHard>(level)).Forget();
}

void UIM3Win::Start() { ChildText(BANNER_TEXT, L::T("Мы справились!")); }

void UIM3Loss::Open(M3GameSession*, const M3ConfLevel& level) {
  UI::OpenAsync(ByDifficulty<UIM3LossNormal, UIM3LossHard, UIM3LossVeryHard>(level)).Forget();
}

void UIM3Loss::Start() { ChildText(BANNER_TEXT, L::T("Цели не выполнены")); }

}  // namespace game
