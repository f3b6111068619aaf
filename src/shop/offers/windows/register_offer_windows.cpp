#include "shop/offers/windows/register_offer_windows.h"

#include "shop/bank/ui_sale_info.h"
#include "shop/offers/update/ui_update_offer.h"
#include "shop/offers/windows/dress/ui_dress_sale.h"
#include "shop/offers/windows/events/ui_advent_buy_currency.h"
#include "shop/offers/windows/events/ui_gvnt_prolong.h"
#include "shop/offers/windows/events/ui_gvnt_x_multiply.h"
#include "shop/offers/windows/events/ui_x_multiply.h"
#include "shop/offers/windows/packs/ui_golden_box.h"
#include "shop/offers/windows/packs/ui_golden_box_claim.h"
#include "shop/offers/windows/packs/ui_golden_tree.h"
#include "shop/offers/windows/packs/ui_golden_tree_daily.h"
#include "shop/offers/windows/packs/ui_sofa.h"
#include "shop/offers/windows/packs/ui_starter_pack.h"
#include "shop/offers/windows/packs/ui_starter_two.h"
#include "shop/offers/windows/personal/ui_decreasing_bonus.h"
#include "shop/offers/windows/personal/ui_gifts_for_pay.h"
#include "shop/offers/windows/personal/ui_three_steps.h"
#include "shop/offers/windows/sales/ui_black_friday_21.h"
#include "shop/offers/windows/sales/ui_gift_for_payment.h"
#include "shop/offers/windows/sales/ui_sale.h"
#include "shop/offers/windows/sales/ui_starfall.h"
#include "shop/results/ui_billing_result_base.h"
#include "ui/rewards/ui_gift_box.h"
#include "ui/windows/needs_opener.h"

namespace game {

namespace {

void RegisterPackWindows() {
  WindowClass::Register<UIStarterPack>();
  using enum UIStarterPackExt::Look;
  WindowClass::Register<UIStarterPackExt>("UIStarterPack2", {FirstPresent});
  WindowClass::Register<UIStarterPackExt>("UIStarterPack3", {SecondPresent});
  WindowClass::Register<UIStarterPackExt>("UIDolphinCheckUp", {CheckUp});
  WindowClass::Register<UIStarterPackExt>("UIHalloweenDolphinCheckUp", {CheckUp, "title/plate/text"});
  RegisterStarterTwo();
  WindowClass::Register<UISofa>();
  WindowClass::Register<UISofaNew>();
  RegisterGoldenTree();
  WindowClass::Register<UIGoldenTreeDaily>();
  WindowClass::Register<UIGoldenBox>("UIGoldenBox", {});
  WindowClass::Register<UIGoldenBox>("UIGoldenBoxForYou", {});
  WindowClass::Register<UIGoldenBox>("UIGoldenBoxFull", {.is_full = true});
  WindowClass::Register<UIGoldenBox>("UIGoldenBoxForYouFull", {.is_full = true});
  WindowClass::Register<UIGoldenBoxClaim>("UIGoldenBoxClaim");
  WindowClass::Register<UIGoldenBoxClaim>("UIGoldenBoxForYouClaim");
}

void RegisterPersonalWindows() {
  WindowClass::Register<UIGiftsForPay>();
  WindowClass::Register<UISuperWhale>();
  WindowClass::Register<UIThreeSteps>();
  WindowClass::Register<UIGiftBox>("UI3StepReward");
  WindowClass::Register<UIDecreasingBonus>();
}

void RegisterSaleWindows() {
  RegisterDressSale();
  WindowClass::Register<UIBlackFriday>();
  WindowClass::Register<UIChristmasSale>();
  WindowClass::Register<UIBlackFridayWithGiftDress>();
  WindowClass::Register<UIBlackFriday21>();
  WindowClass::Register<UIBlackFriday21Announce>();
  WindowClass::Register<UIGiftForPayment>();
  WindowClass::Register<UIStarfall>();
  WindowClass::Register<UIProtractedFailConfirmation>();
  WindowClass::Register<UIUpdateOffer>();
}

void RegisterEventWindows() {
  using More = UIGvntXMultiply;
  const std::string panel = "object_pivot/object_anim";
  WindowClass::Register<More>("UIGvntXMultiplyGrowingPlants",
                              {.root = "flower_fest_welcome_pivot/flower_fest_welcome_anim"});
  WindowClass::Register<More>("UIGvntXMultiplyCollectingCurrency", {.root = "pivot/anim"});
  WindowClass::Register<More>("UIGvntXMultiplyMerge", {.root = panel, .bonus = More::Bonus::Named});
  WindowClass::Register<More>("UIGvntXMultiplyMergeWithLocation",
                              {.root = panel, .bonus = More::Bonus::Named, .play = More::Play::Location});
  WindowClass::Register<More>("UIGvntXMultiplyMahjong",
                              {.root = panel, .bonus = More::Bonus::Plain, .play = More::Play::NextLevel});
  WindowClass::Register<UIBattlePassXMultiplyAnnounce>("UIBattlePassSports2021MultiplyAnnounce");
  WindowClass::Register<UIBattlePassXMultiplyAnnounce>("UIBattlePassCircus21MultiplyAnnounce");
  WindowClass::Register<UIGoldXMultiply>();
  WindowClass::Register<UIGvntProlong>("UIGvntProlongWithDecor", {UIGvntProlong::Left::Decor});
  WindowClass::Register<UIGvntProlong>("UIGvntProlongWithOutfits", {UIGvntProlong::Left::Outfits});
  WindowClass::Register<UIGvntProlong>("UIGvntProlongWithCheckpoints", {UIGvntProlong::Left::Checkpoints});
  WindowClass::Register<UIAdventBuyCurrency>();
}

}  // namespace

void RegisterOfferWindows() {
  RegisterPackWindows();
  RegisterPersonalWindows();
  RegisterSaleWindows();
  RegisterEventWindows();
  NeedsOpener::Add<UISpecialOfferWindow, UISaleInfo, UIBillingResultBase>();
}

}  // namespace game
