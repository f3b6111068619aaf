// The bank's slots: which offer each of them sells, and how it looks.
#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "engine/canvas/layout_group.h"
#include "shop/bank/offer_in_bank.h"
#include "shop/bank/pack_rewards.h"
#include "shop/bank/ui_base_bank.h"
#include "shop/billing/billing.h"
#include "shop/offers/kinds/gifts_offer.h"
#include "shop/offers/kinds/more_gold_offers.h"
#include "ui/players/ui_helper.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {

namespace {

// The panels in the order of their numbers. The rows from pivot_02 on repeat the same inner names,
// so only the anchor above tells them apart.
constexpr const char* BANK_PACK_PANELS[] = {
    "pivot/panel_01_anchor/panel_01_pivot",
    "pivot/rows/pivot_01_anchor/pivot_01/panel_02_anchor",
    "pivot/rows/pivot_01_anchor/pivot_01/panel_03_anchor",
    "pivot/rows/pivot_02_anchor/pivot_02/panel_04_anchor",
    "pivot/rows/pivot_02_anchor/pivot_02/panel_05_anchor",
    "pivot/rows/pivot_03_anchor/pivot_02/panel_04_anchor",
    "pivot/rows/pivot_03_anchor/pivot_02/panel_05_anchor",
    "pivot/rows/pivot_04_anchor/pivot_02/panel_04_anchor",
    "pivot/rows/pivot_04_anchor/pivot_02/panel_05_anchor",
};

std::string LabelOf(UIBaseBank::Mark mark) {
  switch (mark) {
    case UIBaseBank::Mark::PLAYERS_CHOICE: return L::T("Выбор игроков");
    case UIBaseBank::Mark::BEST_PRICE: return L::T("Лучшая цена");
    case UIBaseBank::Mark::BEST_VALUE: return L::T("Выгодно");
    default: return {};
  }
}

// Null if the group has no active offer, if that offer is of another class than Sale, or if its
// time is up.
template <class Sale>
const Sale* FindSaleWithTimeLeft(EnumSpecialOfferGroup group) {
  const auto* const sale = dynamic_cast<const Sale*>(G::self->special_offers->ActiveOfferFromGroup(group));
  return sale && sale->GetOfferTimeLeft() > 0 ? sale : nullptr;
}

}  // namespace

void UIBaseBank::RefreshContent() {
  // The ticket's plate is built anew at each refresh. If it takes a pack's place, offset is 1:
  // slot position 0 is hidden, and position 1 sells what offer_index[0] names.
  const int offset = SetupSlotGoldenTicket() && !can_add_gold_ticket ? 1 : 0;
  SetupSlots(SelectOffers(EnumBillingGoodsGroup::BankPacks), pack_slots, &UIBaseBank::FillSlotPack, offset);
  SetupSlots(SelectOffers(EnumBillingGoodsGroup::BankCoinsOffers), coin_slots, &UIBaseBank::FillSlotCoin, 0);
  SetupBlackFridaySpecialOfferTimer();
  SetupGoldXMultiplySpecialOfferTimer();
}

// SelectOffers leaves out a pack of which this player would get nothing: it isn't sold.
OfferList UIBaseBank::SelectOffers(EnumBillingGoodsGroup group) const {
  // Sorting comes before the filter, and the indices in the slot tables count within the filtered
  // list. So index 0 is the first sold offer of this group, not of the whole store.
  OfferList goods = Sorter(G::self->billing->offers->AllOffers());
  std::erase_if(goods, [group](const OfferPtr& offer) {
    return offer->group != group || !G::self->special_offers->GetSoldOffer(offer);
  });
  return goods;
}

OfferList UIBaseBank::Sorter(OfferList offers) const {
  if (!priority_offers) return offers;
  // False sorts before true, so offers on the list lead, and within each part the cheaper comes
  // first. With 4.99 on the list and 9.99 and 1.99 off it, the order is 4.99, 1.99, 9.99. A list
  // that is set but empty sorts everything by price.
  std::ranges::stable_sort(offers, {}, [this](const OfferPtr& offer) {
    const bool comes_later = std::ranges::count(*priority_offers, offer->sku, &Offer::sku) == 0;
    return std::pair(comes_later, offer->usd_price);
  });
  return offers;
}

