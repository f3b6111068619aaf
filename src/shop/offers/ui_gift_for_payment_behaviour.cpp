/*
 * Fills the panel that shows, for each pack of the offer, what it holds and what comes with it as
 * a gift. Init stores the offer and the callback, then InitContent clones a group per pack, and
 * InitGroup fills its two plates through short-lived UIGiftForPaymentPlate objects. At the end
 * ScrollToTarget brings the pack chosen by FindGroupToShow into view. Since groups are matched to
 * packs by index, GetPackOffers must keep its order and length after the groups are made.
 */
#include "shop/offers/ui_gift_for_payment_behaviour.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/canvas/scroll_view.h"
#include "progression/inventory/available_items.h"
#include "shop/bank/pack_rewards.h"
#include "shop/billing/payments_history.h"
#include "shop/offers/kinds/special_offer_gift_for_payment.h"
#include "shop/offers/offer_prices.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {

void UIGiftForPaymentPlate::Init(const Buy& on_buy, const std::vector<ItemAmount>& rewards) {
  InitRewardSlots(rewards);
  InitBuyBtn(on_buy);
  InitPackIcon();
  if (const Place label = plate.Find("gift_text")) label.Write(L::T("Подарок"));
}

// The second row is the middle one, and takes alone what fills it exactly.
void UIGiftForPaymentPlate::InitRewardSlots(const std::vector<ItemAmount>& goods) {
  // Merged first, because the number of items left decides the layout.
  const SettledItems rewards = MergeAvailableItems(goods);
  const Place rows = plate["rows"];
  const Place single = plate["single_reward_slot"];
  SetActiveAllChildren(rows, false);
  single.Hide();
  // The rows were hidden above and stay so; a lone reward uses its own slot.
  if (rewards.size() == 1) return PackRewards::Fill(rewards, {single});

  auto next = rewards.begin();
  // With rows of 2, 3 and 2 slots, 3 rewards go into the middle row alone, while 4 start at the
  // top and take 2 and 2. Rewards beyond the last slot are not shown.
  int index = rows->ChildCount() >= 2 && rows->Child(1).ChildCount() == std::ssize(rewards) ? 1 : 0;
  for (; index < rows->ChildCount() && next != rewards.end(); ++index) {
    SceneObject& row = rows->Child(index);
    std::vector<SceneObject*> panels;
    for (int i = 0; i < row.ChildCount(); ++i) panels.push_back(&row.Child(i));
    // The last row used may get fewer rewards than it has slots.
    const auto end = next + std::min(std::ssize(panels), rewards.end() - next);
    row.SetActive(true);
    PackRewards::Fill({next, end}, panels, {.replace_gold_icon = true});
    next = end;
  }
}

void UIGiftForPaymentPlate::InitBuyBtn(const Buy& on_buy) {
  const Place button = plate.Find("btn");
  if (!button) return;
  Place(GetFirstComponent<Label>(button)->Owner()).Write(UIMarketingHelper::GetButtonTextFromOffer(*offer));
  // The plate is a temporary of InitGroup and gone by the time of a press, so the handler holds
  // copies and the offer's address, not `this`.
  button.OnPress([on_buy, sale = &special_offer, pack = offer] {
    sale->MonitoringTrackClickAction("");
    on_buy(pack);
  });
}

void UIGiftForPaymentPlate::InitPackIcon() {
  const Place place = plate.Find("icon");
  const auto* const conf = special_offer.GetConfForReward(*offer);
  if (place && conf) UIExtensions::InstanceChild(place, conf->icon, "pack_icon");
}

// The panel

void UIGiftForPaymentBehaviour::Init(SpecialOfferGiftForPayment& offer, UIGiftForPaymentPlate::Buy buy,
                                     std::function<void()> close) {
  special_offer = &offer;
  on_buy = std::move(buy);
  if (title) title.Write(offer.sale_conf().title());
  InitTimer();
  InitContent();
  close_btn.OnPress(std::move(close));
}

