/*
 * Builds the victory window that has reward counters and cards. Start sets up the parts in turn,
 * hands the counters to WinRewards and offers to double the coins. SetupCards keeps the card area
 * hidden unless the live event or the marathon has something to show. After an advertisement the
 * result comes back to the window itself, which grants the coins and starts the base class's
 * animation.
 */
#include "match3/mode/result/ui_m3_victory_with_rewards.h"

#include "common/l.h"
#include "common/object_tree.h"
#include "common/side_activities.h"
#include "competitions/tournaments/bakery_marathon_cards.h"
#include "events/cards/card_gvnt_win_streaks_rewards.h"
#include "events/families/gvnt_win_streaks_rewards.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/mode/result/win_rewards.h"
#include "match3/session/game_session.h"
#include "services/haptics.h"
#include "shop/ads/rewarded_ads_util.h"
#include "ui/place.h"
#include "ui/windows/window_class.h"

namespace game {

void UIM3VictorySummaryWithRewards::Open(M3GameSession& game, std::function<void()> finish) {
  OpenAs(WindowClass::Of<UIM3VictorySummaryWithRewards>(), game, std::move(finish));
}

void UIM3VictorySummaryWithRewards::Start() {
  SetupStars();
  SetupCards();
  SetupCongratulation();
  SetupAvatarAndContinueButton();
  SetupEarnedCoins();
  SetupTopPanel();
  SetupNextLevelButton();
  WinRewards::Show(Part("counters_conteiner"), *game);
  const bool offers_doubling =
      SetupAdsButton(L::T("Удвоить монеты/note кнопка: посмотреть рекламу"), [this] { OnAdsButton(); });
  if (offers_doubling) AutoCloseDisable();
  Haptics::Vibrate(EnumVibration::UIM3VictorySummary);
}

void UIM3VictorySummaryWithRewards::SetupCards() {
  const Place cards = Part("card_layout");
  cards.Hide();
  SideActivities::Show("live events", [&] { SetupEventCard(cards); });
  if (const Place win_streak = cards.Find("card_anchor")) win_streak.Hide();
  const Place marathon = cards.Find("card_bakery_marathon_anchor");
  // The button is tested when the card calls this and not now, since SetupNextLevelButton runs
  // after SetupCards.
  const auto play_next = [this] {
    if (play_button) play_button->OnPlay();
  };
  SideActivities::Show("tournaments", [&] {
    if (marathon && BakeryMarathonCards::ShowVictory(marathon, *game, play_next)) cards.Show();
  });
}

void UIM3VictorySummaryWithRewards::SetupEventCard(Place cards) {
  const Place card = cards["card_event_anchor"];
  auto* const event = game->FindLastAttachedGvnt<GvntWinStreaksRewards>();
  card.Show(event && event->IsReadyToReward());
  // Reads back the answer of the line above: past this point event is not null and is ready, so it
  // can be dereferenced.
  if (!card->IsActiveSelf()) return;
  cards.Show();
  AddComponentOnce<CardGvntWinStreaksRewards>(card).Init(*event, game->GetDifficulty());
}

void UIM3VictorySummaryWithRewards::OnAdsButton() {
  pending_ads_reward = earned_gold;
  // The pending amount is a member, so the callback needs the window: once that is gone, it does
  // nothing and no coins are granted from here.
  ShowDoublingAd([window = Ref(this)](const AdShowResult& result) {
    if (window) window->OnAdsComplete(result);
  });
}

void UIM3VictorySummaryWithRewards::OnAdsComplete(const AdShowResult& result) {
  // The amount is cleared even if the grant then fails, so it cannot be used twice. Only a
  // successful grant restarts the timer that Start turned off.
  const std::int64_t amount = std::exchange(pending_ads_reward, 0);
  if (!GrantDoubling(&game->m3_meta_game, result, amount)) return;
  AutoCloseEnable();
  StartRoutine(AnimateAdsReward(this, amount));
}

}  // namespace game