SceneObject& UIBaseBank::GetSlotAnchor(int number) {
  // The number is padded to two digits: 5 gives "plate_05_anchor".
  return slot_root[Format("plate_{0:00}_anchor", {number})];
}

Place UIBaseBank::GetSlot(int number) {
  return slot_root[Format("plate_{0:00}_anchor/plate_{1:00}_anim/plate_{2:00}", {number, number, number})];
}

void UIBaseBank::SetupSlots(const OfferList& offers, const SlotTable& table, Filler fill, int offset) {
  for (int i = 0; i < std::ssize(table.paths); ++i) {
    const int number = table.paths[std::size_t(i)];
    const Place slot = GetSlot(number);
    SceneObject& anchor = GetSlotAnchor(number);
    // Each anchor moves to the end in turn, so after the loop they stand in the order of the
    // table.
    anchor.SetSiblingIndex(slot_root->ChildCount() - 1);
    // For positions before the offset this wraps to a huge number. The test of i >= offset below
    // comes first and keeps it from being used as an index.
    const auto j = std::size_t(i - offset);
    const bool is_shown =
        i >= offset && j < offers.size() && j < table.offer_index.size() && table.offer_index[j] < std::ssize(offers);
    slot.Show(is_shown);
    // Within a layout group the whole anchor goes, so that it takes up no room. Elsewhere the
    // anchor stays and only the slot in it is hidden.
    if (slot_root->Get<LayoutGroup>()) anchor.SetActive(is_shown);  // the others move up
    if (!is_shown) continue;
    if (is_refill) {  // what offers that have ended had added
      HideStandardTags(slot);
      HideCompactTags(slot);
      if (const Place gifts = slot.Find("gift_for_payment")) SetActiveAllChildren(gifts, false);
    }
    (this->*fill)(slot, offers[std::size_t(table.offer_index[j])],
                  std::size_t(i) < table.marks.size() ? table.marks[std::size_t(i)] : Mark::NONE);
  }
}

// The offer is the pack as the store has it, and shown is what special offers make of it. The
// picture and the crossed amount come from the first; the title, rewards, price and purchase from
// the second.
void UIBaseBank::FillSlotPack(Place slot, const OfferPtr& offer, Mark mark) {
  const OfferPtr shown = G::self->special_offers->ReplaceOffer(offer);
  slot["text"].Write(shown->GetTitle());
  SetupCrossedText(slot, *offer, *shown);
  PackRewards::DrawGoods(slot, *offer);
  slot["icon"].Show(UseOldFillPattern());
  slot["icon_ab_test"].Show(!UseOldFillPattern());
  SettledItems rewards = MergeItems(shown->GetGoods());
  // FillReward keeps the layout's picture only for coins that come first, so they are moved to the
  // front. The other rewards keep their order.
  std::ranges::stable_partition(rewards, IsMoney, &ItemAmount::proto_id);  // the crossed amount is one of coins
  PackRewards::FillPackRewards(slot, rewards, BANK_PACK_PANELS);
  SetupMark(slot, mark, *shown);
  // This has to follow SetupMark: if an offer adds a tag, SetupTags hides the slot's standard
  // tags, the mark among them.
  SetupTags(slot, shown);
  SetupSpecialOfferExtraIcon(slot, shown);
  SetupPurchaseButton(slot["btn"], shown);
}

void UIBaseBank::FillSlotCoin(Place slot, const OfferPtr& offer, Mark) {
  const OfferPtr shown = G::self->special_offers->ReplaceOffer(offer);
  PackRewards::DrawGoods(slot, *offer);
  slot["panel/text"].Write(UIExtensions::FmtCoins(shown->GetCoins()));
  SetupCrossedText(slot, *offer, *shown);
  SetupTags(slot, shown);
  SetupSpecialOfferExtraIcon(slot, shown);
  SetupPurchaseButton(slot["btn"], shown);
}

bool UIBaseBank::HasBonusCoins(const Offer& offer) {
  for (const auto group : {EnumSpecialOfferGroup::ProtractedFail, EnumSpecialOfferGroup::GoldXMultiply})
    if (const SpecialOffer* sale = FindRunningOffer(group); sale && sale->PurchaseIsRelevant(offer)) return true;
  return false;
}

