#include "shop/offers/windows/packs/ui_starter_pack.h"

#include "common/l.h"
#include "core/text/format.h"
#include "shop/offers/offer_prices.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"

namespace game {

namespace {

constexpr float kInputBlockTime = 0.6f;

constexpr const char* kSixPanels[] = {"panels_top/panel_01",    "panels_top/panel_02",    "panels_top/panel_03",
                                      "panels_bottom/panel_04", "panels_bottom/panel_05", "panels_bottom/panel_06"};

constexpr const char* kEightPanels[] = {
    "panels_top/panel_01_anchor/panel_01",    "panels_top/panel_02_anchor/panel_02",
    "panels_top/panel_03_anchor/panel_03",    "panels_top/panel_04_anchor/panel_04",
    "panels_bottom/panel_04_anchor/panel_04", "panels_bottom/panel_05_anchor/panel_05",
    "panels_bottom/panel_06_anchor/panel_06", "panels_bottom/panel_07_anchor/panel_07"};

void ShowIcon(SceneObject& image, const ItemAmount& reward) {
  UIExtensions::SetImage(image, UIRewardUtils::GetIcon(reward, true), UIExtensions::SpriteFit::PreserveHeight);
}

}  // namespace

SceneObject& UIBaseStarterPack::Part(std::string_view path) {
  return GetChild("pivot_anchor/pivot_anim/" + std::string(path));
}

void UIBaseStarterPack::FillPanel(std::string_view title_path) {
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = kInputBlockTime;
  MakeCloseButton("pivot_anchor/pivot_anim/close_btn");
  UIExtensions::SetText(&Part(title_path), L::T("Особое предложение!"));
  UIExtensions::SetText(&Part("offer_coins/plate/text"),
                        UIExtensions::FmtCoins(packs.front()->GetHardCurrencyAmount()));
  if (FindChild("texture_render")) SetupAvatar();
}

void UIBaseStarterPack::OnClickBuyPack() {
  ReportClick();
  BuyPack();
}

// The coins, which are the first reward, stand apart.
void UIStarterPack::Fill() {
  FillPanel("title/text");
  const Offer& pack = *packs.front();
  ShowDiscount(Part("card_anchor/card_anim/card"), pack);
  SceneObject& boosters = Part("offer_boosters");
  for (std::size_t i = 1; i <= 3; ++i) {
    SceneObject& text = game::GetChild(boosters, Format("text_0{0}", {i}));
    SceneObject& icon = game::GetChild(boosters, Format("placeholder_70x70_0{0}", {i}));
    const bool is_shown = pack.rewards.size() > i;
    text.SetActive(is_shown);
    icon.SetActive(is_shown);
    if (!is_shown) continue;
    UIExtensions::SetText(&text, UIExtensions::FmtAmount(pack.rewards[i]));
    ShowIcon(icon, pack.rewards[i]);
  }
  SetupBuyButton(Part("green_btn_anchor/green_btn"), pack, [this] { BuyPack(); });
}

void UIStarterPackExt::Fill() {
  FillPanel(row->title);
  FillCard();
  FillRewards();
  SetupBuyButton(Part("green_btn_anchor/green_btn"), *packs.front(), [this] { OnClickBuyPack(); });
  SetupTimer(Part("text_top"), L::T("Осталось времени: {0}"));
  UIExtensions::SetText(&Part("text_bottom"), UIMarketingHelper::ResolveOldPrice(*packs.front()));
  if (row->look != Look::CheckUp) ShowPresent();
}

PackRewards::Paths UIStarterPackExt::GetNamesPaths() const {
  return row->look == Look::CheckUp ? PackRewards::Paths(kEightPanels) : PackRewards::Paths(kSixPanels);
}

void UIStarterPackExt::FillCard() {
  SceneObject& card = Part("card_anchor/card_anim/card");
  const std::string profit = packs.front()->profit();
  if (profit.empty()) return ShowDiscount(card, *packs.front());
  UIExtensions::ChildText(card, "text_01", L::T("Бонус!"));
  UIExtensions::ChildText(card, "text_02", profit);
}

// Places without a reward leave no empty frame.
void UIStarterPackExt::FillRewards() {
  const ItemList& rewards = packs.front()->rewards;
  SceneObject& boosters = Part("boosters");
  std::size_t i = 0;
  for (const char* path : GetNamesPaths()) {
    SceneObject& panel = game::GetChild(boosters, path);
    const bool is_shown = rewards.size() > ++i;
    panel.SetActive(is_shown);
    if (row->look == Look::CheckUp) panel.Parent()->SetActive(is_shown);
    if (!is_shown) continue;
    UIExtensions::ChildText(panel, "text", UIRewardUtils::GetRewardName(rewards[i], true));
    ShowIcon(game::GetChild(panel, Format("placeholder_70x70_0{0}", {i})), rewards[i]);
  }
}

void UIStarterPackExt::ShowPresent() {
  Part("present_icon_01").SetActive(row->look == Look::FirstPresent);
  Part("present_icon_02").SetActive(row->look == Look::SecondPresent);
}

}  // namespace game
