/*
 * Fills the sale window of a golden tree, for two kinds of offer that share one layout and one
 * prefab. The base class does all the filling, and the template below it only fetches the title
 * and subtitle from the settings of its offer kind. The pack's goods are split three ways: coins
 * go to a counter, the tree is told of in the message, and whatever remains is drawn as a row of
 * rewards.
 */
#include "shop/offers/windows/packs/ui_golden_tree.h"

#include "common/l.h"
#include "core/text/format.h"
#include "progression/inventory/item_lists.h"
#include "shop/offers/golden_tree_goods.h"
#include "shop/offers/kinds/pack_sale.h"
#include "shop/offers/offer_prices.h"
#include "shop/offers/personal/personal_pack_sales.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/windows/window_class.h"

namespace game {

namespace {

class UIGoldenTree final : public UIGoldenTreeOf<SpecialOfferGoldenTree> {
 public:
  static constexpr const char* NAME = "UIGoldenTree";
};

class UIGoldenTreeForYou final : public UIGoldenTreeOf<SpecialOfferForYouGoldenTree> {
 public:
  static constexpr const char* NAME = "UIGoldenTreeForYou";
};

}  // namespace

void UIGoldenTreeBase::Fill() {
  const OfferPtr& pack = packs.front();
  const Place panel = Part("pivot_anchor/pivot_anim");
  MakeCloseButton("pivot_anchor/pivot_anim/close_btn");
  SetupAvatar();
  panel["title/text"].Write(GetTitle());
  const Place card = panel["card_anchor/card_anim/card"];
  card.Show(!pack->profit().empty());
  card["text_01"].Write(L::T("Бонус!"));
  card["text_02"].Write(pack->profit());
  FillGoods(*pack);
  panel["message_text_container_01/message_text_01"].Write(DescribeRewards());
  ShowOldPrice(panel["text_bottom"], *pack);
  const Place button = panel["green_btn_anchor/green_btn"];
  SetupBuyButton(button, *pack, [this, pack] { Buy(pack); });
  // The word for buying goes in front of the price, unless the button text is that very word and
  // would then stand there twice.
  const std::string price = UIMarketingHelper::GetButtonTextFromOffer(*pack), buy = L::T("Купить");
  if (price != buy) button.WriteInside(buy + " " + price);
}

// The tree has its picture, and the text tells of it.
void UIGoldenTreeBase::FillGoods(const Offer& pack) {
  auto [coins, others] = SeparateBoosterItems(pack.GetGoods());
  // FindIn is asked about one item at a time, so an item that it recognises as a tree on its own
  // leaves the row. This must precede the lines below, which use the size of the list to show the
  // row and to make its places.
  std::erase_if(others, [](const SettledItem& item) { return GoldenTreeGoods::FindIn({item}).has_value(); });
  const Place panel = Part("pivot_anchor/pivot_anim");
  panel["offer_coins"].Show(coins > 0);
  panel["offer_coins/plate/text"].Write(UIExtensions::FmtCoins(coins));
  const Place boosters = panel["message_text_container_01/boosters"];
  boosters.Show(!others.empty());
  PackRewards::Fill(others, FillPlaces(boosters, "reward_{0}", others.size()), {.replace_gold_icon = true});
}

std::string UIGoldenTreeBase::DescribeRewards() const {
  const auto goods = GoldenTreeGoods::FindIn(packs.front()->GetGoods());
  // A pack without a tree leaves the message blank.
  if (!goods) return "";
  // The subtitle is a template whose arguments come in a fixed order: {0} the coins at once, {1}
  // the coins per day, {2} the number of days. Changing the order here changes the meaning of the
  // configured texts.
  return Format(GetSubTitle(),
                {UIExtensions::FmtCoins(goods->coins), UIExtensions::FmtCoins(goods->daily_coins), goods->days});
}

void RegisterGoldenTree() {
  WindowClass::Register<UIGoldenTree>({.prefab = "ui/golden_tree_offer"});
  WindowClass::Register<UIGoldenTreeForYou>({.prefab = "ui/golden_tree_offer"});
}

}  // namespace game
