/*
 * Takes the player through a rainbow race: the invitation opens the start window, and going on
 * from there starts the tournament and opens the table. The windows hold the tournament by a
 * TmntRef and check the time that is left at each of these steps. The table applies ratings it was
 * given or has the tournament fetch them, and in both cases draws its rows from the tournament's
 * own list. Leaving a loaded table closes the race and shows the winner a prize.
 */
#include "competitions/tournaments/windows/ui_tmnt_rainbow_rush.h"

#include <utility>

#include "common/g.h"
#include "common/l.h"
#include "common/platform.h"
#include "competitions/rainbow_rush/rainbow_rush_helper.h"
#include "competitions/tournaments/tmnt_avatar.h"
#include "competitions/tournaments/windows/ui_tmnt_reward_congrats.h"
#include "save/game_data.h"
#include "tutorials/tutorial.h"
#include "ui/players/ui_helper.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/ui_idle_hud_base.h"

namespace game {

// The invitation

UITmntRainbowRushWelcome::UITmntRainbowRushWelcome() {
  leads_to_levels = false;
  paths.message = "bottom_message_container/text_enter";
}

// The race's own conditions come before the base's: there must be a connection and an allowed race
// that is neither started nor completed.
bool UITmntRainbowRushWelcome::ShowIfNeccessary() {
  if (Platform::InternetIsTurnedOff()) return false;
  const auto* const rush = G::self->tmnt_hub->FindAllowed<TmntRainbowRush>();
  return rush && !rush->WasStarted() && !rush->IsCompleted() && UITmntWelcomeOf::ShowIfNeccessary();
}

void UITmntRainbowRushWelcome::Start() {
  UINotice::Start();
  const SettledItems reward = tmnt().GetWelcomeReward();
  SetTexts(L::T("Радужный раж"),
           UIRainbowRushHelper::Invitation(G::self->tmnt_hub->config().rainbow_rush.duration, reward), L::T("Начать"));
  PanelPart("green_btn/image/icon_heart_01").Show(UIRainbowRushHelper::HasEndlessLives(reward));
  PanelPart(paths.button).OnPress([this] {
    // The connection is tested again at the tap, because it may have gone since the invitation was
    // shown; the window then stays open and says so.
    if (!Platform::InternetIsTurnedOff()) return Press();
    UIExtensions::ShowInfoFText(PanelPart(paths.button), L::T("Нет подключения к интернету"));
  });
  TimerView& countdown = UIHelper::AddTimerViewWithLeadingMinutes(PanelPart(paths.timer));
  countdown.end_time_text = L::T("Завершено");
  // The callback keeps a TmntRef of its own and asks for the seconds anew, so it does not depend
  // on the window's field.
  countdown.Init([held = TmntRef(tmnt())] { return held->SecondsLeft(G::time_stamp()); });
  countdown.on_time_run_out = [this] {
    TellOfTheEnd();
    for (const char* part : {"green_btn/image/icon_heart_01", "vfx_glow"}) PanelPart(part).Hide();
  };
}

void UITmntRainbowRushWelcome::OnButton() {
  // The invitation can outlive the tournament, and a tap after the end must not lead to the start
  // window.
  if (!TmntExtensions::IsFinished(tmnt())) UITmntRainbowRushStartEvent::Open(tmnt());
}

// The start

// Open shows nothing when no race fits into the time that is left: the player would be promised what can't be played.
void UITmntRainbowRushStartEvent::Open(TmntRainbowRush& tmnt, const ShowOptions& options) {
  // The callback is still called when no window opens, so a caller that goes on from it is not
  // left waiting.
  if (tmnt.RainbowRushSecondsLeft() == 0) return options.on_close ? options.on_close() : void();
  const auto init = [on_close = options.on_close, held = TmntRef(tmnt)](UITmntRainbowRushStartEvent& window) {
    window.tmnt = held;
    window.on_close = on_close;
  };
  UI::OpenAsync<UITmntRainbowRushStartEvent>({.init = init, .wait_other_ui = options.wait_other_ui}).Forget();
}

void UITmntRainbowRushStartEvent::OpenTable(bool wait_other_ui) {
  // Time may have run out while the start window stood open. Start has to stay behind this check,
  // or a race would begin that has no time to be played.
  if (tmnt->RainbowRushSecondsLeft() == 0) return on_close ? on_close() : void();
  tmnt->Start();
  UITmntRainbowRush::Open(*tmnt, {.on_close = on_close, .wait_other_ui = wait_other_ui});
}

// The table

void UITmntRainbowRush::Open(TmntRainbowRush& tmnt, const ShowOptions& options, const Poly<TmntRatings>& ratings) {
  TmntExtensions::MarkRemind(tmnt, tmnt.Hub(), false);
  const auto init = [ratings, on_close = options.on_close, held = TmntRef(tmnt)](UITmntRainbowRush& window) {
    window.tmnt = held;
    window.preloaded_ratings = ratings;
    window.AddCloseCb(on_close);
  };
  UI::OpenAsync<UITmntRainbowRush>({.init = init, .wait_other_ui = options.wait_other_ui}).Forget();
}

void UITmntRainbowRush::OpenWithPreloadedRating(TmntRainbowRush& tmnt, const Poly<TmntRatings>& ratings) {
  // The HUD goes before the window is asked for, and comes back through the close callback, so the
  // two calls must stay paired.
  UIIdleHudBase::Hide();
  Open(tmnt, {.on_close = UIIdleHudBase::Show}, ratings);
}

bool UITmntRainbowRush::OnAndroidBack() {
  CloseSelf();
  return true;
}

UIRainbowRaceTable::Row UITmntRainbowRush::GetOwnRow() const {
  return {.player_id = G::self->game_data->PLAYER_ID(), .score = tmnt->GetScore()};
}

void UITmntRainbowRush::Load() {
  // The field is emptied as it is read, so a second Load asks for fresh ratings instead of
  // applying the old ones again.
  const Poly<TmntRatings> preloaded = std::exchange(preloaded_ratings, {});
  // The cast gives null both for no ratings and for ratings of another kind; either way the code
  // goes on to fetch them.
  if (const auto* const known = dynamic_cast<const Ratings*>(preloaded.get())) {
    tmnt->UpdateRating(known->items);
    return ShowRating();
  }
  // The answer may arrive after the window has gone. The Ref is then false and the callback does
  // nothing.
  const auto on_loaded = [window = Ref(this)] {
    if (window) window->OnLoadedNewRating();
  };
  const auto on_error = [window = Ref(this)] {
    if (window) window->ShowErrorLoading();
  };
  tmnt->UpdateRating({.on_loaded = on_loaded, .on_error = on_error, .shows_spinner = true});
}

void UITmntRainbowRush::OnLoadedNewRating() {
  ShowRating();
  // A lesson number of 0 means that there is none to run. Preloaded ratings go straight to
  // ShowRating and so start no lesson.
  if (const std::uint32_t lesson = G::self->tmnt_hub->config().rainbow_rush.tutorial)
    G::self->tutorial->RunTutorial(lesson);
}

void UITmntRainbowRush::ShowRating() {
  std::vector<Row> players;
  for (const TmntRainbowRushRatingItem& item : tmnt->rating)
    players.push_back({.name = item.name, .player_id = item.player_id, .score = item.score});
  // An empty rating still gives a table of one row, with the player's own id and score.
  if (players.empty()) players.push_back(GetOwnRow());
  SetRating(players);
  tmnt->last_place = tmnt->my_place;
}

void UITmntRainbowRush::SetupRow(Place row, const Row& player, std::uint32_t place) {
  UIRainbowRaceTable::SetupRow(row, player, place);
  UITmntAvatar::Show(row["plate/avatar"], player.player_id, *this);
}

// The race is closed once; its prize is paid with that.
void UITmntRainbowRush::Leave() {
  CloseSelf();
  // The window closes in any case, but the race does not while the rating is not loaded: HasWon
  // reads my_place, which would decide the prize without the table's data.
  if (!loaded || tmnt->IsClosed()) return;
  // HasWon means place 0, hence the fixed 1 in the text. The rewards are read before Close, while
  // the race is still open.
  if (HasWon())
    UITmntRewardCongrats::Open(L::T("Место {0} в конкурсе \"{1}\"!", {1, UITmntHelper::GetHumanName(tmnt->Info())}),
                               GetFirstPlaceRewards(), UITmntRewardCongrats::LockboxMode::GOLD)
        .Forget();
  tmnt->Close();
}

}  // namespace game
