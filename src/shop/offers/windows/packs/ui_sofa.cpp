#include "shop/offers/windows/packs/ui_sofa.h"

#include <algorithm>

#include "common/l.h"
#include "core/text/format.h"
#include "shop/offers/kinds/pack_sale.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "ui/widgets/ui_tooltip.h"

namespace game {

namespace {

const std::string kSofaRoot = "sofa_offer_anchor/sofa_offer_anim/";

}  // namespace

void UISofaBase::FillTexts() {
  const auto& conf = OfferAs<SpecialOfferSofa>().sale_conf();
  MakeCloseButton(OnTopPanel("close_btn"));
  ChildText(OnTopPanel("title_text"), conf.title());
  ChildText(kSofaRoot + "top_message_text", conf.sub_title());
}

SceneObject& UISofaBase::GetPlate(std::size_t pack) {
  SceneObject& anchor = GetChild(kSofaRoot + Format("plate_group/plate_0{0}_anchor", {pack + 1}));
  anchor.SetActive(true);
  return game::GetChild(anchor, "plate_anim");
}

void UISofaBase::MakeTooltipButton(SceneObject& icon, std::size_t text, bool points_up) {
  const auto& texts = OfferAs<SpecialOfferSofa>().sale_conf().tooltip_texts;
  if (text < texts.size())
    MakeButton(
        icon, [=, this, &icon, &entry = texts[text]] { ShowTooltip(icon, entry.text(), points_up); }, false);
}

void UISofaBase::ShowTooltip(SceneObject& icon, const std::string& text, bool points_up) {
  auto& tooltip = GetChild<UITooltip>("tooltip_sofa");
  tooltip.Text(text);
  tooltip.UseArrow(points_up ? UITooltip::TooltipArrow::up : UITooltip::TooltipArrow::down);
  tooltip.Show(&icon);
  tooltip.AutoHide(TOOLTIP_HIDE_DELAY);
}

void UISofaBase::OnClose() {
  GetChild<UITooltip>("tooltip_sofa").ForceHide();
  UIPackWindow::OnClose();
}

void UISofa::Fill() {
  FillTexts();
  SetupAvatar();
  ChildText(kSofaRoot + "time_message/message_text", OfferAs<SpecialOfferSofa>().sale_conf().timer_text());
  auto& timer = AddComponentOnce<TimerView>(GetChild(kSofaRoot + "time_message/time_counter_text"));
  timer.format = TimerView::Format::IntervalHumanShort;
  timer.Init([offer = special_offer] { return offer->GetOfferTimeLeft(); });
  SetActiveAllChildren(GetChild(kSofaRoot + "plate_group"), false);
  for (std::size_t i = 0; i < std::min(packs.size(), PURCHASE_COUNT); ++i) {
    const OfferPtr& pack = packs[i];
    SceneObject& plate = GetPlate(i);
    UIExtensions::ChildText(plate, "coin_panel_anchor/panel/text",
                            UIRewardUtils::GetRewardName(pack->rewards.at(0), true));
    SceneObject& bonus = game::GetChild(plate, "bonus_icon");
    UIExtensions::ChildText(&bonus, UIRewardUtils::GetRewardName(pack->rewards.at(1), true));
    if (SceneObject* const icon = FindRecursive(bonus, "booster_icon")) {
      UIExtensions::SetImage(*icon, UIRewardUtils::GetIcon(pack->rewards.at(1), true),
                             UIExtensions::SpriteFit::PreserveHeight);
      MakeTooltipButton(*icon, i, false);
    }
    SetupBuyButton(game::GetChild(plate, "btn"), *pack, [this, pack] { Buy(pack); });
  }
}

void UISofaNew::Fill() {
  FillTexts();
  SetupTimer(GetChild(kSofaRoot + "time_message/text"));
  SetActiveAllChildren(GetChild(kSofaRoot + "plate_group"), false);
  for (std::size_t i = 0; i < packs.size(); ++i) {
    SceneObject& plate = GetPlate(i);
    FillRewards(plate, *packs[i]);
    UIExtensions::SetText(game::FindChild(plate, "plate/text"), L::T("Получи все бустеры сразу!!"));
    UIExtensions::SetText(game::FindChild(plate, "plate/bonus_mark_01/text_02"), L::T("Лучшая цена!"));
    if (SceneObject* const old_price = game::FindChild(plate, "plate/text_bottom")) old_price->SetActive(false);
    SetupBuyButton(game::GetChild(plate, "btn"), *packs[i], [this, pack = packs[i]] { Buy(pack); });
  }
}

void UISofaNew::FillRewards(SceneObject& plate, const Offer& pack) {
  for (std::size_t i = 0; i < pack.rewards.size(); ++i) {
    const ItemAmount& reward = pack.rewards[i];
    SceneObject& slot = game::GetChild(plate, Format("plate/bonus_icon_0{0}", {i + 1}));
    UIExtensions::ChildText(slot, "text", UIRewardUtils::GetRewardName(reward, true));
    if (reward.proto_id == Offer::HARD_CURRENCY_ID) continue;
    SceneObject& icon = game::GetChild(slot, "icon");
    UIExtensions::SetImage(icon, UIRewardUtils::GetIcon(reward, true), UIExtensions::SpriteFit::PreserveHeight);
    MakeTooltipButton(icon, icons, icons > TOP_TOOLTIP_REWARD);
    ++icons;
  }
}

}  // namespace game
