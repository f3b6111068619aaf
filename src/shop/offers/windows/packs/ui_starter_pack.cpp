/*
 * Fills two windows that sell packs.front(), the one pack they read, so the list must not be empty
 * when Fill runs. Both start with FillPanel for the close button, title, coins and avatar, then
 * put the items from GetGoods into numbered places and hang the purchase on the green button.
 * UIStarterPack has three fixed places, while UIStarterPackExt takes its title path and its set of
 * panels from row, which must be set before Fill.
 */
#include "shop/offers/windows/packs/ui_starter_pack.h"

#include "common/l.h"
#include "core/text/format.h"
#include "progression/inventory/item_lists.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"

namespace game {

namespace {

constexpr float INPUT_BLOCK_TIME = 0.6f;

constexpr const char* SIX_PANELS[] = {"panels_top/panel_01",    "panels_top/panel_02",    "panels_top/panel_03",
                                      "panels_bottom/panel_04", "panels_bottom/panel_05", "panels_bottom/panel_06"};

// Each panel here sits in an anchor of its own, which FillRewards switches together with it. The
// numbers in the names are not positions: the fifth path ends in panel_04 just as the fourth does,
// so the list can't be built by counting.
constexpr const char* EIGHT_PANELS[] = {
    "panels_top/panel_01_anchor/panel_01",    "panels_top/panel_02_anchor/panel_02",
    "panels_top/panel_03_anchor/panel_03",    "panels_top/panel_04_anchor/panel_04",
    "panels_bottom/panel_04_anchor/panel_04", "panels_bottom/panel_05_anchor/panel_05",
    "panels_bottom/panel_06_anchor/panel_06", "panels_bottom/panel_07_anchor/panel_07"};

void ShowIcon(Place image, const ItemAmount& reward) {
  image.Draw(UIRewardUtils::GetIcon(reward, true), SpriteFit::PreserveHeight);
}

}  // namespace

Place UIBaseStarterPack::PanelPart(std::string_view path) {
  return Part("pivot_anchor/pivot_anim/" + std::string(path));
}

void UIBaseStarterPack::FillPanel(std::string_view title_path) {
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = INPUT_BLOCK_TIME;
  MakeCloseButton("pivot_anchor/pivot_anim/close_btn");
  PanelPart(title_path).Write(L::T("Особое предложение!"));
  const std::int64_t coins = packs.front()->GetCoins();
  PanelPart("offer_coins").Show(coins > 0);
  PanelPart("offer_coins/plate/text").Write(UIExtensions::FmtCoins(coins));
  // The avatar is optional: a layout without this part is left as it is.
  if (FindPart("texture_render")) SetupAvatar();
}

SettledItems UIBaseStarterPack::GetGoods() const {
  return SeparateBoosterItems(packs.front()->GetGoods()).second;
}

void UIBaseStarterPack::OnClickBuyPack() {
  ReportClick();
  BuyPack();
}

void UIStarterPack::Fill() {
  FillPanel("title/text");
  const Offer& pack = *packs.front();
  ShowDiscount(PanelPart("card_anchor/card_anim/card"), pack);
  const Place boosters = PanelPart("offer_boosters");
  const SettledItems goods = GetGoods();
  boosters.Show(!goods.empty());
  // The names count from 1, hence goods[i - 1]. With two goods, places 1 and 2 are filled and 3 is
  // hidden; a fourth good would have no place and isn't shown.
  for (std::size_t i = 1; i <= 3; ++i) {
    const Place text = boosters[Format("text_0{0}", {i})];
    const Place icon = boosters[Format("placeholder_70x70_0{0}", {i})];
    const bool is_shown = i <= goods.size();
    text.Show(is_shown);
    icon.Show(is_shown);
    if (!is_shown) continue;
    text.Write(UIExtensions::FmtAmount(goods[i - 1]));
    ShowIcon(icon, goods[i - 1]);
  }
  SetupBuyButton(PanelPart("green_btn_anchor/green_btn"), pack, [this] { BuyPack(); });
}

void UIStarterPackExt::Fill() {
  FillPanel(row->title);
  FillCard();
  FillRewards();
  SetupBuyButton(PanelPart("green_btn_anchor/green_btn"), *packs.front(), [this] { OnClickBuyPack(); });
  SetupTimer(PanelPart("text_top"), L::T("Осталось времени: {0}"));
  ShowOldPrice(PanelPart("text_bottom"), *packs.front());
  if (row->look != Look::CheckUp) ShowPresent();
}

PackRewards::Paths UIStarterPackExt::GetNamesPaths() const {
  return row->look == Look::CheckUp ? PackRewards::Paths(EIGHT_PANELS) : PackRewards::Paths(SIX_PANELS);
}

void UIStarterPackExt::FillCard() {
  const Place card = PanelPart("card_anchor/card_anim/card");
  const std::string profit = packs.front()->profit();
  // A profit text of the pack takes the card for itself; the discount is shown only when that text
  // is empty.
  if (profit.empty()) return ShowDiscount(card, *packs.front());
  card["text_01"].Write(L::T("Бонус!"));
  card["text_02"].Write(profit);
}

// Places without a reward leave no empty frame.
void UIStarterPackExt::FillRewards() {
  const SettledItems goods = GetGoods();
  const Place boosters = PanelPart("boosters");
  boosters.Show(!goods.empty());
  std::size_t i = 0;
  for (const char* path : GetNamesPaths()) {
    const Place panel = boosters[path];
    // i grows here once for each path, so the first panel takes goods[0]. With four goods and six
    // panels the last two are hidden.
    const bool is_shown = ++i <= goods.size();
    panel.Show(is_shown);
    if (row->look == Look::CheckUp) panel->Parent()->SetActive(is_shown);
    if (!is_shown) continue;
    panel["text"].Write(UIRewardUtils::GetRewardName(goods[i - 1], true));
    // The placeholder is numbered by position, not by the panel's name: the fifth one is
    // placeholder_70x70_05 even inside a panel_04.
    ShowIcon(panel[Format("placeholder_70x70_0{0}", {i})], goods[i - 1]);
  }
}

void UIStarterPackExt::ShowPresent() {
  PanelPart("present_icon_01").Show(row->look == Look::FirstPresent);
  PanelPart("present_icon_02").Show(row->look == Look::SecondPresent);
}

}  // namespace game
