/*
 * Setup hides both cards and then shows at most one, chosen by whether the rush has been started.
 * The callbacks hold the tournament by TmntRef and the window by Ref, but not the RainbowRushCards
 * object, which may be a temporary. When a window closes or a rating arrives, they build a new one
 * around the same start window.
 */
#include "competitions/tournaments/rainbow_rush_cards.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/rainbow_rush/rainbow_rush_helper.h"
#include "competitions/tournaments/tmnt_avatar.h"
#include "competitions/tournaments/tmnt_ref.h"
#include "competitions/tournaments/tmnt_windows.h"
#include "match3/mode/start/level_start_window.h"
#include "match3/session/game_session.h"
#include "save/game_data.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

// The callback may run after the start window is gone, so it tests the Ref first. Setup then
// chooses the card anew, for instance when the player has started the rush in between.
std::function<void()> SetupAgain(LevelStartWindow& window) {
  return [window = Ref(&window)] {
    if (window) RainbowRushCards(*window).Setup();
  };
}

}  // namespace

RainbowRushCards::RainbowRushCards(LevelStartWindow& window)
    : window(window), start(window, "card_rainbow_rush_start"), top(window, "card_rainbow_rush_top") {}

// False leaves both cards hidden: on a retry, without a game, without an attachable rush, or once
// the rush is completed.
bool RainbowRushCards::Setup() {
  start.Show(false);
  top.Show(false);
  auto* const rush = window.IsRetry() || !window.game ? nullptr : window.game->FindAttachableTmnt<TmntRainbowRush>();
  if (!rush || rush->IsCompleted()) return false;
  if (rush->IsStarted())
    ShowTop(*rush);
  else
    ShowStart(*rush);
  return true;
}

void RainbowRushCards::ShowStart(TmntRainbowRush& rush) const {
  const TmntRef held(rush);
  start.Show(true);
  start.Part("list").Hide();
  start.Part("progressbar").Hide();
  start.ShowStartButton(true);
  start.Part("start_btn/icon_heart").Show(UIRainbowRushHelper::HasEndlessLives(rush.GetWelcomeReward()));
  start.ShowTimer([held] { return held->RainbowRushSecondsLeft(); });
  start.OnClickOnline([held, again = SetupAgain(window)] {
    UITmntRainbowRushStartEvent::Open(*held, {.on_close = again, .wait_other_ui = false});
  });
}

void RainbowRushCards::ShowTop(TmntRainbowRush& rush) const {
  const TmntRef held(rush);
  top.Show(true);
  top.Part("start_btn").Hide();
  top.Part("progressbar").Hide();
  top.Part("list/bubble_01/plate/no_internet").Show(Platform::InternetIsTurnedOff());
  top.ShowTimer([held] { return held->RainbowRushSecondsLeft(); }, L::T("Завершено"));
  top.OnClick([held, again = SetupAgain(window)] {
    UITmntRainbowRush::Open(*held, {.on_close = again, .wait_other_ui = false});
  });
  rush.SaveProgress();
  // The rating at hand is drawn right away and drawn again when the update has loaded.
  ShowTinyRating(rush);
  // Redraws the rating alone. Going through Setup would reach ShowTop and UpdateRating again, so
  // each load would ask for the next.
  const auto on_loaded = [held, window = Ref(&window)] {
    if (window) RainbowRushCards(*window).ShowTinyRating(*held);
  };
  rush.UpdateRating({.on_loaded = on_loaded});
}

void RainbowRushCards::ShowTinyRating(TmntRainbowRush& rush) const {
  const auto rows = rush.GetTinyRating();
  std::vector<CompetitionCard::Rank> places;
  for (const auto& row : rows)
    if (row.item.player_id != 0)
      places.push_back({.is_player = row.item.player_id == G::self->game_data->PLAYER_ID(),
                        .place = std::uint32_t(row.place),
                        .score = std::to_string(row.item.score)});
  top.ShowPlaces(places);
  const char* const pictures[] = {"list/bubble_01/plate/avatar", "list/bubble_02/plate/avatar"};
  for (std::size_t i = 0; i < places.size(); ++i)
    UITmntAvatar::Show(top.Part(pictures[i]), rows[i].item.player_id, window);
}

}  // namespace game
