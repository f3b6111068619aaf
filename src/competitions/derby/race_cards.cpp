/*
 * Puts a race's card on the window that starts a level: an offer to join, or the standing in the
 * race under way. Setup chooses between them from the state of the derby and is run again whenever
 * that may have changed: after an attempt to join, after the race window closes, and when
 * RaceWatcher sees that the race is gone. Callbacks hold the window by Ref and test it, as it may
 * have closed meanwhile.
 */
#include "competitions/derby/race_cards.h"

#include <algorithm>
#include <string>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/derby/derby_helper.h"
#include "competitions/derby/derby_hub.h"
#include "competitions/derby/race_displaying_info.h"
#include "competitions/derby/windows/ui_race_main_screen.h"
#include "competitions/shared/competition_card.h"
#include "core/text/format.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/start/level_start_window.h"
#include "match3/session/game_session.h"
#include "save/game_data.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr const char *START = "card_race_start", *TOP = "card_race_top";

RaceDisplayingInfo GetRaceInfo() {
  return RaceDisplayingInfoHelper::GetRaceDisplayingInfo(G::self->game_data->PLAYER_ID(),
                                                         G::self->derby_hub->FindActive());
}

// The timers call this again later, when the derby may be gone; they then get 0.
std::uint32_t SecondsLeft() {
  const Derby* const derby = G::self->derby_hub->FindActive();
  return derby ? derby->SecondsLeft() : 0;
}

// The card goes with the race, and makes room for that of the next one.
struct RaceWatcher final : Component {
  void Update() override {
    const EnumRaceDisplayingStatus status = GetRaceInfo().status;
    if (status != EnumRaceDisplayingStatus::none && status != EnumRaceDisplayingStatus::ended) return;
    // The card is hidden here as well, for there may be no start window to set up.
    Owner().SetActive(false);
    if (auto* const window = UI::Find<LevelStartWindow>()) RaceCards::Setup(*window);
  }
};

CompetitionCard::Rank PlaceOf(const RaceDisplayingInfo& info, const RaceDisplayingInfoParticipant& one) {
  // A place that nobody holds gives an empty Rank.
  if (!one.IsValid()) return {};
  return {.is_player = info.IsPlayer(one.participant_id),
          .place = std::uint32_t(one.place),
          .score = Format("{0}/{1}", {std::min(one.score.score_to_show, info.target_score), info.target_score}),
          .avatar = one.avatar,
          .frame = one.frame};
}

}  // namespace

void RaceCards::Setup(LevelStartWindow& window) {
  // Both cards are hidden first, so that each early return below leaves the window without one.
  for (const char* card : {START, TOP}) CompetitionCard(window, card).Show(false);
  const Derby* const derby = G::self->derby_hub->FindActive();
  const LevelSequence* const levels = window.game ? window.game->GetLevelSequence() : nullptr;
  if (!derby || !levels || !levels->CanBeUsedInDerby() || window.IsRetry()) return;
  if (derby->GetActiveRace())
    ShowTop(window);
  else if (derby->CanJoinRace())
    ShowStart(window);
}

void RaceCards::ShowStart(LevelStartWindow& window) {
  const CompetitionCard card(window, START);
  card.Show(true);
  card.ShowTimer(SecondsLeft);
  card.ShowStartButton(true);
  card.Part("plate/no_internet").Show(Platform::InternetIsTurnedOff());
  card.OnClickOnline([card, window = Ref(&window)] {
    // Hiding the card prevents a second click while the first is under way. Setup then shows
    // whichever card fits the outcome.
    card.Show(false);
    UIDerbyHelper::StartRace([window] {
      if (window) Setup(*window);
    }).Forget();
  });
}

void RaceCards::ShowTop(LevelStartWindow& window) {
  const CompetitionCard card(window, TOP);
  card.Show(true);
  // ShowTop runs again on the same window, and a second watcher must not be added.
  AddComponentOnce<RaceWatcher>(window.Part(std::string("card_left/") + TOP));
  const auto get_time = [] {
    const Race* const race = G::self->derby_hub->FindActiveRace();
    // A finished race shows 0, and so the closing label, even while the derby has time left.
    return race && race->IsFinish() ? 0 : SecondsLeft();
  };
  card.ShowTimer(get_time, L::T("Завершено"));

  const RaceDisplayingInfo info = GetRaceInfo();
  const auto [first, second] = info.GetTinyTinyDisplayingInfo();
  card.ShowPlaces({PlaceOf(info, first), PlaceOf(info, second)});
  card.Part("list/bubble_01/plate/no_internet").Show(Platform::InternetIsTurnedOff());

  card.OnClickOnline([window = Ref(&window)] {
    const auto again = [window] {
      if (window) Setup(*window);
    };
    // The race may be settled in that window, so the cards are chosen anew when it closes.
    UIExtensions::YieldTempTo<UIRaceMainScreenWinter22>(
        *window, [again](UIRaceMainScreenWinter22& screen) { screen.AddCloseCb(again); });
  });
}

}  // namespace game
