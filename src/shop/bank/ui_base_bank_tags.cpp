// Tags that pop in on a slot of the bank, and the icon of a gift, for what special offers and conditional rewards add
// to it.
#include <algorithm>
#include <limits>

#include "common/g.h"
#include "core/text/format.h"
#include "core/text/text.h"
#include "engine/canvas/button.h"
#include "engine/canvas/scroll_view.h"
#include "engine/motion/animator.h"
#include "progression/inventory/available_items.h"
#include "progression/rewards/conditional_rewards.h"
#include "progression/rewards/conditional_rewards_utils.h"
#include "records/offers/base_ops.h"
#include "shop/bank/offer_in_bank.h"
#include "shop/bank/ui_base_bank.h"
#include "shop/bank/ui_sale_info.h"
#include "shop/offers/kinds/more_gold_offers.h"
#include "shop/offers/kinds/special_offer_gift_for_payment.h"
#include "shop/offers/special_offer_icon.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/ui_tooltip.h"
#include "ui/windows/input_lock.h"

namespace game {

// One thing to show on a slot. If so is set, the tag comes from that offer and conditional_reward
// stays empty.
struct UIBaseBank::AdditionalReward {
  SpecialOffer* so = nullptr;  // none: the conditional reward
  SettledItems conditional_reward;
};

namespace {

constexpr const char* CONDITIONAL_REWARD_TAG = "advent_ball_tag";
constexpr int MOST_COMPACT_TAGS = 2;

// The higher number comes first: ProtractedFail at 0, then GoldXMultiply at -1 and the two of
// Black Friday. Groups not named here get the lowest number and come after them.
std::int32_t GetSpecialOfferPriorityByGroup(EnumSpecialOfferGroup group) {
  switch (group) {
    case EnumSpecialOfferGroup::ProtractedFail: return 0;
    case EnumSpecialOfferGroup::GoldXMultiply: return -1;
    case EnumSpecialOfferGroup::BlackFriday: return -2;
    case EnumSpecialOfferGroup::BlackFridayWithDressGift: return -3;
    default: return std::numeric_limits<std::int32_t>::min();
  }
}

bool TagComesFirst(const SpecialOffer* a, const SpecialOffer* b) {
  const std::int32_t priority_a = GetSpecialOfferPriorityByGroup(a->conf->group);
  const std::int32_t priority_b = GetSpecialOfferPriorityByGroup(b->conf->group);
  // Between equal priorities the offer that ends sooner wins: 600 seconds left goes before 3600.
  return priority_a != priority_b ? priority_a > priority_b : a->GetOfferTimeLeft() < b->GetOfferTimeLeft();
}

void SetupBlackFridayTag(Place tag, UIBaseBank& bank, const SpecialOfferBlackFriday& sale, const OfferPtr& offer) {
  Button* const button = tag->Get<Button>();
  if (!button) return;
  const std::string& window = sale.sale_conf().info_window;
  // The tag still shows when the sale allows no info window or its name is unknown, but it can't
  // be pressed.
  if (!sale.sale_conf().allow_info_window || !WindowClass::Find(window)) return button->SetEnabled(false);
  const auto init = UI::Untyped<UISaleInfo>([bank = Ref(&bank), &sale, offer](UISaleInfo& info) {
    info.rewards = MergeAvailableItems(sale.GetRewardsFor(*offer));
    info.special_offer = &sale;
    info.offer = offer;
    // The info window may outlive the bank, so its button is set up only while the bank is still
    // there.
    info.SetupPurchaseButton = [bank](SceneObject& buy_button, const OfferPtr& pack) {
      if (bank) bank->SetupPurchaseButton(buy_button, pack);
    };
  });
  // Both init and the window's name are copied into the handler, since the press comes long after
  // this function has returned.
  tag.OnPress([init, window] { UI::OpenAsync(window, {.init = init, .wait_other_ui = false}).Forget(); });
}

}  // namespace

// A single addition gets the full-size tag on the slot itself, while several share the small
// container. Special offers come first and the conditional reward last, so two offers with tags
// leave it no room.
void UIBaseBank::SetupTags(Place slot, const OfferPtr& offer) {
  const Place container = slot["tags_small"];
  std::vector<AdditionalReward> rewards;
  for (SpecialOffer* so : GetRelevantSpecialOffersByCompactTag(container, *offer)) rewards.push_back({so});
  if (const auto conditional = G::self->conditional_rewards->TryGetBillingPaymentReward(*offer))
    rewards.push_back({nullptr, *conditional});
  // Leaving before anything is hidden keeps the mark that SetupMark has put on the slot.
  if (rewards.empty()) return;

  HideStandardTags(slot);
  HideCompactTags(slot);
  if (rewards.size() == 1) {
    ShowTag(slot, rewards.front(), offer, false);
    return;
  }
  container.Show();
  int shown = 0;
  for (const AdditionalReward& reward : rewards)
    if (ShowTag(container, reward, offer, true) && ++shown == MOST_COMPACT_TAGS) break;
}

// GetRelevantSpecialOffersByCompactTag returns for each tag the offer that ends first, in the order in which they are
// shown.
std::vector<SpecialOffer*> UIBaseBank::GetRelevantSpecialOffersByCompactTag(Place container, const Offer& offer) {
  const auto tag_of = [](const SpecialOffer* so) { return GetBankSlotCompactTag(*so->conf); };
  std::vector<SpecialOffer*> relevant;
  for (SpecialOffer* so : G::self->special_offers->GetActiveOffers()) {
    const std::string tag = tag_of(so);
    // An offer must be running, apply to this purchase, and name a small tag that this slot's
    // container has.
    if (!so->IsRunning() || !so->PurchaseIsRelevant(offer) || tag.empty() || !container.Find(tag)) continue;
    // Two offers may share a tag. If the one found has 3600 seconds left and the new one 600, the
    // new one takes over its place in the list.
    const auto rival = std::ranges::find(relevant, tag, tag_of);
    if (rival == relevant.end())
      relevant.push_back(so);
    else if (so->GetOfferTimeLeft() < (*rival)->GetOfferTimeLeft())
      *rival = so;
  }
  std::ranges::stable_sort(relevant, TagComesFirst);
  return relevant;
}

void UIBaseBank::HideStandardTags(Place slot) {
  for (const char* name :
       {"sale_mark", "tag", "protracted_fail", "double_score_tag", "christmas_tag", "gift_tag", "dress_tag", "image"})
    if (const Place tag = slot.Find(name)) tag.Hide();
}

void UIBaseBank::HideCompactTags(Place slot) {
  SetActiveAllChildren(slot["tags_small"], false);
}

// Returns false if the offer names no tag or the parent lacks it. Otherwise the tag is filled now
// and appears later through ShowSaleMark, so the caller has to hide old tags beforehand.
bool UIBaseBank::ShowTag(Place parent, const AdditionalReward& reward, const OfferPtr& offer, bool is_compact) {
  std::string name = CONDITIONAL_REWARD_TAG;
  if (reward.so) name = is_compact ? GetBankSlotCompactTag(*reward.so->conf) : GetBankSlotTag(*reward.so->conf);
  const Place tag = name.empty() ? nullptr : parent.Find(name);
  if (!tag) return false;
  if (reward.so)
    SetupTag(tag, *reward.so, offer);
  else
    ConditionalRewardsUtils::SetupRewardToSlot(is_compact ? tag[CONDITIONAL_REWARD_TAG] : tag,
                                               reward.conditional_reward, EnumIconDisplayMode::TakeSprite, false);
  StartRoutine(ShowSaleMark(tag, show_sale_mark_delay));
  // The delay grows across all slots of the bank, so tags pop in one after another: 0.2 seconds
  // for the first, then 0.3, then 0.4. It isn't set back, but a refill ignores it.
  show_sale_mark_delay += SHOW_SALE_MARK_DELAY;
  return true;
}

// Fills the tag by the kind of offer: a bonus of 50 reads "+50%", and the other two kinds handle a
// press. Any further kind keeps the tag as the layout has it.
void UIBaseBank::SetupTag(Place tag, SpecialOffer& so, const OfferPtr& offer) {
  if (const auto* const help = dynamic_cast<SpecialOfferProtractedFail*>(&so))
    tag["image/text"].Write(Format("+{0}%", {help->GetBonus(*offer)}));
  else if (dynamic_cast<SpecialOfferGoldXMultiply*>(&so))
    tag.OnPress([&so] { so.OnHUDIconClick(true); });
  else if (const auto* const sale = dynamic_cast<SpecialOfferBlackFriday*>(&so))
    SetupBlackFridayTag(tag, *this, *sale, offer);
}

Task<void> UIBaseBank::ShowSaleMark(Ref<SceneObject> tag, float delay) {
  // At the first filling, the tag waits for the opening animation to begin and then for its own
  // delay. On a refill that animation is over, and waiting for it would never end.
  if (!is_refill) {
    while (!anims->helper->IsPlaying(anims->AnimationOpen)) co_await NextFrame{};
    co_await Seconds{delay};
  }
  // The slot may have gone during the wait, so the Ref is checked only now.
  if (!tag) co_return;
  tag->SetActive(true);
  if (auto* mark = game::FindChild<Animator>(*tag, "image/sale_mark")) mark->Play(UIAppearAnimations::StateOpen);
}

// Gifts for paying

void UIBaseBank::SetupSpecialOfferExtraIcon(SceneObject& slot, const OfferPtr& offer) {
  for (SpecialOffer* special_offer : G::self->special_offers->GetActiveOffers())
    TryForOffer(*special_offer, [&] { RefreshSpecialOfferExtraIcons(slot, *special_offer, offer); });
}

void UIBaseBank::RefreshSpecialOfferExtraIcons(Place slot, SpecialOffer& special_offer, const OfferPtr& offer) {
  const ConfSpecialOffer& conf = *special_offer.conf;
  const Place container = slot.Find("gift_for_payment");
  if (!special_offer.PurchaseIsRelevant(*offer) || conf.bank_extra_icon.empty() || !container) return;

  // The offer's id becomes the name of an object: "@a/b" gives "a_b". The layout may hold it as
  // "a_b_anim" or "a_b", and the first is tried first.
  const std::string name = ReplaceAll(ReplaceAll(conf.strid, "@", ""), "/", "_");
  Place layout = container.Find(name + "_anim");
  if (!layout) layout = container.Find(name);
  // An icon already there is hidden when its offer stops being interactive. The return below then
  // keeps such an offer from getting a new one.
  if (layout) layout.Show(special_offer.IsInteractive());
  if (!special_offer.IsInteractive()) return;
  if (!layout) layout = UIExtensions::InstanceChild(container, conf.bank_extra_icon, name)[name];

  if (auto* animator = GetFirstComponent<Animator>(layout["image"])) animator->Play(UIAppearAnimations::StateOpen);
  if (auto* icon = layout->Get<UISpecialOfferIcon>()) icon->Init(special_offer);
  if (const auto* gift = dynamic_cast<SpecialOfferGiftForPayment*>(&special_offer))
    layout.OnPress(
        [this, gift, layout, offer, slot] { StartRoutine(ShowTooltipForGiftForPayment(gift, layout, offer, slot)); });
}

Task<void> UIBaseBank::ShowTooltipForGiftForPayment(const SpecialOfferGiftForPayment* gift, Ref<SceneObject> target,
                                                    OfferPtr offer, Ref<SceneObject> slot) {
  // The tooltip is made at the first press and reused by later ones. Update finds it by the same
  // name to hide it when offers change.
  if (!FindPart(GIFT_TOOLTIP)) UIExtensions::InstanceChild(Owner(), gift->sale_conf().tooltip_prefab, GIFT_TOOLTIP);
  auto& tooltip = Part(GIFT_TOOLTIP).As<UITooltip>();
  tooltip.Rewards(MergeAvailableItems(gift->GetRewardsFor(*offer)));
  // At the left edge the tooltip leans to the right, so its arrow points down from its left part.
  tooltip.UseArrow(slot->Get<UILeftSlot>() ? UITooltip::TooltipArrow::down_left : UITooltip::TooltipArrow::down);
  tooltip.Show(target.Get());

  auto* const scroll = slot->GetInParents<ScrollView>();
  if (!scroll) co_return;
  // The lock lives in the coroutine until it ends, so it covers the whole scroll that brings the
  // slot into view. A bank that doesn't scroll returns before taking it.
  const InputLock lock;
  co_await UIExtensions::DoScrollTo(scroll, &AsComponent<RectTransform>(*slot), UIExtensions::Axis::Horizontal, 0.3f);
}

}  // namespace game
