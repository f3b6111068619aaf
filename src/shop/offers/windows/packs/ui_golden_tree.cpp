#include "shop/offers/windows/packs/ui_golden_tree.h"

#include "common/l.h"
#include "core/text/format.h"
#include "shop/offers/golden_tree_goods.h"
#include "shop/offers/kinds/pack_sale.h"
#include "shop/offers/offer_prices.h"
#include "shop/offers/personal/personal_pack_sales.h"
#include "ui/ui_extensions.h"
#include "ui/windows/window_class.h"

namespace game {

namespace {

class UIGoldenTree final : public UIGoldenTreeOf<SpecialOfferGoldenTree> {
 public:
  static constexpr const char* kName = "UIGoldenTree";
};

class UIGoldenTreeForYou final : public UIGoldenTreeOf<SpecialOfferForYouGoldenTree> {
 public:
  static constexpr const char* kName = "UIGoldenTreeForYou";
};

}  // namespace

void UIGoldenTreeBase::Fill() {
  const OfferPtr& pack = packs.front();
  SceneObject& panel = GetChild("pivot_anchor/pivot_anim");
  MakeCloseButton("pivot_anchor/pivot_anim/close_btn");
  SetupAvatar();
  UIExtensions::ChildText(panel, "title/text", GetTitle());
  UIExtensions::ChildText(panel, "card_anchor/card_anim/card/text_01", L::T("Бонус!"));
  UIExtensions::ChildText(panel, "card_anchor/card_anim/card/text_02", pack->profit());
  UIExtensions::ChildText(panel, "offer_coins/plate/text", UIExtensions::FmtCoins(pack->GetHardCurrencyAmount()));
  UIExtensions::ChildText(panel, "message_text_container_01/message_text_01", DescribeRewards());
  UIExtensions::ChildText(panel, "text_bottom", UIMarketingHelper::ResolveOldPrice(*pack));
  SceneObject& button = game::GetChild(panel, "green_btn_anchor/green_btn");
  SetupBuyButton(button, *pack, [this, pack] { Buy(pack); });
  const std::string price = UIMarketingHelper::GetButtonTextFromOffer(*pack), buy = L::T("Купить");
  if (price != buy) UIExtensions::ChildText(&button, buy + " " + price);
}

std::string UIGoldenTreeBase::DescribeRewards() const {
  const auto goods = GoldenTreeGoods::FindIn(packs.front()->rewards);
  if (!goods) return "";
  return Format(GetSubTitle(),
                {UIExtensions::FmtCoins(goods->coins), UIExtensions::FmtCoins(goods->daily_coins), goods->days});
}

void RegisterGoldenTree() {
  WindowClass::Register<UIGoldenTree>({.prefab = "ui/golden_tree_offer"});
  WindowClass::Register<UIGoldenTreeForYou>({.prefab = "ui/golden_tree_offer"});
}

}  // namespace game