void UIGiftForPaymentBehaviour::InitTimer() {
  auto& view = AddComponentOnce<TimerView>(*timer);
  view.format = TimerView::Format::Interval;
  view.end_time_text = L::T("Закончен");
  view.Init([offer = special_offer] { return offer->GetOfferTimeLeft(); });
  // An offer without an end hides the timer together with its frame.
  timer->Parent()->SetActive(special_offer->HasEnd());
}

void UIGiftForPaymentBehaviour::InitContent() {
  for (const OfferPtr& pack : special_offer->GetPackOffers()) {
    // A border goes before each group but the first: 3 packs get 2 borders.
    if (!groups.empty()) CloneTpl(*border_template).SetActive(true);
    groups.emplace_back(&CloneTpl(*group_template));
    InitGroup(*groups.back(), pack);
  }
  // The templates are hidden only after the cloning, and the clones were switched on one by one.
  border_template->SetActive(false);
  group_template->SetActive(false);
  Canvas::ForceUpdate();
  StartRoutine(ScrollToTarget());
}

void UIGiftForPaymentBehaviour::InitGroup(Place group, const OfferPtr& pack) {
  group.Show();
  const std::string name = pack->GetTitle();
  group["title"].Write(name.empty() ? special_offer->sale_conf().default_group_name() : name);
  // Both plates get the same pack and callback, so a press on either buys the same thing.
  UIGiftForPaymentPlate(group["base_plate"], *special_offer, pack)
      .Init(on_buy, special_offer->GetOriginalRewardsFor(*pack));
  UIGiftForPaymentPlate(group["gift_plate"], *special_offer, pack).Init(on_buy, special_offer->GetRewardsFor(*pack));
}

// The one after the first promoted pack that costs what the player usually pays.
std::optional<std::size_t> UIGiftForPaymentBehaviour::FindGroupToShow() const {
  const std::uint32_t now = G::GetTimeStamp();
  // The numbers are unsigned, and without min a clock below MEDIAN_PERIOD would wrap round to a
  // huge start time.
  const std::uint32_t median =
      G::self->billing_history->GetMedianPaymentsInInterval(now - std::min(MEDIAN_PERIOD, now), now);
  const OfferList packs = special_offer->GetPackOffers();
  // A median of 0 skips the search and leaves the choice to the record's index.
  for (std::size_t index = 0; median != 0 && index < groups.size(); ++index) {
    const Offer& pack = *packs[index];
    const auto* const conf = special_offer->GetConfForReward(pack);
    // If the pack at index 1 is the first promoted one at or above the median, group 2 is shown;
    // for the last pack the index stops at the last group.
    if (pack.usd_price >= median && conf && conf->promote) return std::min(index + 1, groups.size() - 1);
  }
  const std::int32_t highlight = special_offer->sale_conf().highlite_offer_index_for_non_payer;
  // With 4 groups, 1 to 3 are accepted. Anything else, 0 included, gives no target, and the list
  // then stays at its beginning.
  if (highlight < 1 || highlight >= std::ssize(groups)) return std::nullopt;
  return std::size_t(highlight);
}

Task<void> UIGiftForPaymentBehaviour::ScrollToTarget() {
  const std::optional<std::size_t> target = FindGroupToShow();
  co_await NextFrame{};
  auto& scroll = AsComponent<ScrollView>(*scroll_rect);
  if (target)
    UIExtensions::ScrollTo(scroll, this, AsComponent<RectTransform>(*groups[*target]), UIExtensions::Axis::Horizontal,
                           0.1f);
  else
    scroll.SetHorizontalPosition(0);
}

void UIGiftForPaymentBehaviour::Rebind(const CloneMap& map) {
  // A part left out of this list would still point to the object that the panel was cloned from.
  for (Ref<SceneObject>* part : {&close_btn, &title, &timer, &border_template, &group_template, &scroll_rect})
    *part = map(*part);
}

}  // namespace game
