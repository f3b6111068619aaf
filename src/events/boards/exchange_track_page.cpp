/*
 * Lays out a track's steps as cards and carries a purchase from the press to the reward.
 * OnExchange makes the exchange at once; a routine then flies the currency to the card, plays its
 * mark, refreshes the cards and hands the reward to apply_reward. The same routine member serves
 * the first scroll of the main page, and while it runs presses are dropped. The cards refer to the
 * page's own track and live no longer than the page.
 */
#include "events/boards/exchange_track_page.h"

#include <algorithm>

#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/scroll_view.h"
#include "events/boards/flying_icon.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "progression/record_names.h"
#include "ui/players/ui_helper.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/timer_view.h"
#include "ui/windows/input_lock.h"

namespace game {
namespace {

constexpr float MAIN_FLIGHT_TIME = 0.25f, SPECIAL_FLIGHT_TIME = 0.5f;

}  // namespace

ExchangeTrackPage::ExchangeTrackPage(SceneObject& root, GvntWithQuestRewards& gvnt, bool is_special,
                                     const ResourceCounter& counter, SceneObject& flight_layer, BonusTooltip& tooltip,
                                     Component& host, Callbacks callbacks)
    : track(gvnt, is_special),
      root(&root),
      flight_layer(&flight_layer),
      tooltip(tooltip),
      resource_counter(counter),
      host(host),
      callbacks(std::move(callbacks)) {
  this->root["bottom_message/text_01"].Write(Describe(gvnt, is_special));
  if (is_special)
    InitSpecial();
  else
    InitMain();
}

std::string ExchangeTrackPage::Describe(GvntWithQuestRewards& gvnt, bool is_special) {
  const RewardTrack track(gvnt, is_special);
  // Only a completed track with nothing to follow is called finished. For the special one a coming
  // reset counts as something to follow, for the main one GoesOnWhenWon decides.
  const bool goes_on = is_special ? track.WillReset() : GvntExtensions::GoesOnWhenWon(gvnt);
  if (track.IsCompleted() && !goes_on) return L::T("Все награды собраны!");
  if (!is_special) return gvnt.texts.shop_description();
  return L::T("Зарабатывайте {0} и получайте коробки с бонусами! ", {gvnt.texts.resource_in_nominative_case()});
}

void ExchangeTrackPage::AddCard(SceneObject& card) {
  // The number is both the card's place in card_views and its step, so cards must be added in the
  // order of the steps. The handler keeps the number because the card doesn't exist yet when the
  // handler is made.
  const std::size_t number = card_views.size();
  card_views.push_back(std::make_unique<ExchangeCard>(track, std::int32_t(number), card, tooltip,
                                                      [this, number] { OnExchange(*card_views[number]); }));
}

void ExchangeTrackPage::InitMain() {
  const Place content = root["scroll_view/viewport/content"];
  // The last step has a card of its own. With five steps, card_01 to card_04 are filled here and
  // card_final becomes card_05.
  const auto before_last = std::max(std::ssize(track.shop.exchange_sequence) - 1, std::ptrdiff_t(0));
  for (SceneObject* const card : FillPlaces(content, "card_{0:00}", std::size_t(before_last))) AddCard(*card);
  const Place last = content["card_final"];
  last->SetName(Format("card_{0:00}", {int(before_last) + 1}));
  last->SetSiblingIndex(int(before_last));  // before the spare ones
  AddCard(last);
  scroll_rect = &root["scroll_view"].As<ScrollView>();
  sequence = host.StartRoutine(ScrollAfterFirstTick());
}

// The window's objects outlive its pages by a moment.
ExchangeTrackPage::~ExchangeTrackPage() {
  // The routine runs on the host, and it and the timer's function both use this page, so they are
  // stopped before its members go.
  sequence.Stop();
  if (timer) timer->SetEnabled(false);
}

void ExchangeTrackPage::InitSpecial() {
  for (SceneObject* const card : FillPlaces(root["layout"], "card_{0:00}", track.shop.exchange_sequence.size()))
    AddCard(*card);
  root["top_message/text_01"].Write(L::T("Коробки обновятся через:"));
  timer = &UIHelper::AddTimerViewWithLeadingMinutes(root["top_message/time_counter/text"]);
  timer->Init([this] { return track.GetSecondsBeforeReset(); });
  root["top_message"].Show(track.WillReset());
  on_reset = track.OnReset([this] {
    // WillReset is asked again, as the reset that has just come may be the last one.
    root["top_message"].Show(track.WillReset());
    UpdateCards();
  });
}

void ExchangeTrackPage::UpdateCards() {
  for (const auto& card : card_views) card->Update();
}

void ExchangeTrackPage::OnExchange(ExchangeCard& card) {
  if (sequence.IsRunning()) return;
  const auto reward = track.Exchange(track.special ? ShortAlias(&track.shop) : "rewards");
  // An empty result starts no routine, so the cards stay as they are.
  if (!reward) return callbacks.on_not_enough_resources();
  sequence = host.StartRoutine(PlayExchangeSeq(card, *reward));
}

// The reward is taken by value because the one in OnExchange is gone while the routine still
// waits.
Task<void> ExchangeTrackPage::PlayExchangeSeq(ExchangeCard& card, SettledItems reward) {
  {
    // The lock ends with this block, before apply_reward, so that whatever the callback does
    // starts with the input free.
    const InputLock lock;
    co_await FlyIcon(resource_counter.icon, &card.PriceIcon(), flight_layer,
                     track.special ? SPECIAL_FLIGHT_TIME : MAIN_FLIGHT_TIME);
    co_await card.PlayCompleteAnim();
    UpdateCards();
  }
  callbacks.apply_reward(reward);
}

// The page scrolls to the card before the next one that can be bought.
Task<void> ExchangeTrackPage::ScrollAfterFirstTick() {
  // A frame passes first, since GetScrollPos measures cards that were filled only just now.
  co_await NextFrame{};
  const auto current = std::ranges::find_if(card_views, [](const auto& card) { return card->IsCurrent(); });
  // When all is bought, nothing is found and the index is one past the end: with five cards 5 is
  // cut to 4, and the page scrolls to card 3. For the first card the step back is held at 0.
  const auto index = std::min(current - card_views.begin(), std::ssize(card_views) - 1);
  scroll_rect->SetHorizontalPosition(GetScrollPos(std::size_t(std::max(index - 1, std::ptrdiff_t(0)))));
}

// Content that fits its view stays where it is.
float ExchangeTrackPage::GetScrollPos(std::size_t card) const {
  const RectTransform& content = *scroll_rect->content;
  // Content of 1500 in a view of 1000 hides 500. A card at 320 with a spacing of 20 gives 300 /
  // 500 = 0.6, and one at 900 is cut to 500 and gives 1.
  const float hidden = content.Size().x - scroll_rect->View().Size().x;
  if (card == 0 || hidden <= 0) return 0;
  const Rect box =
      UIExtensions::TransformBoundsTo(card_views[card]->root->Get<RectTransform>(), content.Owner().transform);
  const auto* row = content.Owner().Get<HorizontalGroup>();
  const float left = box.x - content.LocalRect().x - (row ? row->spacing.x : 0);
  return std::min(left, hidden) / hidden;
}

}  // namespace game
