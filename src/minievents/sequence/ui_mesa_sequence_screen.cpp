/*
 * Fills the controls shared by the big sequence windows and sends their clicks on to the idle
 * mode. A derived window supplies the mini-event and the part names through Sequence and GetParts,
 * and SetupScreen wires the counters, the timer and the buttons from them. The displayed progress
 * and lives are kept apart from the gameplay's own numbers, so the window can show an earlier
 * state until the waiting changes are replayed.
 */
#include "minievents/sequence/ui_mesa_sequence_screen.h"

#include <algorithm>

#include "common/g.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/base/easing.h"
#include "engine/canvas/scroll_view.h"
#include "engine/scene/scene.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/timer_view.h"
#include "world/idle/game_mode_idle.h"

namespace game {

void UIMesaSequenceScreen::SetupScreen() {
  const MesaGameplayM3Sequence& gameplay = *Sequence().m3_gameplay;
  // Has to be set before SetupPlayButton, which makes its label from it.
  displayed_progress = gameplay.GetProgressCurrent();
  const std::string panel = SAFE_AREA + std::string("top_panel_anchor/top_panel_anim/");
  money_counter =
      &UIExtensions::SetupMoneyCounter(Part(panel + GetParts().coins), [] { G::self->idle_mode->ShowBank(); });
  Part(SAFE_AREA + std::string("backwards_btn")).OnPress([this] { OnAndroidBack(); });
  Part(panel + GetParts().help).OnPress([this] { ShowGuide(); });
  auto& timer = Part(panel + GetParts().timer)->GetOrAdd<TimerView>();
  timer.format = TimerView::Format::Interval;
  timer.Init([mesa = &Sequence()] { return mesa->GetTimeLeft(); });
  timer.Owner().Parent()->SetActive(Sequence().IsActive());  // nothing runs out for who has won
  SetupLivesCounter(gameplay.GetLivesCurrent());
  SetupPlayButton();
}

void UIMesaSequenceScreen::SetupPlayButton() {
  const std::int32_t max = Sequence().gameplay->GetProgressMax();
  // The label names the level to be played next, capped at the last: progress 4 of 10 gives 5/10,
  // and 10 of 10 stays 10/10.
  Part(PLAY + std::string("/image/text")).Write(Format("{0}/{1}", {std::min(displayed_progress + 1, max), max}));
  Part(PLAY).OnPress([this] { OnPlay(); });
}

// OnPlay, like the way back, waits for what is being shown: the fan after a level gives input back in the middle of it.
void UIMesaSequenceScreen::OnPlay() const {
  if (IsReplaying()) return;
  G::self->idle_mode->PlayM3(Sequence().m3_gameplay->level_sequence());
}

void UIMesaSequenceScreen::ShowGuide() const {
  UI::OpenAsync(WindowClass::Named(GetParts().guide)).Forget();
}

void UIMesaSequenceScreen::SetupLivesCounter(std::int64_t lives) {
  displayed_lives = lives;
  const Place row = Part(SAFE_AREA + std::string("top_panel_anchor/top_panel_anim/") + GetParts().lives);
  std::int64_t number = 0;
  for (const Place life : FillRow(row, {"{0:00}"}, std::size_t(Sequence().m3_gameplay->GetLivesMax()))) {
    // Places count from zero, so the lost lives are at the end: with 1 life of 3, the first place
    // keeps its off mark hidden and the other two show it.
    life[GetParts().life_off].Show(number++ >= lives);
    life.OnPress([this] { OnLivesIndicatorClick(); });
  }
  OnLivesShown();
}

void UIMesaSequenceScreen::OnLivesIndicatorClick() const {
  // Decided by the lives on screen, so the click agrees with what the player sees even if the
  // gameplay's number has moved on.
  if (displayed_lives > 0)
    ShowGuide();
  else
    G::self->idle_mode->ShowMoreLives();
}

std::int32_t UIMesaSequenceScreen::ProgressBeforeReplay() const {
  const auto changes = Sequence().hub.ui_events.SelectAll<MesaUIEventProgressChanged>(Sequence());
  // The first waiting change tells where the replay begins: with 3 to 4 and then 4 to 5 waiting,
  // the result is 3. With none waiting, what is displayed already holds.
  return changes.empty() ? displayed_progress : changes.front()->progress_was();
}

Task<void> UIMesaSequenceScreen::AnimateScroll(Ref<ScrollView> scroll, float from, float to, float duration,
                                               bool eased) {
  // The time is clamped to 1, so the last step lands exactly on the target even when a frame
  // overshoots. A duration of zero or less leaves the position as it was.
  for (float timer = 0; timer < duration; co_await NextFrame{}) {
    // The window may go away between two frames, so the reference is checked again after each
    // wait.
    if (!scroll) co_return;
    timer += Scenes::Get().clock.delta;
    const float t = Clamp01(timer / duration);
    scroll->SetVerticalPosition(Lerp(from, to, eased ? Ease(Easing::QuadraticEaseInOut, t) : t));
  }
}

Task<void> UIMesaSequenceScreen::HandleMesaFinished(EventPtr) {
  ReturnToIdle(false);
  co_return;
}

IRewardsFlightTarget* UIMesaSequenceScreen::GetFlightTargetForCoins() {
  // Needs the money counter that SetupScreen stores.
  return &RewardsFlightTargetStockCounter::Setup(Place(*money_counter->Owner().Parent())["coin_icon"], *money_counter);
}

IRewardsFlightTarget* UIMesaSequenceScreen::PlayButtonTarget() {
  return &Part(PLAY)->GetOrAdd<RewardsFlightTargetSimple>();
}

bool UIMesaSequenceScreen::IsReadyForRewardTargetFlight() {
  return !anims || !anims->helper->IsPlayingAnything();
}

}  // namespace game
