// The choice of the windows that show a purchase.
#include <algorithm>
#include <functional>

#include "common/g.h"
#include "progression/inventory/find_item.h"
#include "progression/inventory/item_lists.h"
#include "progression/record_names.h"
#include "progression/rewards/conditional_rewards.h"
#include "records/events/rewards.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "shop/bank/ui_bank.h"
#include "shop/bank/ui_extended_bank.h"
#include "shop/offers.h"
#include "shop/offers/golden_tree_goods.h"
#include "shop/offers/kinds/special_offer_dress_sale.h"
#include "shop/offers/kinds/store_packs.h"
#include "shop/offers/special_offer_window.h"
#include "shop/results/ui_billing_result_dress_sale.h"
#include "shop/results/ui_billing_result_gvnt_prolong.h"
#include "shop/results/ui_billing_result_sofa.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/windows/failures.h"
#include "world/hud/hud_elements.h"

namespace game {

namespace {

ConfUI ResultWindow(std::string name) {
  ConfUI window;
  window.ui_class = std::move(name);
  return window;
}

// ResultOpening is a result window that is yet to open. It doesn't wait for other windows: one of them may have sold
// the pack, and would sell it again to a player who has seen no result.
struct ResultOpening {
  // Open takes the class or the window that the record names.
  template <class Window = UIBillingResultBase>
  void Open(const ConfUI& window, UI::UIWindowInitializer<Window> extra = {}) const {
    const auto init = [opening = *this, extra](Window& result) {
      result.request = opening.request;
      result.rewards = opening.rewards;
      if (extra) extra(result);
    };
    UI::OpenAsync<Window>(window, {.init = init, .and_then = on_complete, .wait_other_ui = false}).Forget();
  }

  void OpenPlain(const UI::UIWindowInitializer<UIBillingResultBase>& extra = {}) const {
    Open(ResultWindow(request.GetRewards().size() > 1 ? "UIBillingResult" : "UIBillingResultOnlyCoins"), extra);
  }

