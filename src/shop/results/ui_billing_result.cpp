#include "shop/results/ui_billing_result.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "shop/bank/pack_rewards.h"
#include "shop/billing/billing.h"
#include "shop/billing/billing_configuration.h"
#include "shop/offers.h"
#include "shop/offers/kinds/store_packs.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/widgets/sprite_variants.h"

namespace game {

namespace {

constexpr const char* kResultPanels[] = {
    "panel_01",
    "panel_container_02var/panel_container_top/panel_02_anchor",
    "panel_container_02var/panel_container_top/panel_03_anchor",
    "panel_container_02var/panel_container_top/panel_04_anchor",
    "panel_container_02var/panel_container_top/panel_05_anchor",
    "panel_container_02var/panel_container_bottom/panel_02_anchor",
    "panel_container_02var/panel_container_bottom/panel_03_anchor",
    "panel_container_02var/panel_container_bottom/panel_04_anchor",
    "panel_container_02var/panel_container_bottom/panel_05_anchor",
    "panel_container_02var/panel_container_top/panel_06_anchor",
    "panel_container_02var/panel_container_bottom/panel_06_anchor",
};

std::string Explain(const PurchaseRequest& request) {
  if (!request.runtime_info->is_over) return BillingConfiguration::GetResultDescription(request.result);
  return request.transaction_id.empty() ? L::T("Предложение уже закончилось. Деньги не были списаны.")
                                        : L::T("Предложение уже закончилось. Магазин вернёт деньги.");
}

}  // namespace

UIAvatarSpec UIBillingResultPanel::GetAvatarSpec() const {
  return row->look == Look::Veraz ? HappyVeraz() : UIBillingResultBase::GetAvatarSpec();
}

void UIBillingResultPanel::SetupPanel() {
  ChildText("pivot/title/text", ResultTitle());
  GetChild("pivot/panel_container_01").SetActive(!request.IsSuccess());
  ChildText("pivot/panel_container_01/panel_error/text", Explain(request));
  ChildText("pivot/green_btn_anchor/green_btn/image/text", L::T("OK"));
  MakeCloseButton("pivot/green_btn_anchor/green_btn");
  MakeCloseButton("pivot/close_btn");
  SetupAvatar();
  ChildSetActive(GetChild("pivot/icon_01"), request.IsSuccess());
  ChildSetActive(GetChild("pivot/icon_02"), request.IsSuccess());
  if (request.IsSuccess()) ShowWhatWasBought();
}

// Packs and heaps of coins look as they do in the bank. The layout has the pictures of the packs, and then the others.
void UIBillingResultPanel::ShowWhatWasBought() {
  static constexpr std::int32_t kPacks = 6;
  const Offer& bought = *request.offer;
  const bool is_pack = bought.group == EnumBillingGoodsGroup::BankPacks;
  auto* const pictures = GetChild("pivot/icon_01").Get<SpriteVariants>();
  if (!pictures || !(is_pack || bought.group == EnumBillingGoodsGroup::BankCoinsOffers)) return;
  const OfferList alike =
      G::self->billing->offers->Select([&](const Offer& offer) { return offer.group == bought.group; }, 0);
  pictures->SetVariant(StorePacks::IndexOf(alike, &bought) + (is_pack ? 0 : kPacks));
}

void UIBillingResultDefault::Start() {
  SetupPanel();
  PackRewards::FillPackRewards(GetChild("pivot"), rewards, kResultPanels);
  SceneObject& first = GetChild("pivot/panel_01");
  first.SetActive(request.IsSuccess() && !rewards.empty());
  GetChild("pivot/panel_container_02var").SetActive(request.IsSuccess() && rewards.size() > 1);
  if (double_coins_active && !rewards.empty() && IsMoney(rewards.front().proto_id)) ShowDoubleCoinsMark(first);
  if (row->look == Look::Christmas) ShowChristmasIcon();
}

void UIBillingResultDefault::ShowDoubleCoinsMark(SceneObject& panel) {
  SceneObject* const mark = game::FindChild(panel, "action_double_coins");
  if (!mark) return;
  if (SceneObject* image = game::FindChild(panel, "image")) image->SetActive(false);
  mark->SetActive(true);
}

void UIBillingResultDefault::ShowChristmasIcon() {
  GetChild("pivot/icon_01").SetActive(false);
  ChildSetActive(GetChild("pivot/icon_02"), false);
  GetChild("pivot/icon_03").SetActive(true);
  ChildSetActive(GetChild("pivot/icon_03"), request.IsSuccess());
}

void UIBillingResultOnlyCoinsBase::Start() {
  SetupPanel();
  GetChild("pivot/panel_03").SetActive(request.IsSuccess() && !rewards.empty());
  if (!rewards.empty()) ChildText("pivot/panel_03/text", UIRewardUtils::GetRewardName(rewards.front(), false));
  GetChild("pivot/panel_01").SetActive(false);
  GetChild("pivot/panel_container_02var").SetActive(false);

  const auto is_golden_box = [](const auto& offer_rewards) {  // it is over by now
    const SpecialOffer* const offer = G::self->special_offers->FindBegun(offer_rewards.first);
    return offer && offer->conf->group == EnumSpecialOfferGroup::GoldenBox;
  };
  if (std::ranges::none_of(request.special_offer_rewards, is_golden_box)) return;
  GetChild("pivot/icon_01").SetActive(false);
  GetChild("pivot/icon_02").SetActive(true);
}

}  // namespace game