void UIBaseBank::SetupCrossedText(Place slot, const Offer& offer, const Offer& shown) {
  const Place text = slot.Find("text_crossed");
  if (!text) return;
  // The old amount shows only if a coin bonus is running for this offer and changes the number. If
  // 100 coins become 150, the slot shows 150 with 100 crossed out.
  text.Show(HasBonusCoins(offer) && shown.GetCoins() != offer.GetCoins());
  text.Write(UIExtensions::FmtCoins(offer.GetCoins()));
}

void UIBaseBank::SetupMark(Place slot, Mark mark, const Offer& offer) {
  const Place tag = slot.Find("tag");
  if (!tag) return;
  // A mark gives way to a coin bonus, so the slot doesn't carry both.
  tag.Show(mark != Mark::NONE && !HasBonusCoins(offer));
  tag["text"].Write(LabelOf(mark));
}

// The golden ticket

bool UIBaseBank::SetupSlotGoldenTicket() {
  // The old plate goes first, so each early return below leaves no plate behind and the result
  // tells the truth about the slot.
  RemoveGoldenTicketPlate();
  const Place anchor = slot_root.Find("plate_gold_pass_anchor");
  if (!anchor) return false;
  anchor.Hide();

  const SpecialOffer* const offer = G::self->special_offers->ActiveOfferFromGroup(EnumSpecialOfferGroup::GoldenTicket);
  if (!offer || !offer->IsInteractive() || !offer->IsRunning()) return false;
  const auto make = [&] {
    golden_ticket_plate = offer->MakeBankPlate(anchor, std::bind_front(&UIBaseBank::BuyPack, this));
  };
  // If the plate can't be made, its anchor is hidden again. The result then comes from
  // golden_ticket_plate, so the packs move over only for a plate that exists.
  if (!TryForOffer(*offer, make)) anchor.Hide();
  return bool(golden_ticket_plate);
}

void UIBaseBank::RemoveGoldenTicketPlate() {
  // The member is emptied before the release, so it doesn't refer to a plate that is being
  // released.
  Entity::Release(std::exchange(golden_ticket_plate, {}).Get());
}

// The time of sales

void UIBaseBank::SetupBlackFridaySpecialOfferTimer() {
  if (const auto* sale = FindSaleWithTimeLeft<SpecialOfferBlackFriday>(EnumSpecialOfferGroup::BlackFriday))
    SetupSaleTimer(*sale, sale->sale_conf().bank_timer);
}

void UIBaseBank::SetupGoldXMultiplySpecialOfferTimer() {
  const auto* const sale = FindSaleWithTimeLeft<SpecialOfferGoldXMultiply>(EnumSpecialOfferGroup::GoldXMultiply);
  SceneObject* const timer = sale ? SetupSaleTimer(*sale, sale->sale_conf().bank_timer) : nullptr;
  // Only a timer that has the double scores icon swaps its pictures. Without it the ordinary icon
  // stays.
  SceneObject* const double_scores = timer ? FindRecursive(*timer, "timer_icon_double_scores") : nullptr;
  if (!double_scores) return;
  if (SceneObject* icon = FindRecursive(*timer, "timer_icon")) icon->SetActive(false);
  double_scores->SetActive(true);
}

// Returns null if the sale names no timer, or if the window lacks the timer or its label. The
// caller then leaves the icons alone.
SceneObject* UIBaseBank::SetupSaleTimer(const SpecialOffer& sale, const std::string& bank_timer) {
  SceneObject* const timer = bank_timer.empty() ? nullptr : FindRecursive(Owner(), bank_timer);
  SceneObject* const label = timer ? FindRecursive(*timer, "text_counter") : nullptr;
  if (!label) return nullptr;
  TimerView& view = UIHelper::AddTimerViewWithLeadingMinutes(*label);
  // The view asks the sale for its time through a reference, so the sale has to live as long as
  // the view counts.
  view.Init([&sale] { return sale.GetOfferTimeLeft(); });
  view.on_time_run_out = [timer] { timer->SetActive(false); };
  timer->SetActive(sale.HasEnd());
  return timer;
}

}  // namespace game
