/*
 * Fills the streak card in the victory window. Show draws the step held before this win, sets up
 * the timer and, if the win completed a step, starts a routine that plays an effect and swaps the
 * icon. The bee is a sprite on the icon's own Image, while other kinds are pooled objects placed
 * beneath it, which Release hands back to Assets. The streak is held by bare pointer or reference
 * in the timer, the routine and the press handler, so it must outlive them.
 */
#include "competitions/win_streak/win_streak_card.h"

#include <string>

#include "assets/assets.h"
#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/win_streak/win_streak.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/motion/animator.h"
#include "match3/session/game_session.h"
#include "ui/motion/open_states.h"
#include "ui/motion/vfx.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/ui_window_base.h"

namespace game {
namespace {

constexpr const char* FACE = "card_anchor/card_anim/card01";
constexpr int NEW_STEP_ORDER = 10;  // above the window

// ShowOneOf shows one of three pictures, chosen by the level's difficulty.
void ShowOneOf(Place parent, const std::string& name, M3LevelOfDifficulty difficulty) {
  // The number is appended to the name: for a Hard level "plate_0" shows plate_02 and hides
  // plate_01 and plate_03.
  const int shown = difficulty == M3LevelOfDifficulty::VeryHard ? 3 : difficulty == M3LevelOfDifficulty::Hard ? 2 : 1;
  for (int i = 1; i <= 3; ++i) parent[name + std::to_string(i)].Show(i == shown);
}

void Decorate(Place card, M3LevelOfDifficulty difficulty) {
  ShowOneOf(card["ribbons_top"], "ribbon_line_top_0", difficulty);
  ShowOneOf(card["card_anchor/card_anim/ribbons"], "ribbon_0", difficulty);
  ShowOneOf(card[FACE], "plate_0", difficulty);
}

// SetupTimer shows no time for a streak that is endless, or goes on after its end.
void SetupTimer(Place image, const WinStreakExt& streak, M3LevelOfDifficulty difficulty) {
  const bool is_bee = streak.IsBee();
  const bool has_time = !WinStreakExtensions::IsInfinite(&streak) && streak.SecondsLeft(G::GetTimeStamp()) != 0;
  const Place bee = image["time_counter_ws"], sheep = image["time_counter_ws_sheep"];
  bee.Show(is_bee && has_time);
  sheep.Show(!is_bee && has_time);
  if (!has_time) return UIExtensions::SetY(*image["event_icon"], 0);  // alone on its card
  SceneObject* text = is_bee ? bee["text"] : nullptr;
  if (!is_bee) {
    ShowOneOf(sheep, "plate_0", difficulty);
    // The sheep's counter has one text for each plate, so the timer goes on the plate that
    // ShowOneOf has just made active; the order of the two matters.
    for (int i = 1; i <= 3; ++i)
      if (const Place plate = sheep["plate_0" + std::to_string(i)]; plate->IsActiveSelf()) text = plate["text_timer"];
  }
  auto& timer = text->GetOrAdd<TimerView>();
  timer.format = TimerView::Format::Custom;
  timer.custom_formatter = [](std::uint32_t seconds) { return fmt::FmtInterval(float(seconds), true); };
  timer.Init([&streak] { return streak.SecondsLeft(G::GetTimeStamp()); });
  timer.end_time_text = L::T("Закончен");
  // Switches the timer off once time has run out, so the end text stays.
  timer.on_time_run_out = [&timer] { timer.SetEnabled(false); };
}

// Also used to redraw, so it clears what an earlier call left behind.
void DrawIcon(Place icon, const WinStreakExt& streak, std::int32_t step) {
  Image& image = icon.As<Image>();
  // For other kinds the Image is disabled, or its sprite would show behind the object.
  image.SetEnabled(streak.IsBee());
  if (streak.IsBee()) {
    UIExtensions::SetImage(image, streak.GetIcon(step), SpriteFit::PreserveHeight);
    return image.SetNativeSize();
  }
  // The earlier object is released first, or two would lie on top of each other after a new step.
  if (const Place previous = icon.Find("sheep_icon")) Assets::Release(previous);
  SceneObject& sheep = *Assets::Request(streak.GetIcon(step), {.parent = icon, .world_position_stays = false});
  sheep.transform.SetLocalScale(Vec3::One());
  sheep.transform.SetLocalPosition({0, -10, 0});
  // This name is how the next DrawIcon and Release find the object again.
  sheep.SetName("sheep_icon");
}

// Waits while the card shows the old step, then plays the effect, if the step has one, and draws
// the new icon.
Task<void> ShowNewStep(Ref<UIWindowBase> window, WinStreakExt* streak, std::int32_t step) {
  co_await Seconds{1.8f};
  // The window may have been closed during the wait, so the reference is tested before use.
  if (!window) co_return;
  const Place card = window->Part("card_layout");
  if (const std::string path = streak->GetNewStepVfx(step); !path.empty()) {
    VFX& vfx = VFX::Create(path);
    vfx.Owner().SetParent(card->Parent(), Keep::Local);
    // The effect hangs beside the card under the same parent, so it copies the card's position to
    // cover it.
    vfx.Placement().SetLocalPosition(card->transform.LocalPosition());
    vfx.Placement().SetLocalScale(Vec3::One() * (streak->IsBee() ? 1.0f : 70.0f));
    const Canvas& canvas = *window->Owner().Get<Canvas>();
    // Sorted relative to the window's canvas: on a canvas of order 100 the effect draws at 110.
    SetRendererSortingOrderRecursive(vfx.Owner(), canvas.order + NEW_STEP_ORDER, &canvas.sorting_layer);
  }
  DrawIcon(card[FACE + std::string("/image/event_icon")], *streak, step);
}

}  // namespace

void WinStreakCard::Show(UIWindowBase& victory, const M3GameSession& session) {
  const Place card = victory.Part("card_layout");
  // Hidden first, so the card stays away when no streak took part in the level.
  card.Hide();
  auto* const streak = session.FindAttachableWinStreak<WinStreakExt>();
  if (!streak) return;
  const std::int64_t wins = streak->GetAmountWins();
  // The win is already in the count here, so one less gives the step before it. With needs of 1
  // and 2, going from 2 to 3 wins gives old step 1 and new step 2; at 0 wins the signed -1 still
  // gives step 0.
  const std::int32_t new_step = streak->GetStep(wins), old_step = streak->GetStep(wins - 1);
  card.Show();
  if (auto* animator = card->Get<Animator>()) OpenOnce(*animator);
  Decorate(card, session.GetDifficulty());
  const Place face = card[FACE];
  const Place image = face["image"];
  DrawIcon(image["event_icon"], *streak, old_step);
  SetupTimer(image, *streak, session.GetDifficulty());
  if (new_step != old_step) victory.StartRoutine(ShowNewStep(&victory, streak, new_step));
  face.OnPress([streak] { streak->TryShowWinStreakMainUI(false); });
}

// A bee card has no such object, and then there is nothing to release.
void WinStreakCard::Release(Place card) {
  if (SceneObject* const sheep = FindChildRecursive(card, "sheep_icon")) Assets::Release(sheep);
}

}  // namespace game
