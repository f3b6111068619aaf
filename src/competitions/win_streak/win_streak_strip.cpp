/*
 * Fills the streak panel in a level's start window. Show looks for a streak that the level counts
 * for, and shows or hides the panel and the help button accordingly. ShowProgress then draws the
 * step that was shown last and, if the present one differs, starts the coroutine Move, which
 * brings bar, counter and basket to it over several frames. The streak's last_showed_win carries
 * the old state from one opening to the next.
 */
#include "competitions/win_streak/win_streak_strip.h"

#include <algorithm>
#include <cmath>

#include "assets/assets.h"
#include "competitions/win_streak/win_streak.h"
#include "core/text/format.h"
#include "engine/canvas/image.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "match3/mode/start/level_start_window.h"
#include "match3/session/game_session.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {
namespace {

constexpr const char* STRIP = "pivot/goals_horizontal_panel_sheep";

// Gives null both for a missing basket and for one without an Animator, so callers can use the
// animator of what they get without a further test.
SceneObject* FindBasket(Place baskets, std::int64_t index) {
  const Place basket = baskets.Find(Format("basket_{0:00}", {index}));
  return basket && basket->Get<Animator>() ? basket : nullptr;
}

// DrawStep shows the streak's own emblem. Some are pictures, the others layouts with one.
void DrawStep(SceneObject& basket, const WinStreakExt& streak, std::uint32_t step) {
  Image& picture = Place(basket)["emblem"].As<Image>();
  if (streak.IsBee()) return UIExtensions::SetImage(picture, streak.GetIcon(step));
  // The layout is requested inactive, just to take the sprite of its first image, and is released
  // again. Without a layout the basket keeps the picture it had.
  SceneObject* const emblem = Assets::Request(streak.GetIcon(step), {.activate = false, .can_be_null = true});
  if (!emblem) return;
  if (const auto* drawn = emblem->GetInChildren<Image>(Search::AlsoInactive)) picture.sprite = drawn->sprite;
  Assets::Release(emblem);
}

// Move lets the basket of the old step go, broken when the streak is, and that of the new one come.
Task<void> Move(Place progress, std::int64_t shown, std::int64_t target, std::int64_t max) {
  progress["progressbar"].As<LinearSmoothProgressBar>().SetProgress(float(target) / float(max), true, 1);
  const Place counter = progress["counter_txt"], baskets = progress["basket_anchor"];
  // Counts for one second of the scene's clock: from step 1 to step 3 it reads 2 halfway. The
  // counter is tested again after each frame, as it may be gone by then.
  for (float time = 0; counter && time < 1; co_await NextFrame{}) {
    time = std::min(time + Scenes::Get().clock.delta, 1.0f);
    const auto now = std::lround(std::lerp(float(shown), float(target), time));
    if (counter) counter.Write(Format("{0}/{1}", {now, max}));
  }
  if (!baskets) co_return;
  if (const Ref<SceneObject> old = FindBasket(baskets, shown)) {
    const char* const leaving = target < shown ? "destroy" : "close";
    const Ref<Animator> animator = old->Get<Animator>();
    // The trigger need not take effect at once, so the first loop waits until the state is entered
    // and the second until it is left. With the second alone, the basket could be hidden before
    // its animation had begun.
    animator->SetTrigger(leaving);
    while (animator && !animator->IsIn(leaving)) co_await NextFrame{};
    while (animator && animator->IsIn(leaving)) co_await NextFrame{};
    if (old) old->SetActive(false);
  }
  SceneObject* next = baskets ? FindBasket(baskets, target) : nullptr;
  if (!next) co_return;
  next->SetActive(true);
  next->Get<Animator>()->SetTrigger("open");
}

// ShowProgress counts steps, some of which take several wins.
void ShowProgress(LevelStartWindow& window, WinStreakExt& streak) {
  const std::int64_t max = streak.GetProgressMax(), shown = streak.GetStep(streak.last_showed_win),
                     target = streak.GetCurStep();
  // The old mark has been turned into a step above, before it moves on here; the next opening
  // starts from the wins of this one.
  streak.last_showed_win = streak.GetAmountWins();
  const Place progress = window.Part(STRIP)["3hs_backplate/progressbar_anchor/progressbar_anim/progressbar"];
  progress["counter_txt"].Write(Format("{0}/{1}", {shown, max}));
  LinearSmoothProgressBar::Setup(progress["progressbar"]).SetProgress(float(shown) / float(max), false);
  const Place baskets = progress["basket_anchor"];
  FillPlaces(baskets, "basket_{0:00}", std::size_t(max), true);  // besides that of the start; they lie on one another
  for (int i = 0; i < baskets->ChildCount(); ++i) {
    SceneObject* basket = FindBasket(baskets, i);
    if (!basket) continue;
    DrawStep(*basket, streak, std::uint32_t(i));
    // Only the old step's basket is visible at first, already opened, so that Move has one to send
    // away. The others wait inactive until Move needs them.
    basket->SetActive(i == shown);
    if (i == shown) basket->Get<Animator>()->SetTrigger("opened");
  }
  if (shown != target) window.StartRoutine(Move(progress, shown, target, max));
}

}  // namespace

bool WinStreakStrip::Show(LevelStartWindow& window) {
  auto* const streak = window.game->FindAttachableWinStreak<WinStreakExt>();
  const Place help = window.Part("pivot/help_btn");
  window.Part(STRIP).Show(streak != nullptr);
  help.Show(streak != nullptr);
  if (!streak) return false;
  // The handler holds a bare pointer, so the streak has to live as long as the button can be
  // pressed.
  help.OnPress([streak] { streak->TryShowWinStreakMainUI(false); });
  ShowProgress(window, *streak);
  return true;
}

}  // namespace game
