#include "match3/mode/result/ui_m3_victory_with_rewards.h"

#include <array>

#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "events/cards/card_gvnt_win_streaks_rewards.h"
#include "events/families/gvnt_win_streaks_rewards.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/mode/result/win_rewards.h"
#include "match3/session/game_session.h"
#include "services/haptics.h"
#include "shop/ads/rewarded_ads_util.h"
#include "ui/place.h"

namespace game {
namespace {

using NamesByDifficulty = std::array<const char*, 3>;  // normal, hard, very hard

SceneObject& ShowByDifficulty(Place parent, const NamesByDifficulty& names, M3LevelOfDifficulty difficulty) {
  const std::size_t shown = difficulty == M3LevelOfDifficulty::VeryHard ? 2 : difficulty == M3LevelOfDifficulty::Hard;
  for (const char* name : names) parent[name].Hide();
  const Place object = parent[names[shown]];
  object.Show();
  return object;
}

}  // namespace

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
  SetupEventCard(cards);
  if (const Place win_streak = cards.Find("card_anchor")) win_streak.Hide();

  const Place anchor = cards.Find("card_bakery_marathon_anchor");
  if (!anchor) return;
  const auto* marathon = game->FindLastAttachedTmnt<TmntBakeryMarathon>();
  anchor.Show(marathon && TmntExtensions::IsActive(*marathon));
  if (!anchor->IsActiveSelf()) return;
  cards.Show();
  SetupBakeryMarathonCard(anchor, *marathon);
}

void UIM3VictorySummaryWithRewards::SetupEventCard(Place cards) {
  const Place card = cards["card_event_anchor"];
  auto* const event = game->FindLastAttachedGvnt<GvntWinStreaksRewards>();
  card.Show(event && event->IsReadyToReward());
  if (!card->IsActiveSelf()) return;
  cards.Show();
  AddComponentOnce<CardGvntWinStreaksRewards>(card).Init(*event, game->GetDifficulty());
}

void UIM3VictorySummaryWithRewards::SetupBakeryMarathonCard(Place anchor, const TmntBakeryMarathon& marathon) {
  const M3LevelOfDifficulty difficulty = game->GetDifficulty();
  const Place card = anchor["card_anim/card03"];
  const Place counters = card["cake_counter_conteiner"];
  ShowByDifficulty(anchor["card_anim/ribbons"], {"ribbon_01", "ribbon_02", "ribbon_03"}, difficulty);
  ShowByDifficulty(card, {"icon_01", "icon_02", "icon_03"}, difficulty);
  ShowByDifficulty(counters, {"bkg_light", "bkg_light_hard", "bkg_light_hard"}, difficulty);
  const Place caption = ShowByDifficulty(card, {"bottom_text", "bottom_text_hard", "bottom_text_veryhard"}, difficulty);
  const Place counter =
      ShowByDifficulty(counters, {"counter_text", "counter_text_hard", "counter_text_veryhard"}, difficulty);

  const bool is_record = marathon.GetWinStreak() >= marathon.GetBestScore();
  if (caption) caption.Write(is_record ? L::T("Новый рекорд") : L::T("Цепочка побед"));
  if (counter) counter.Write(std::to_string(marathon.GetWinStreak()));
  card["new_record_vfx"].Show(is_record);
  card.OnPress([this] {
    if (play_button) play_button->OnPlay();
  });
}

void UIM3VictorySummaryWithRewards::OnAdsButton() {
  pending_ads_reward = earned_gold;
  ShowDoublingAd([window = Ref(this)](const AdShowResult& result) {
    if (window) window->OnAdsComplete(result);
  });
}

void UIM3VictorySummaryWithRewards::OnAdsComplete(const AdShowResult& result) {
  const std::int64_t amount = std::exchange(pending_ads_reward, 0);
  if (!GrantDoubling(&game->m3_meta_game, result, amount)) return;
  AutoCloseEnable();
  StartRoutine(AnimateAdsReward(this, amount));
}

}  // namespace game