  PurchaseRequest request;
  SettledItems rewards;
  UI::Action on_complete;
};

bool IsOpenedUIBank() {
  return UI::Exists<UIBaseBank>();
}

void ShowConditionalRewardIfNecessary(const PurchaseRequest& request) {
  if (const auto rewards = G::self->conditional_rewards->TryDequeueBillingPaymentAppliedReward(request.transaction_id))
    UIConditionalReward::Open(*rewards, nullptr);
}

void ShowGift(const ConfUI& window, const ResultOpening& opening) {
  const auto init = [opening](UIAdditionalBillingResult& result) {
    result.request = opening.request;
    result.rewards = opening.rewards;
  };
  UI::OpenAsync<UIAdditionalBillingResult>(window,
                                           {.init = init, .and_then = opening.on_complete, .wait_other_ui = false})
      .Forget();
}

// The counters keep their old numbers until the goods land.
void FrezeCounters(const SettledItems& goods) {
  for (const ItemAmount& item : goods)
    if (IRewardsFlightTarget* target = UIRewardUtils::GetUIFlightTarget(item)) target->OnRewardFlightStart(item);
}

void ShowSofaResult(ResultOpening opening) {
  FrezeCounters(opening.rewards);
  opening.on_complete = [goods = opening.rewards, then = opening.on_complete] {
    if (HasFailed(WindowClass::Of<UIBillingResultSofa>()))  // then nothing has flown
      for (const ItemAmount& item : goods)
        if (IRewardsFlightTarget* target = UIRewardUtils::GetUIFlightTarget(item)) target->OnRewardFlightComplete(item);
    then();
  };
  opening.Open(ResultWindow("UIBillingResultSofa"));
}

Task<void> ShowUIGoldenTicket(ConfUI purchase_window, ResultOpening opening) {
  if (IsOpenedUIBank()) co_await Seconds{0.3f};
  opening.Open(purchase_window);
}

// FollowedByTheRest is for a window that shows only some of the goods: the others come in a plain one after it.
template <class IsShown>
ResultOpening FollowedByTheRest(ResultOpening opening, const IsShown& is_shown) {
  ResultOpening rest = opening;
  std::erase_if(rest.rewards, is_shown);
  if (!rest.rewards.empty()) opening.on_complete = [rest] { rest.OpenPlain(); };
  return opening;
}

void ShowGoldenTreeResult(const ResultOpening& opening) {
  if (!GoldenTreeGoods::FindIn(opening.rewards)) return opening.OpenPlain();
  FollowedByTheRest(opening, [](const ItemAmount& item) {
    return IsMoney(item.proto_id) || G::self->conf->Find<ProtoGoldenTreeCoin>(item.proto_id);
  }).Open(ResultWindow("UIBillingResultGoldenTree"));
}

void ShowGoldenTicketResult(const ConfSpecialOffer& conf, ResultOpening opening) {
  const ProtoTicket* const ticket = StorePacks::FindTicket(opening.rewards);
  if (!ticket) return opening.OpenPlain();
  opening = FollowedByTheRest(opening, [ticket](const ItemAmount& item) { return item.proto_id == ticket->id; });
  if (IsValid(&conf.purchase_window))
    ShowUIGoldenTicket(conf.purchase_window, opening).Forget();
  else
    opening.Open(ResultWindow("UIBillingResultGoldenTicketFireworks21"));
}

void ShowDressSaleResult(const SpecialOfferDressSale& sale, const ResultOpening& opening) {
  if (!FindItem<ProtoDressFestive>(opening.rewards, *G::self->conf)) return opening.OpenPlain();
  ConfUI window = sale.conf->purchase_window;
  if (!IsValid(&window)) window = sale.GetRelevantBillingItemRef(*opening.request.offer).purchase_window;
  const bool has_more = SeparateBoosterItems(opening.rewards).second.size() > 1;  // than the dress and coins
  opening.Open<UIBillingResultDressSaleBase>(
      IsValid(&window) ? window
                       : ResultWindow(has_more ? "UIBillingResultDressSaleWithBoosters" : "UIBillingResultDressSale"),
      [&sale](UIBillingResultDressSaleBase& result) { result.special_offer = &sale; });
}

// ShowConfiguredResult serves the kinds whose record names the window. That of a calendar's currency wouldn't bring
// back the bank, from where the pack was bought, so the plain one takes its place there.
void ShowConfiguredResult(const ConfSpecialOffer& conf, const ResultOpening& opening) {
  const bool knows_the_bank = conf.group != EnumSpecialOfferGroup::AdventBuyCurrency;
  if (!IsValid(&conf.purchase_window) || (IsOpenedUIBank() && !knows_the_bank)) {
    opening.OpenPlain();
  } else if (conf.group == EnumSpecialOfferGroup::GvntProlong) {
    opening.Open<UIBillingResultGvntProlongBase>(conf.purchase_window, [&conf](UIBillingResultGvntProlongBase& result) {
      result.sale_conf = &dynamic_cast<const ConfSpecialOfferGvntProlong&>(conf);
    });
  } else if (conf.group == EnumSpecialOfferGroup::AdventBuyCurrency) {
    const auto init = [rewards = opening.rewards](UIConditionalReward& window) { window.rewards = rewards; };
    UI::OpenAsync<UIConditionalReward>(conf.purchase_window,
                                       {.init = init, .and_then = opening.on_complete, .wait_other_ui = false})
        .Forget();
  } else {
    opening.Open(conf.purchase_window);
  }
}

void ShowOfferResult(SpecialOffer& special_offer, const ResultOpening& opening) {
  using enum EnumSpecialOfferGroup;
  switch (special_offer.conf->group) {
    case BlackFriday:
    case GvntProlong:
    case GiftForPayment:
    case AdventBuyCurrency: return ShowConfiguredResult(*special_offer.conf, opening);
    case GoldenTicket: return ShowGoldenTicketResult(*special_offer.conf, opening);
    case Treasury:
    case BlackFriday21: return opening.Open(ResultWindow("UIBillingResult"));
    case GoldenTree: return ShowGoldenTreeResult(opening);
    case DressSale: return ShowDressSaleResult(dynamic_cast<SpecialOfferDressSale&>(special_offer), opening);
    case GoldXMultiply:
      return opening.OpenPlain([](UIBillingResultBase& result) { result.double_coins_active = true; });
    case Sofa:
      if (!UIHudElements::HomeIsOpen() || opening.rewards.size() > RewardSlots::MOST) return opening.OpenPlain();
      return ShowSofaResult(opening);
    default: return opening.OpenPlain();
  }
}

struct OfferExtra {
  SpecialOffer* offer;
  std::vector<ItemAmount> rewards;  // as they were promised
};

// A dress that came on top is presented in a window of its own, after the receipt.
bool PresentsItsGift(const OfferExtra& extra) {
  const ConfSpecialOffer& conf = *extra.offer->conf;
  return conf.group == EnumSpecialOfferGroup::BlackFridayWithDressGift && IsValid(&conf.purchase_window);
}

// SortedExtras puts offers that present their gift last.
std::vector<OfferExtra> SortedExtras(const PurchaseRequest& request) {
  std::vector<OfferExtra> extras;
  for (const auto& [id, rewards] : request.special_offer_rewards)
    if (SpecialOffer* offer = G::self->special_offers->FindBegun(id)) extras.push_back({offer, rewards});
  std::ranges::stable_partition(extras, std::not_fn(PresentsItsGift));
  return extras;
}

// CountSteps knows that several chains may have come to the same pack. A pack that is bought out of turn counts for the
// first chain that has it, but not for a chain that has begun anew since. It returns the chains that have moved on.
std::vector<SpecialOffer*> CountSteps(const PurchaseRequest& request, const std::vector<OfferExtra>& extras) {
  std::vector<SpecialOffer*> chains;
  for (const OfferExtra& extra : extras)
    if (extra.offer->HasSteps() && extra.offer->IsPaidInThisRun(request.sku)) chains.push_back(extra.offer);
  const auto is_out_of_turn = [&](const SpecialOffer* chain) {
    const OfferPtr next = chain->GetNextPack();
    return !next || next->sku != request.sku;
  };
  if (std::ranges::all_of(chains, is_out_of_turn))
    chains.resize(std::min<std::size_t>(chains.size(), 1));
  else
    std::erase_if(chains, is_out_of_turn);
  for (SpecialOffer* chain : chains) chain->OnSuccessfulPurchase();
  return chains;
}

// ShowStepsInTheirWindows returns false if none of the chains has its window open.
bool ShowStepsInTheirWindows(const std::vector<SpecialOffer*>& chains) {
  std::vector<UISpecialOfferWindow*> windows = UI::FindAll<UISpecialOfferWindow>();
  std::erase_if(windows, [&](const auto* window) { return std::ranges::count(chains, window->special_offer) == 0; });
  for (UISpecialOfferWindow* window : windows) window->OnSuccessfulPurchase();
  return !windows.empty();
}

// MakeReceipt lists everything that was bought, whichever sales it came from, but for a dress that follows.
ResultOpening MakeReceipt(const PurchaseRequest& request, const std::vector<OfferExtra>& extras) {
  ResultOpening receipt{request, MergeItems(request.GetRewards()),
                        [request] { ShowConditionalRewardIfNecessary(request); }};
  if (extras.empty() || !PresentsItsGift(extras.back())) return receipt;
  const OfferExtra& gift = extras.back();
  const auto given = std::ranges::find_if(receipt.rewards, [&](const SettledItem& item) {
    return G::self->conf->Find<ProtoDressFestive>(item.proto_id) &&
           std::ranges::count(gift.rewards, item.proto_id, &ItemAmount::proto_id) > 0;
  });
  if (given == receipt.rewards.end()) return receipt;
  const ResultOpening presentation{request, {*given}, receipt.on_complete};
  receipt.rewards.erase(given);
  receipt.on_complete = [window = gift.offer->conf->purchase_window, presentation] { ShowGift(window, presentation); };
  return receipt;
}

}  // namespace

void UIBillingResultBase::Show(const PurchaseRequest& request) {
  UIBaseBank* bank = UI::Find<UIExtendedBank>(UI::Any);
  if (!bank) bank = UI::Find<UIBank>();
  if (bank && bank->Owner().IsActive()) bank->anims->HideUI();  // behind its notice it is hidden already
  if (!request.IsSuccess()) return ResultOpening{request}.OpenPlain();

  const std::vector<OfferExtra> extras = SortedExtras(request);
  const std::vector<SpecialOffer*> chains = CountSteps(request, extras);
  if (extras.size() == 1 && ShowStepsInTheirWindows(chains)) return;
  ResultOpening receipt = MakeReceipt(request, extras);
  receipt.on_complete = [chains, then = receipt.on_complete] {
    ShowStepsInTheirWindows(chains);  // what other offers have added is on the receipt alone
    then();
  };
  extras.empty() ? receipt.OpenPlain() : ShowOfferResult(*extras.front().offer, receipt);
}

}  // namespace game
