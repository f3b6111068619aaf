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
#include "shop/results/billing_result_base.h"
#include "ui/rewards/ui_gift_box.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/shared_layouts.h"
#include "ui/windows/window_class.h"

namespace game {

namespace {

void RegisterPackWindows() {
  WindowClass::Register<UIStarterPack>({.prefab = "ui/special_offer"});
  using enum UIStarterPackExt::Look;
  WindowClass::Register<UIStarterPackExt>("UIStarterPack2", {FirstPresent});
  WindowClass::Register<UIStarterPackExt>("UIStarterPack3", {SecondPresent});
  WindowClass::Register<UIStarterPackExt>("UIDolphinCheckUp", {CheckUp});
  WindowClass::Register<UIStarterPackExt>("UIHalloweenDolphinCheckUp", {CheckUp, "title/plate/text"});
  RegisterStarterTwo();
  WindowClass::Register<UISofa>({.prefab = "ui/sofa_offer"});
  WindowClass::Register<UISofaNew>({.prefab = "ui/sofa_offer_new"});
  RegisterGoldenTree();
  WindowClass::Register<UIGoldenTreeDaily>({.prefab = "ui/golden_tree"});
  WindowClass::Register<UIGoldenBox>("UIGoldenBox", {});
  WindowClass::Register<UIGoldenBox>("UIGoldenBoxForYou", {});
  WindowClass::Register<UIGoldenBox>("UIGoldenBoxFull", {.is_full = true});
  WindowClass::Register<UIGoldenBox>("UIGoldenBoxForYouFull", {.is_full = true});
  WindowClass::Register<UIGoldenBoxClaim>("UIGoldenBoxClaim");
  WindowClass::Register<UIGoldenBoxClaim>("UIGoldenBoxForYouClaim");
}

void RegisterPersonalWindows() {
  WindowClass::Register<UIGiftsForPay>({.prefab = "ui/action_special_gifts_for_payments"});
  WindowClass::Register<UISuperWhale>({.prefab = "ui/action_special_gifts_for_payments"});
  WindowClass::Register<UIThreeSteps>({.prefab = "ui/action_special_3steps"});
  WindowClass::Register<UIGiftBox>("UI3StepReward");
  WindowClass::Register<UIDecreasingBonus>({.prefab = "ui/action_decriasing_bonus"});
}

void RegisterSaleWindows() {
  RegisterDressSale();
  WindowClass::Register<UIBlackFriday>({.prefab = "ui/black_friday"});
  WindowClass::Register<UIChristmasSale>({.prefab = "ui/_offer/christmas_sale"});
  WindowClass::Register<UIBlackFridayWithGiftDress>({.prefab = "ui/_offer/black_friday_22", .sorting_layer = "System"});
  WindowClass::Register<UIBlackFriday21>({.prefab = "ui/_offer/black_friday21"});
  WindowClass::Register<UIBlackFriday21Announce>({.prefab = "ui/_offer/black_friday21_announcement"});
  WindowClass::Register<UIGiftForPayment>({.prefab = "ui/offer/gift_for_paymant/spring/offer_spring"});
  WindowClass::Register<UIStarfall>({.prefab = "ui/starfall_welcome"});
  WindowClass::Register<UIProtractedFailConfirmation>();
  WindowClass::Register<UIUpdateOffer>({.prefab = "ui/game_update"});
}

void RegisterEventWindows() {
  using More = UIGvntXMultiply;
  const std::string panel = "object_pivot/object_anim";
  WindowClass::Register<More>(
      "UIGvntXMultiplyGrowingPlants",
      {.root = "flower_fest_welcome_pivot/flower_fest_welcome_anim", .bonus = More::Bonus::Plain});
  WindowClass::Register<More>("UIGvntXMultiplyCollectingCurrency", {.root = "pivot/anim"});
  WindowClass::Register<More>("UIGvntXMultiplyMerge", {.root = panel, .bonus = More::Bonus::Named});
  WindowClass::Register<More>("UIGvntXMultiplyMergeWithLocation",
                              {.root = panel, .bonus = More::Bonus::Named, .play = More::Play::Location});
  WindowClass::Register<More>("UIGvntXMultiplyMahjong",
                              {.root = panel, .bonus = More::Bonus::Plain, .play = More::Play::NextLevel});
  WindowClass::Register<UIGoldXMultiply>();
  WindowClass::Register<UIGvntProlong>("UIGvntProlongWithDecor", {UIGvntProlong::Left::Decor});
  WindowClass::Register<UIGvntProlong>("UIGvntProlongWithOutfits", {UIGvntProlong::Left::Outfits});
  WindowClass::Register<UIGvntProlong>("UIGvntProlongWithCheckpoints", {UIGvntProlong::Left::Checkpoints});
  WindowClass::Register<UIAdventBuyCurrency>({.prefab = "ui/event/advent24_1/advent24_1_offer_currency_purchase"});
}

// Windows whose names are made up, or come from a list.
void DescribeOfferWindows() {
  WindowClass::Describe({
      {"UI3StepReward", {.prefab = "ui/3steps_reward"}},
      {"UIDolphinCheckUp", {.prefab = "ui/special_offer_bonus_x2"}},
      {"UIDressSale", {.prefab = "ui/_offer/veraz_dress_offer"}},
      {"UIDressSalePapamanHunter", {.prefab = "ui/_offer/hunter21_daddy_outfit"}},
      {"UIGoldXMultiply", {.prefab = SharedLayouts::DOUBLE_COINS, .type = UIType::DIALOG}},
      {"UIGoldenBox", {.prefab = "ui/gold_reserve_middle"}},
      {"UIGoldenBoxClaim", {.prefab = "ui/gold_present"}},
      {"UIGoldenBoxForYou", {.prefab = "ui/gold_reserve_middle"}},
      {"UIGoldenBoxForYouClaim", {.prefab = "ui/gold_present"}},
      {"UIGoldenBoxForYouFull", {.prefab = "ui/gold_reserve"}},
      {"UIGoldenBoxFull", {.prefab = "ui/gold_reserve"}},
      {"UIGvntOfferSaleV1", {.prefab = "ui/event/easter23/easter23_offer"}},
      {"UIGvntOfferSaleV2", {.prefab = "ui/_offer/fashion21_offer_nonpayer"}},
      {"UIGvntOfferSaleV3", {.prefab = "ui/_offer/birthday_rire_sale"}},
      {"UIGvntOfferSaleV4", {.prefab = "ui/_offer/christmas21_sale"}},
      {"UIGvntOfferSaleV5", {.prefab = "ui/_offer/black_friday_23"}},
      {"UIGvntProlongWithCheckpoints", {.prefab = "ui/event/sun_party22/sun_party22_offer_extend_event"}},
      {"UIGvntProlongWithDecor", {.prefab = "ui/event/easter23/easter23_offer_prolong"}},
      {"UIGvntProlongWithOutfits", {.prefab = "ui/event/spring_walk22/spring_walk22_offer_extend_event"}},
      {"UIGvntXMultiplyCollectingCurrency", {.prefab = "ui/slagger_birthday_more_elephants"}},
      {"UIGvntXMultiplyGrowingPlants", {.prefab = "ui/helloween_welcome"}},
      {"UIGvntXMultiplyMahjong", {.prefab = "ui/event/mahjong/mahjong01_boat_club22/mahjong01_boat_club22_double"}},
      {"UIGvntXMultiplyMerge", {.prefab = "ui/event/cheese21/cheese21_lush_blossom"}},
      {"UIGvntXMultiplyMergeWithLocation", {.prefab = "ui/event/sweet_shop23/sweet_shop23_double"}},
      {"UIHalloweenDolphinCheckUp", {.prefab = "ui/_offer/special_offer_halloween_21"}},
      {"UIProtractedFailConfirmation", {.prefab = "ui/_offer/offer_protracted_fail", .type = UIType::DIALOG}},
      {"UIStarterPack2", {.prefab = "ui/special_offer_bonus_x7"}},
      {"UIStarterPack3", {.prefab = "ui/special_offer_bonus_x7"}},
      {"UIStarterTwo", {.prefab = "ui/_offer/offer_for_defaulters"}},
  });
}

}  // namespace

void RegisterOfferWindows() {
  DescribeOfferWindows();
  RegisterPackWindows();
  RegisterPersonalWindows();
  RegisterSaleWindows();
  RegisterEventWindows();
  NeedsOpener::Add<UISpecialOfferWindow, UISaleInfo, UIBillingResultBase>();
}

}  // namespace game
