#include "shop/results/ui_billing_result.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "shop/bank/pack_rewards.h"
#include "shop/billing/billing_configuration.h"
#include "shop/offers.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"

namespace game {

namespace {

constexpr const char* RESULT_PANELS[] = {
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
  Part("pivot/title/text").Write(ResultTitle());
  Part("pivot/panel_container_01").Show(!request.IsSuccess());
  Part("pivot/panel_container_01/panel_error/text").Write(Explain(request));
  Part("pivot/green_btn_anchor/green_btn/image/text").Write(L::T("OK"));
  MakeCloseButton("pivot/green_btn_anchor/green_btn");
  MakeCloseButton("pivot/close_btn");
  SetupAvatar();
  ChildSetActive(Part("pivot/icon_01"), request.IsSuccess());
  ChildSetActive(Part("pivot/icon_02"), request.IsSuccess());
  if (request.IsSuccess()) PackRewards::DrawGoods(Part("pivot/icon_01"), *request.offer);
}

void UIBillingResultDefault::Start() {
  SetupPanel();
  PackRewards::FillPackRewards(Part("pivot"), rewards, RESULT_PANELS);
  const Place first = Part("pivot/panel_01");
  first.Show(request.IsSuccess() && !rewards.empty());
  Part("pivot/panel_container_02var").Show(request.IsSuccess() && rewards.size() > 1);
  if (double_coins_active && !rewards.empty() && IsMoney(rewards.front().proto_id)) ShowDoubleCoinsMark(first);
  if (row->look == Look::Christmas) ShowChristmasIcon();
  if (rewards.size() == 1) MoveIntoTheMiddle();
}

// Coins to which sales have only added more coins are alone in the window.
void UIBillingResultDefault::MoveIntoTheMiddle() {
  for (const char* path : {"pivot/icon_01", "pivot/icon_03", "pivot/panel_01"})
    if (SceneObject* const part = FindPart(path)) UIExtensions::SetX(*part, 0);
}

void UIBillingResultDefault::ShowDoubleCoinsMark(Place panel) {
  const Place mark = panel.Find("action_double_coins");
  if (!mark) return;
  if (const Place image = panel.Find("image")) image.Hide();
  mark.Show();
}

void UIBillingResultDefault::ShowChristmasIcon() {
  Part("pivot/icon_01").Hide();
  ChildSetActive(Part("pivot/icon_02"), false);
  Part("pivot/icon_03").Show();
  ChildSetActive(Part("pivot/icon_03"), request.IsSuccess());
}

void UIBillingResultOnlyCoinsBase::Start() {
  SetupPanel();
  const Place panel = Part("pivot/panel_03");
  PackRewards::Fill(rewards, {panel});
  if (!rewards.empty() && !IsMoney(rewards.front().proto_id))
    Part("pivot/icon_01/picture").Draw(UIRewardUtils::GetIcon(rewards.front(), true), SpriteFit::PreserveHeight);
  Part("pivot/panel_01").Hide();
  Part("pivot/panel_container_02var").Hide();

  const auto is_golden_box = [](const auto& offer_rewards) {  // it is over by now
    const SpecialOffer* const offer = G::self->special_offers->FindBegun(offer_rewards.first);
    return offer && offer->conf->group == EnumSpecialOfferGroup::GoldenBox;
  };
  if (std::ranges::none_of(request.special_offer_rewards, is_golden_box)) return;
  Part("pivot/icon_01").Hide();
  Part("pivot/icon_02").Show();
}

}  // namespace game
