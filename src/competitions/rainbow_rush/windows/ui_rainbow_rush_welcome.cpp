/*
 * Invites the player into a race and joins it, whether the window is confirmed or dismissed.
 * UpdateText takes a snapshot of the rush in is_race_cooldown and can_join and derives the texts
 * from it; the timer renews that snapshot when the cooldown changes or the time runs out. Next and
 * Dismiss both go through TryJoin, which checks the rush afresh and starts Join. Join is static,
 * so it can go on after the window has closed.
 */
#include "competitions/rainbow_rush/windows/ui_rainbow_rush_welcome.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/rainbow_rush/rainbow_rush_helper.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush_start_event.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "core/log.h"
#include "core/text/format.h"
#include "match3/mode/start/level_start_window.h"
#include "progression/inventory/limits.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/loading/ui_spinner.h"
#include "ui/players/ui_helper.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {

void UIRainbowRushWelcome::Open(RainbowRush& rush, bool wait_other_ui, std::function<void()> on_close) {
  const auto init = [&rush, on_close = std::move(on_close)](UIRainbowRushWelcome& window) {
    window.rush = &rush;
    window.on_table_close = on_close;
  };
  UI::OpenAsync<UIRainbowRushWelcome>({.init = init, .wait_other_ui = wait_other_ui}).Forget();
}

void UIRainbowRushWelcome::Start() {
  PanelPart("title/text").Write(L::T("Радужный раж"));
  PanelPart("close_btn").OnPress([this] { Dismiss(); });
  PanelPart("green_btn").OnPress([this] { Next(); });
  UpdateText();
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(PanelPart("time_counter/text"));
  timer.end_time_text = L::T("Завершено");
  timer.Init([this] {
    // The cooldown can begin or end while the window is open, so the live value is compared with
    // the one the texts were made from.
    if (rush->IsRaceCooldown() != is_race_cooldown) UpdateText();
    return rush->RainbowRushSecondsLeft();
  });
  timer.on_time_run_out = [this] { UpdateText(); };
}

void UIRainbowRushWelcome::UpdateText() {
  is_race_cooldown = rush->IsRaceCooldown();
  can_join = !is_race_cooldown && !rush->IsFinished();
  PanelPart("bottom_message_container/text_enter").Write(GetMessage());
  PanelPart("green_btn/image/text").Write(can_join ? L::T("Начать") : L::T("Закрыть"));
  PanelPart("green_btn/image/icon_heart_01")
      .Show(can_join && rush->IsFirstRace() && UIRainbowRushHelper::HasEndlessLives(rush->GetWelcomeReward()));
  PanelPart("vfx_glow").Show(can_join);
}

std::string UIRainbowRushWelcome::GetMessage() const {
  // Without a cooldown, can_join is false only if the rush is finished. A player before the first
  // race gets the invitation even during a cooldown.
  if (!can_join && !is_race_cooldown) return L::T("Конкурс завершен");
  const bool is_first = rush->IsFirstRace();
  if (!is_first && is_race_cooldown) return L::T("Следующий раунд конкурса начнется после перерыва.");
  return UIRainbowRushHelper::Invitation(rush->config().duration, is_first ? rush->GetWelcomeReward() : SettledItems());
}

// Offline, a joinable race keeps the window open with a hint. If nothing can be joined the button
// only closes, and TryJoin just logs why.
void UIRainbowRushWelcome::Next() {
  if (can_join && Platform::InternetIsTurnedOff())
    return UIExtensions::ShowInfoFText(PanelPart("green_btn"), L::T("Нет подключения к интернету"));
  TryJoin();
  CloseSelf();
}

// Unlike Next, closing offline shows no hint. It joins only while the rush_first_start limit is
// not reached and the list of personal tournaments is empty.
void UIRainbowRushWelcome::Dismiss() {
  if (!Platform::InternetIsTurnedOff() && !G::self->limits->IsMax(EnumLimit::rush_first_start) &&
      G::self->tmnt_hub->personal.empty())
    TryJoin();
  CloseSelf();
}

void UIRainbowRushWelcome::TryJoin() {
  // Asks the rush itself and not can_join, which may be older than the last change.
  if (!rush->IsFinished() && !rush->IsRaceCooldown())
    return Join(rush, {.on_close = on_table_close, .on_failed = [] { UIMaintenance::ShowNetworkError(); }}).Forget();
  Log::Info(Format("can't join the contest (rainbow rush), is_finished: {0}, is_race_cooldown: {1}",
                   {rush->IsFinished(), rush->IsRaceCooldown()}));
}

Task<void> UIRainbowRushWelcome::Join(Ref<RainbowRush> rush, JoinOptions options) {
  // Read before the request, so that the choice of window below rests on the state before joining.
  const bool is_first = rush->IsFirstRace();
  const SettledItems welcome_reward = rush->GetWelcomeReward();  // it is given with the servers' answer
  UISpinnerBase::Push();  // nobody joins twice, or begins a level that would not count
  const bool has_joined = co_await rush->hub.JoinRace(*rush).ToItsEnd();
  // Comes before every exit below, so that the spinner pushed above is taken away whatever the
  // outcome.
  UISpinnerBase::Pop();
  // The rush may have gone during the wait; then neither a window opens nor on_failed is called.
  if (!rush) co_return;
  if (!has_joined)
    options.on_failed();
  else if (is_first)
    UIRainbowRushStartEvent::Open(*rush, welcome_reward,
                                  {.on_close = options.on_close, .wait_other_ui = options.wait_other_ui});
  else
    UIRainbowRush::Open(*rush, {.on_close = options.on_close,
                                .wait_other_ui = options.wait_other_ui && !UI::Exists<LevelStartWindow>()});
}

}  // namespace game
