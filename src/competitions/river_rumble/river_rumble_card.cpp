/*
 * Fills the river rumble card of a level's start window. Setup looks for a contest the level
 * already counts for, then for what the icon controller offers, and shows either a joined contest
 * or one that can be joined. A press leads to the main screen, the restart notice or the welcome
 * window, depending on the status at that moment. After a join OnJoined shows the opponents and
 * may run Setup again, so Setup has to cope with a card that was filled before.
 */
#include "competitions/river_rumble/river_rumble_card.h"

#include "common/g.h"
#include "common/game_loop.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "competitions/river_rumble/river_rumble_icon_controller.h"
#include "competitions/river_rumble/windows/ui_river_rumble_choose_opponent.h"
#include "competitions/river_rumble/windows/ui_river_rumble_main_screen.h"
#include "competitions/river_rumble/windows/ui_river_rumble_notices.h"
#include "core/text/format.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/start/level_start_window.h"
#include "match3/session/game_session.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {

using enum EnumRiverRumbleStatus;

RiverRumbleCard::RiverRumbleCard(LevelStartWindow& its_window)
    : window(its_window), hub(*G::self->river_rumble_hub), card(its_window, "card_river_rumble") {}

void RiverRumbleCard::Setup(LevelStartWindow& window) {
  // This object lives only until Setup returns. The callbacks set below therefore capture the
  // window and the contest, and not the card.
  RiverRumbleCard self(window);
  // Hidden first, so that each early return leaves no card from an earlier Setup.
  self.card.Show(false);
  const M3GameSession* const game = window.game;
  if (window.IsRetry() || !game || RiverRumbleHub::CanSkipSession(game, nullptr)) return;
  RiverRumble* rumble = game->FindLastAttachedRiverRumble();
  const RiverRumbleTimetableItem* item = nullptr;
  if (!rumble) {
    self.hub.icon_controller->Sync();
    std::tie(item, rumble) = self.hub.icon_controller->GetItems();
  }
  // A joined contest comes before one that is merely offered.
  if (rumble)
    self.SetupRunning(*rumble);
  else if (item)
    self.SetupUpcoming(*item);
}

void RiverRumbleCard::SetupRunning(RiverRumble& rumble) {
  // Past this line progress is below target_progress, so the target is at least 1 and the division
  // for the bar is sound.
  if (RiverRumbleHub::CanSkipSession(window.game, &rumble) || rumble.IsProgressComplete()) return;
  card.Show(true);
  card.ShowTimer([&rumble] { return rumble.SecondsLeft(); });
  // A lost contest offers the button because it can be joined again.
  card.ShowStartButton(rumble.status == LoseFinished);
  const Place bar = card.Part("progressbar");
  bar.Show(rumble.status == Active);
  bar["text_progress"].Write(Format("{0}/{1}", {rumble.progress, rumble.target_progress}));
  LinearSmoothProgressBar::Setup(bar).SetProgress(float(rumble.progress) / float(rumble.target_progress), false);
  card.OnClick([window = Ref(&window), &rumble] {
    if (window) Click(*window, rumble);
  });
}

void RiverRumbleCard::Click(LevelStartWindow& window, RiverRumble& rumble) {
  // The status is read at the press, since the round may have ended after the card was drawn.
  if (rumble.status == Active) return OpenMainScreen(window, rumble);
  if (rumble.status != LoseFinished) return;
  if (G::time_stamp() < rumble.CooldownEnd()) return UIRiverRumbleRestart::Show(rumble, false);
  UIRiverRumbleWelcome::Show(
      *G::self->river_rumble_hub, rumble, [window = Ref(&window)] { OnJoined(window); }, false);
}

// During levels it covers the start window, in the house it takes its place.
void RiverRumbleCard::OpenMainScreen(LevelStartWindow& window, RiverRumble& rumble) {
  UI::Close(WindowClass::Named("UIMesaSerial"),
            {.immediately = true});  // hidden by the start window, it would come back over the river
  // Outside a level the start window is dismissed. Within one it must survive, so its parts are
  // hidden and come_back brings them in again when the river closes.
  if (G::self->game_loop->current_mode() != GameMode::M3) {
    window.Dismiss();
    if (!UI::Exists<UIRiverRumbleMainScreen>()) G::self->river_rumble_hub->ShowMainScreen(rumble);
    return;
  }
  window.anims->HideUI();
  const auto init = [&rumble](UIRiverRumbleMainScreen& screen) {
    screen.rr = &rumble;
    screen.is_in_idle = false;
  };
  const auto come_back = [start = Ref(&window)] {
    if (start) start->anims->ScheduleOpenAnim();
  };
  UI::OpenAsync<UIRiverRumbleMainScreen>(rumble.FindProto()->main_ui,
                                         {.init = init, .and_then = come_back, .wait_other_ui = false})
      .Forget();
}

void RiverRumbleCard::SetupUpcoming(const RiverRumbleTimetableItem& item) {
  const LevelSequence* const played = RiverRumbleHub::ResolveLevelSequence(RiverRumbleHub::MIN_LEVEL_COUNT);
  // A join would take its levels from the sequence found here, so the offer is made only in a
  // window of the same kind of level.
  if (!played || played->is_main != window.game->GetLevelSequence()->is_main) return;
  card.Show(true);
  card.Part("progressbar").Hide();
  // With a start at 1000 and a duration of 600, the timer shows 90 at 1510 and stays at 0 from
  // 1600 on.
  card.ShowTimer(
      [end = item.start_stamp + item.duration] { return end > G::time_stamp() ? end - G::time_stamp() : 0; });
  card.ShowStartButton(true);
  // The item is copied into the callback, because a sync may replace the timetable before the
  // press.
  card.OnClickOnline([window = Ref(&window), item] {
    UIRiverRumbleWelcome::Show(
        *G::self->river_rumble_hub, item, [window] { OnJoined(window); }, false);
  });
}

// The player sees the opponents first. Then the card shows the contest, unless it is played on other levels.
void RiverRumbleCard::OnJoined(Ref<LevelStartWindow> window) {
  RiverRumbleHub& hub = *G::self->river_rumble_hub;
  hub.icon_controller->Sync();
  RiverRumble* const rumble = hub.icon_controller->GetItems().second;
  if (!rumble) return;
  const auto go_on = [window, rumble] {
    if (!window) return;
    if (rumble->sequence == EnumRiverRumbleSequence::HighSociety)
      window->Dismiss();
    else
      Setup(*window);
  };
  // The flag is true once the opponents have been seen, and then their window is left out.
  if (rumble->show_choose_players)
    go_on();
  else
    UIRiverRumbleChooseOpponent::Show(*rumble, hub.preview_players, {.on_close = go_on, .wait_other_ui = false});
}

}  // namespace game
