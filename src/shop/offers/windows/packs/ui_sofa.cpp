#include "shop/offers/windows/packs/ui_sofa.h"

#include "common/l.h"
#include "core/text/format.h"
#include "shop/offers/kinds/pack_sale.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/timer_view.h"
#include "ui/widgets/ui_tooltip.h"

namespace game {

namespace {

const std::string kSofaRoot = "sofa_offer_anchor/sofa_offer_anim/";
constexpr const char* kBonusIcons[] = {"bonus_icon", "bonus_icon_02", "bonus_icon_03"};

}  // namespace

void UISofaBase::FillTexts() {
  const auto& conf = OfferAs<SpecialOfferSofa>().sale_conf();
  MakeCloseButton(OnTopPanel("close_btn"));
  ChildText(OnTopPanel("title_text"), conf.title());
  ChildText(kSofaRoot + "top_message_text", conf.sub_title());
}

void UISofaBase::FillPlates() {
  const std::vector<SceneObject*> places =
      FillPlaces(GetChild(kSofaRoot + "plate_group"), "plate_0{0}_anchor", packs.size());
  for (std::size_t i = 0; i < places.size(); ++i) {
    SceneObject& plate = game::GetChild(*places[i], "plate_anim");
    FillRewards(plate, packs[i]->rewards);
    SetupBuyButton(game::GetChild(plate, "btn"), *packs[i], [this, pack = packs[i]] { Buy(pack); });
  }
}

void UISofaBase::FillBooster(SceneObject& icon, const ItemAmount& booster) {
  UIExtensions::SetImage(icon, UIRewardUtils::GetIcon(booster, true), UIExtensions::SpriteFit::PreserveHeight);
  const bool points_up = icons > TOP_TOOLTIP_REWARD;
  const std::size_t text = icons++;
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
  FillPlates();
}

void UISofa::FillRewards(SceneObject& plate, const ItemList& rewards) {
  const auto [coins, boosters] = SeparateBoosterItems(rewards);
  UIExtensions::ChildText(plate, "coin_panel_anchor/panel/text", UIExtensions::FmtCoins(coins));
  std::size_t shown = 0;
  for (const char* name : kBonusIcons) {
    SceneObject* const bonus = game::FindChild(plate, name);
    if (!bonus) continue;
    bonus->SetActive(shown < boosters.size());
    if (shown == boosters.size()) continue;
    const ItemAmount& booster = boosters[shown++];
    UIExtensions::ChildText(bonus, UIRewardUtils::GetRewardName(booster, true));
    if (SceneObject* const icon = FindRecursive(*bonus, "booster_icon")) FillBooster(*icon, booster);
  }
}

void UISofaNew::Fill() {
  FillTexts();
  SetupTimer(GetChild(kSofaRoot + "time_message/text"));
  FillPlates();
}

void UISofaNew::FillRewards(SceneObject& plate, const ItemList& rewards) {
  const std::vector<SceneObject*> slots = FillPlaces(game::GetChild(plate, "plate"), "bonus_icon_0{0}", rewards.size());
  for (std::size_t i = 0; i < slots.size(); ++i) {
    UIExtensions::ChildText(*slots[i], "text", UIRewardUtils::GetRewardName(rewards[i], true));
    if (rewards[i].proto_id != Offer::HARD_CURRENCY_ID) FillBooster(game::GetChild(*slots[i], "icon"), rewards[i]);
  }
  UIExtensions::SetText(game::FindChild(plate, "plate/text"), L::T("Получи все бустеры сразу!!"));
  UIExtensions::SetText(game::FindChild(plate, "plate/bonus_mark_01/text_02"), L::T("Лучшая цена!"));
  if (SceneObject* const old_price = game::FindChild(plate, "plate/text_bottom")) old_price->SetActive(false);
}

}  // namespace game
