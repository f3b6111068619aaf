// Which windows show a purchase.
#include <algorithm>

#include "common/g.h"
#include "progression/inventory/item_lists.h"
#include "progression/rewards/conditional_rewards.h"
#include "progression/rewards/windows/ui_conditional_reward.h"
#include "shop/bank/ui_bank.h"
#include "shop/bank/ui_extended_bank.h"
#include "shop/offers.h"
#include "shop/offers/kinds/special_offer_dress_sale.h"
#include "shop/offers/windows/sales/ui_black_friday_21.h"
#include "shop/offers/windows/treasury/ui_treasury_base.h"
#include "shop/results/ui_billing_result_dress_sale.h"
#include "shop/results/ui_billing_result_gvnt_prolong.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/rewards_flight_target.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "world/hud/ui_idle_hud.h"

namespace game {

namespace {

using ShownItems = std::optional<ItemList>;

// A result window that is yet to open.
struct ResultOpening {
  // Of the class or the window that the record names.
  template <class Window = UIBillingResultBase>
  void Open(const ConfUI& window, UI::UIWindowInitializer<Window> extra = {}) const {
    const auto init = [opening = *this, extra](Window& result) {
      result.request = opening.request;
      result.rewards = opening.rewards;
      if (extra) extra(result);
    };
    UI::OpenAsync(window, UI::Untyped<Window>(init), {}, on_complete, true).Forget();
  }

