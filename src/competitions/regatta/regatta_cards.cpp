/*
 * Chooses between two cards in the level start window and wires their clicks. Setup is the single
 * entry: it hides both cards and shows at most one, so it can be run again at any time to redraw
 * them. JoinRegatta and the closing race window do just that through Again, which turns the start
 * card into the standings once the round is joined. Work that outlasts the call holds the window
 * as a Ref and tests it, because the player may have left by then.
 */
#include "competitions/regatta/regatta_cards.h"

#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/regatta/regatta_helper.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/regatta/windows/ui_regatta.h"
#include "competitions/shared/competition_card.h"
#include "core/text/format.h"
#include "match3/mode/start/level_start_window.h"
#include "match3/session/game_session.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr const char *START = "card_royal_regatta_start", *TOP = "card_royal_regatta_top";

// Shows the places anew whenever the regatta has them.
struct RatingWatcher final : Component {
  Subscription on_rating;
};

// The cards anew, when the player comes back to them.
std::function<void()> Again(Ref<LevelStartWindow> window) {
  return [window] {
    if (window) RegattaCards::Setup(*window);
  };
}

}  // namespace

// The next round begins once the last one has ended, also that of an earlier regatta.
void RegattaCards::Setup(LevelStartWindow& window) {
  for (const char* card : {START, TOP}) CompetitionCard(window, card).Show(false);
  // A window without a game, or one for a retry, gets no card.
  Regatta* const regatta = window.game && !window.IsRetry() ? window.game->FindAttachableRegatta() : nullptr;
  if (!regatta) return;
  if (regatta->IsJoinedRound())
    ShowTop(window, *regatta);
  else if (regatta->CanJoinRound() && !regatta->Hub().FindActualInRound())
    ShowStart(window, *regatta);
}

void RegattaCards::ShowStart(LevelStartWindow& window, Regatta& regatta) {
  const CompetitionCard card(window, START);
  card.Show(true);
  card.ShowTimer([&regatta] { return regatta.SecondsLeft(); });
  card.ShowStartButton(true);
  card.OnClickOnline([window = Ref(&window), &regatta] { JoinRegatta(window, regatta).Forget(); });
}

// Losing the activity before the request simply dismisses the window. After the wait the window
// may be gone, so the later branches check it. AlreadyJoined counts as success, since the player
// is in a round either way. The cards are redrawn before the race opens, so the window behind it
// no longer offers the start.
Task<void> RegattaCards::JoinRegatta(Ref<LevelStartWindow> window, Regatta& regatta) {
  if (!regatta.IsActive()) {
    window->Dismiss();
    co_return;
  }
  const RegattaJoinRoundStatus joined = co_await UIRegattaHelper::JoinRound(regatta).ToItsEnd();
  using enum EnumRegattaJoinRoundStatus;
  if (joined.success || joined.status == AlreadyJoined) {
    Again(window)();
    OpenRegattaMainUI(window, regatta);
  } else if (joined.status == NotActive && window) {
    CompetitionCard(*window, START).Show(false);  // the next sync tells why
  } else if (window) {
    UIExtensions::ShowInfoFText(CompetitionCard(*window, START).Part("start_btn"), L::T("Нет подключения к интернету"));
  }
}

// The race waits for other windows only if no level start window exists; otherwise it may open
// over that window at once.
void RegattaCards::OpenRegattaMainUI(Ref<LevelStartWindow> window, Regatta& regatta) {
  UIRegattaBase::Open(regatta, {.on_close = Again(window), .wait_other_ui = !UI::Exists<LevelStartWindow>()});
}

// UpdateRating runs before the first drawing, and ratings that come later redraw the list through
// the subscription. The subscription sits in a component on the list, so it is held there and not
// by this function. A failed update leaves the places drawn before.
void RegattaCards::ShowTop(LevelStartWindow& window, Regatta& regatta) {
  const CompetitionCard card(window, TOP);
  card.Show(true);
  card.ShowTimer([&regatta] { return regatta.SecondsLeft(); }, L::T("Завершено"));
  card.Part("list/bubble_01/plate/no_internet").Show(Platform::InternetIsTurnedOff());
  regatta.UpdateRating();
  ShowTinyRating(window, regatta);
  AddComponentOnce<RatingWatcher>(card.Part("list")).on_rating =
      regatta.OnRatingUpdated.Subscribe([window = Ref(&window), &regatta](const RegattaRating&, bool success) {
        if (success && window) ShowTinyRating(*window, regatta);  // it may come while the window goes
      });
  card.OnClickOnline([window = Ref(&window), &regatta] {
    UIExtensions::YieldTempTo<UIRegatta>(*window, [window, &regatta](UIRegatta& race) {
      race.regatta = &regatta;
      race.AddCloseCb(Again(window));
    });
  });
}

// Each row shows progress towards the present stage's goal: a score of 4 where 10 are required
// reads "4/10". The player's own row is found by comparing ids with the hub's player.
void RegattaCards::ShowTinyRating(LevelStartWindow& window, Regatta& regatta) {
  std::vector<CompetitionCard::Rank> places;
  for (const RegattaRatingItem& item : regatta.GetTinyRating())
    places.push_back({.is_player = item.player_id == regatta.Hub().player_id_getter(),
                      .place = std::uint32_t(item.place),
                      .score = Format("{0}/{1}", {item.score, regatta.GetCurrentStage().required_score}),
                      .avatar = item.avatar,
                      .frame = item.avatar_frame});
  CompetitionCard(window, TOP).ShowPlaces(places);
}

}  // namespace game
