/*
 * Decides which of two cards stands beside a level's goals: the start card before the player has
 * joined a race, the top card afterwards. Setup hides both and then shows at most one. Windows
 * opened from a card get Setup as their close callback, so the card is chosen anew once the player
 * has joined or left.
 */
#include "competitions/rainbow_rush/rush_cards.h"

#include <string>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/rainbow_rush/rainbow_rush.h"
#include "competitions/rainbow_rush/rainbow_rush_helper.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush_welcome.h"
#include "competitions/shared/competition_card.h"
#include "match3/mode/start/level_start_window.h"
#include "match3/session/game_session.h"
#include "save/game_data.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr const char *START = "card_rainbow_rush_start", *TOP = "card_rainbow_rush_top";

// The callback may run long after the level window has gone, so it holds a Ref and does nothing
// when that is empty.
std::function<void()> SetupAgain(LevelStartWindow& window) {
  return [window = Ref(&window)] {
    if (window) RushCards::Setup(*window);
  };
}

}  // namespace

void RushCards::Setup(LevelStartWindow& window) {
  // Setup runs repeatedly on the same window. Without hiding both first, the start card would stay
  // visible next to the top card after joining.
  for (const char* card : {START, TOP}) CompetitionCard(window, card).Show(false);
  // A window without a game, or one for a retry, gets no rush, and both cards stay hidden.
  RainbowRush* const rush = window.game && !window.IsRetry() ? window.game->FindAttachableRainbowRush() : nullptr;
  if (!rush) return;
  rush->IsStarted() ? ShowTop(window, *rush) : ShowStart(window, *rush);
}

void RushCards::ShowStart(LevelStartWindow& window, RainbowRush& rush) {
  const CompetitionCard card(window, START);
  card.Show(true);
  card.ShowTimer([&rush] { return rush.RainbowRushSecondsLeft(); });
  card.ShowStartButton(true);
  // The heart needs both conditions: a player's second race shows none, even if the reward holds
  // endless lives.
  card.Part("start_btn/icon_heart")
      .Show(rush.IsFirstRace() && UIRainbowRushHelper::HasEndlessLives(rush.GetWelcomeReward()));
  card.OnClickOnline([card, &rush, again = SetupAgain(window)] {
    // During the cooldown the click opens the welcome window instead of trying to join.
    if (rush.IsRaceCooldown()) return UIRainbowRushWelcome::Open(rush, false, again);
    const auto say_why = [button = Ref(card.Part("start_btn"))] {
      if (button) UIExtensions::ShowInfoFText(*button, L::T("Нет подключения к интернету"));
    };
    UIRainbowRushWelcome::Join(&rush, {.on_close = again, .on_failed = say_why, .wait_other_ui = false}).Forget();
  });
}

void RushCards::ShowTop(LevelStartWindow& window, RainbowRush& rush) {
  const CompetitionCard card(window, TOP);
  card.Show(true);
  card.ShowTimer([&rush] { return rush.RainbowRushSecondsLeft(); }, L::T("Завершено"));
  card.Part("list/bubble_01/plate/no_internet").Show(Platform::InternetIsTurnedOff());
  rush.SaveProgress();
  // Drawn at once from the rating at hand, then again when UpdateRating answers. No error callback
  // is given, so after a failure this code leaves the first drawing in place.
  ShowTinyRating(window, rush);
  const auto on_loaded = [window = Ref(&window), &rush] {
    if (window) ShowTinyRating(*window, rush);
  };
  rush.UpdateRating({.on_loaded = on_loaded});
  card.OnClickOnline([window = Ref(&window), &rush, again = SetupAgain(window)] {
    UIExtensions::YieldTempTo<UIRainbowRush>(*window, [&rush, again](UIRainbowRush& table) {
      table.rush = &rush;
      table.AddCloseCb(again);
    });
  });
}

void RushCards::ShowTinyRating(LevelStartWindow& window, const RainbowRush& rush) {
  std::vector<CompetitionCard::Rank> places;
  // Entries with player id 0 are left out, but the others keep their own place: if the second of
  // places 1, 2 and 3 has id 0, the card gets 1 and 3.
  for (const RainbowRushRatingItem& player : rush.GetTinyRating())
    if (player.player_id != 0)
      places.push_back({player.player_id == G::self->game_data->PLAYER_ID(), std::uint32_t(player.place),
                        std::to_string(player.score), player.avatar, player.avatar_frame});
  CompetitionCard(window, TOP).ShowPlaces(places);
}

}  // namespace game