  PurchaseRequest request;
  ShownItems rewards;
  UI::Action on_complete;
};

ConfUI ResultWindow(std::string name) {
  ConfUI window;
  window.ui_class = std::move(name);
  return window;
}

bool NamesWindow(const ConfUI& window) {
  return !window.ui_class.empty();
}

ConfUI PlainResultWindow(const PurchaseRequest& request) {
  return ResultWindow(request.GetRewards().size() > 1 ? "UIBillingResult" : "UIBillingResultOnlyCoins");
}

bool IsOpenedUIBank() {
  return UI::Exists<UIBaseBank>();
}

void ShowPurchaseReward(const PurchaseRequest& request, ShownItems rewards, UI::Action on_complete) {
  ResultOpening{request, std::move(rewards), std::move(on_complete)}.Open(PlainResultWindow(request));
}

void ShowConditionalRewardIfNecessary(const PurchaseRequest& request) {
  if (const auto rewards = G::self->conditional_rewards->TryDequeueBillingPaymentAppliedReward(request.transaction_id))
    UIConditionalReward::Open(*rewards, nullptr);
}

void ShowPurchasewithAdditionalSOReward(const PurchaseRequest& request, const SpecialOffer& special_offer,
                                        const ItemList& rewards, const UI::Action& on_complete) {
  const ConfSpecialOffer& conf = *special_offer.conf;
  if (conf.group != EnumSpecialOfferGroup::BlackFridayWithDressGift || !NamesWindow(conf.purchase_window)) return;
  const auto init = [request, rewards](UIAdditionalBillingResult& window) {
    window.request = request;
    window.rewards = rewards;
  };
  UI::OpenAsync(conf.purchase_window, UI::Untyped<UIAdditionalBillingResult>(init), {}, on_complete, false).Forget();
}

// The counters keep their old numbers until the goods land.
void FrezeCounters(const PurchaseRequest& request) {
  for (const ItemAmount& item : request.GetRewards())
    if (IRewardsFlightTarget* target = UIRewardUtils::GetUIFlightTarget(item)) target->OnRewardFlightStart(item);
}

Task<void> ShowUIGoldenTicket(ConfUI purchase_window, ResultOpening opening) {
  if (IsOpenedUIBank()) co_await Seconds{0.3f};
  opening.Open(purchase_window);
}

void ShowGoldenTicketResult(const ConfSpecialOffer& conf, const ResultOpening& opening) {
  if (NamesWindow(conf.purchase_window))
    ShowUIGoldenTicket(conf.purchase_window, opening).Forget();
  else
    opening.Open(ResultWindow("UIBillingResultGoldenTicketFireworks21"));
}

void ShowDressSaleResult(const SpecialOfferDressSale& sale, const ResultOpening& opening) {
  ConfUI window = sale.conf->purchase_window;
  if (const auto* pack = sale.GetRelevantBillingItemRef(*opening.request.offer); pack && !NamesWindow(window))
    window = pack->purchase_window;
  opening.Open<UIBillingResultDressSaleBase>(
      NamesWindow(window) ? window : ResultWindow("UIBillingResultDressSale"),
      [&sale](UIBillingResultDressSaleBase& result) { result.special_offer = &sale; });
}

// Of those kinds whose record names the window.
bool ShowConfiguredResult(const ConfSpecialOffer& conf, const ResultOpening& opening) {
  if (!NamesWindow(conf.purchase_window)) return false;
  if (conf.group == EnumSpecialOfferGroup::GvntProlong) {
    opening.Open<UIBillingResultGvntProlongBase>(conf.purchase_window, [&conf](UIBillingResultGvntProlongBase& result) {
      result.sale_conf = &dynamic_cast<const ConfSpecialOfferGvntProlong&>(conf);
    });
  } else if (conf.group == EnumSpecialOfferGroup::AdventBuyCurrency) {
    const auto init = [rewards = *opening.rewards](UIConditionalReward& window) { window.rewards = rewards; };
    UI::OpenAsync(conf.purchase_window, UI::Untyped<UIConditionalReward>(init), {}, opening.on_complete, true).Forget();
  } else {
    opening.Open(conf.purchase_window);
  }
  return true;
}

// An open window of the offer shows the purchase itself.
template <class OfferWindow>
void ShowInOfferWindow(const ResultOpening& opening) {
  if (auto* window = UI::Find<OfferWindow>())
    window->OnSuccessfulPurchase();
  else
    ResultOpening{opening.request, std::nullopt, opening.on_complete}.Open(ResultWindow("UIBillingResult"));
}

// False when the offer has no window for it.
bool ShowPurchasewithMainSOReward(const PurchaseRequest& request, SpecialOffer& special_offer, const ItemList& reward,
                                  const UI::Action& on_complete) {
  ItemList total_reward = request.offer->rewards;
  total_reward.insert(total_reward.end(), reward.begin(), reward.end());
  const ResultOpening opening{request, MergeItems(total_reward), on_complete};

  using enum EnumSpecialOfferGroup;
  const EnumSpecialOfferGroup group = special_offer.conf->group;
  switch (group == Sofa && !UI::Find<UIIdleHud>() ? None : group) {
    case BlackFriday:
    case GvntProlong:
    case GiftForPayment:
    case AdventBuyCurrency: return ShowConfiguredResult(*special_offer.conf, opening);
    case GoldenTicket: ShowGoldenTicketResult(*special_offer.conf, opening); break;
    case Treasury: ShowInOfferWindow<UITreasuryBase>(opening); break;
    case BlackFriday21: ShowInOfferWindow<UIBlackFriday21>(opening); break;
    case GoldenTree: opening.Open(ResultWindow("UIBillingResultGoldenTree")); break;
    case DressSale: ShowDressSaleResult(dynamic_cast<SpecialOfferDressSale&>(special_offer), opening); break;
    case ProtractedFail: opening.Open(PlainResultWindow(request)); break;
    case GoldXMultiply:
      ResultOpening{request, reward, on_complete}.Open<UIBillingResultBase>(
          PlainResultWindow(request), [](UIBillingResultBase& result) { result.double_coins_active = true; });
      break;
    case Sofa:
      FrezeCounters(request);
      opening.Open(ResultWindow("UIBillingResultSofa"));
      break;
    case BlackFridayWithDressGift:
      ShowPurchaseReward(request, request.offer->rewards, [=, &special_offer] {
        ShowPurchasewithAdditionalSOReward(request, special_offer, reward, on_complete);
      });
      break;
    default: ShowPurchaseReward(request, std::nullopt, on_complete);
  }
  return true;
}

struct OfferExtra {
  SpecialOffer* offer;
  ItemList rewards;
};

// Gifts of dresses come last.
std::vector<OfferExtra> SortedExtras(const PurchaseRequest& request) {
  std::vector<OfferExtra> extras;
  for (const auto& [id, rewards] : request.special_offer_rewards)
    if (SpecialOffer* offer = G::self->special_offers->FindBegun(id)) extras.push_back({offer, rewards});
  std::ranges::stable_partition(extras, [](const OfferExtra& extra) {
    return extra.offer->conf->group != EnumSpecialOfferGroup::BlackFridayWithDressGift;
  });
  return extras;
}

// Several chains may have come to the same pack. One that is bought out of turn counts for the first that has it, but
// not for a chain that has begun anew since.
void CountSteps(const PurchaseRequest& request, std::vector<OfferExtra> extras) {
  std::erase_if(extras, [&](const OfferExtra& extra) { return !extra.offer->IsPaidInThisRun(request.sku); });
  if (extras.empty()) return;
  const auto is_next = [&](const OfferExtra& extra) {
    const OfferPtr next = extra.offer->GetBillingOffer();
    return next && next->sku == request.sku;
  };
  if (std::ranges::none_of(extras, is_next)) return extras.front().offer->OnSuccessfulPurchase();
  for (const OfferExtra& extra : extras)
    if (is_next(extra)) extra.offer->OnSuccessfulPurchase();
}

}  // namespace

void UIBillingResultBase::Show(const PurchaseRequest& request) {
  UIBaseBank* bank = UI::Find<UIExtendedBank>(UI::Any);
  if (!bank) bank = UI::Find<UIBank>();
  if (bank && bank->Owner().IsActive()) bank->anims->HideUI();  // behind its notice it is hidden already
  if (!request.IsSuccess()) return ShowPurchaseReward(request, std::nullopt, nullptr);

  const std::vector<OfferExtra> extras = SortedExtras(request);
  UI::Action on_complete = [request] { ShowConditionalRewardIfNecessary(request); };
  if (extras.empty()) return ShowPurchaseReward(request, std::nullopt, on_complete);
  CountSteps(request, extras);
  if (extras.size() > 1)
    on_complete = [request, second = extras[1], then = on_complete] {
      ShowPurchasewithAdditionalSOReward(request, *second.offer, second.rewards, then);
    };
  const bool is_shown =
      ShowPurchasewithMainSOReward(request, *extras.front().offer, extras.front().rewards, on_complete);
  if (!is_shown && bank)
    ShowPurchaseReward(request, std::nullopt, on_complete);  // nothing else would close the hidden bank
}

}  // namespace game
