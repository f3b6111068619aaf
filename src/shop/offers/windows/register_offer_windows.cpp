/*
 * Ties window names to the classes that build them and to the prefabs that hold their layout, so
 * that an offer window can be opened by name. RegisterOfferWindows is the one entry and must run
 * before such a window is asked for; it passes control to one helper for each group. A window
 * registered without a name has a class used for that window alone, while a class that serves
 * several windows gets a name, and often settings, with each registration. Prefab paths and names
 * are plain strings, so a wrong one compiles and shows itself only when the window is wanted.
 */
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

// UIStarterPackExt and UIGoldenBox serve several names here, and the settings in the second
// argument tell their windows apart. Two of the groups, the second starter pack and the golden
// tree, are registered by functions of their own.
void RegisterPackWindows() {
  WindowClass::Register<UIStarterPack>({.prefab = "ui/special_offer"});
  using enum UIStarterPackExt::Look;
  // This name and the next share a prefab and differ only in the Look, so a change to that layout
  // reaches both windows.
  WindowClass::Register<UIStarterPackExt>("UIStarterPack2", {FirstPresent}, {.prefab = "ui/special_offer_bonus_x7"});
  WindowClass::Register<UIStarterPackExt>("UIStarterPack3", {SecondPresent}, {.prefab = "ui/special_offer_bonus_x7"});
  WindowClass::Register<UIStarterPackExt>("UIDolphinCheckUp", {CheckUp}, {.prefab = "ui/special_offer_bonus_x2"});
  // The look is CheckUp again, but this registration also passes the path of a text in its own
  // layout. The other three leave that argument out and take the default.
  WindowClass::Register<UIStarterPackExt>("UIHalloweenDolphinCheckUp", {CheckUp, "title/plate/text"},
                                          {.prefab = "ui/_offer/special_offer_halloween_21"});
  RegisterStarterTwo();
  WindowClass::Register<UISofa>({.prefab = "ui/sofa_offer"});
  WindowClass::Register<UISofaNew>({.prefab = "ui/sofa_offer_new"});
  RegisterGoldenTree();
  WindowClass::Register<UIGoldenTreeDaily>({.prefab = "ui/golden_tree"});
  // The flag and the prefab go in pairs: gold_reserve_middle with the default settings,
  // gold_reserve with is_full. Change one without the other and the class would treat the layout
  // as the wrong kind.
  WindowClass::Register<UIGoldenBox>("UIGoldenBox", {}, {.prefab = "ui/gold_reserve_middle"});
  WindowClass::Register<UIGoldenBox>("UIGoldenBoxForYou", {}, {.prefab = "ui/gold_reserve_middle"});
  WindowClass::Register<UIGoldenBox>("UIGoldenBoxFull", {.is_full = true}, {.prefab = "ui/gold_reserve"});
  WindowClass::Register<UIGoldenBox>("UIGoldenBoxForYouFull", {.is_full = true}, {.prefab = "ui/gold_reserve"});
  // The claim windows take no settings, so these two differ in name alone.
  WindowClass::Register<UIGoldenBoxClaim>("UIGoldenBoxClaim", {.prefab = "ui/gold_present"});
  WindowClass::Register<UIGoldenBoxClaim>("UIGoldenBoxForYouClaim", {.prefab = "ui/gold_present"});
}

// UIGiftsForPay and UISuperWhale are separate classes over one prefab, so an object renamed in
// that layout has to be followed in both.
void RegisterPersonalWindows() {
  WindowClass::Register<UIGiftsForPay>({.prefab = "ui/action_special_gifts_for_payments"});
  WindowClass::Register<UISuperWhale>({.prefab = "ui/action_special_gifts_for_payments"});
  WindowClass::Register<UIThreeSteps>({.prefab = "ui/action_special_3steps"});
  // UIGiftBox comes from the common reward windows, so the name and the prefab given here are what
  // make it the box of this offer.
  WindowClass::Register<UIGiftBox>("UI3StepReward", {.prefab = "ui/3steps_reward"});
  // The path must repeat the prefab's spelling letter by letter, so correcting a word here alone
  // would break the lookup.
  WindowClass::Register<UIDecreasingBonus>({.prefab = "ui/action_decriasing_bonus"});
}

void RegisterSaleWindows() {
  RegisterDressSale();
  WindowClass::Register<UIBlackFriday>({.prefab = "ui/black_friday"});
  WindowClass::Register<UIChristmasSale>({.prefab = "ui/_offer/christmas_sale"});
  // This is the one registration here that sets a sorting layer; the others keep the default.
  WindowClass::Register<UIBlackFridayWithGiftDress>({.prefab = "ui/_offer/black_friday_22", .sorting_layer = "System"});
  WindowClass::Register<UIBlackFriday21>({.prefab = "ui/_offer/black_friday21"});
  WindowClass::Register<UIBlackFriday21Announce>({.prefab = "ui/_offer/black_friday21_announcement"});
  WindowClass::Register<UIGiftForPayment>({.prefab = "ui/offer/gift_for_paymant/spring/offer_spring"});
  WindowClass::Register<UIStarfall>({.prefab = "ui/starfall_welcome"});
  // The type is set to DIALOG here and for UIGoldXMultiply below; registrations that leave it out
  // get the default type.
  WindowClass::Register<UIProtractedFailConfirmation>(
      {.prefab = "ui/_offer/offer_protracted_fail", .type = UIType::DIALOG});
  WindowClass::Register<UIUpdateOffer>({.prefab = "ui/game_update"});
}

// One class shows five of these windows. Root is the path inside the prefab from which its parts
// are found, so it has to change together with the prefab; bonus and play choose the behaviour.
void RegisterEventWindows() {
  using More = UIGvntXMultiply;
  // Three of the layouts below keep their parts under this same path.
  const std::string panel = "object_pivot/object_anim";
  WindowClass::Register<More>(
      "UIGvntXMultiplyGrowingPlants",
      {.root = "flower_fest_welcome_pivot/flower_fest_welcome_anim", .bonus = More::Bonus::Plain},
      {.prefab = "ui/helloween_welcome"});
  // Bonus and play are both left out, so this window runs on the defaults of the settings.
  WindowClass::Register<More>("UIGvntXMultiplyCollectingCurrency", {.root = "pivot/anim"},
                              {.prefab = "ui/slagger_birthday_more_elephants"});
  WindowClass::Register<More>("UIGvntXMultiplyMerge", {.root = panel, .bonus = More::Bonus::Named},
                              {.prefab = "ui/event/cheese21/cheese21_lush_blossom"});
  WindowClass::Register<More>("UIGvntXMultiplyMergeWithLocation",
                              {.root = panel, .bonus = More::Bonus::Named, .play = More::Play::Location},
                              {.prefab = "ui/event/sweet_shop23/sweet_shop23_double"});
  WindowClass::Register<More>("UIGvntXMultiplyMahjong",
                              {.root = panel, .bonus = More::Bonus::Plain, .play = More::Play::NextLevel},
                              {.prefab = "ui/event/mahjong/mahjong01_boat_club22/mahjong01_boat_club22_double"});
  WindowClass::Register<UIGoldXMultiply>({.prefab = SharedLayouts::DOUBLE_COINS, .type = UIType::DIALOG});
  // The value of Left and the prefab are chosen together in these three registrations, since each
  // layout is made for one kind of thing left.
  WindowClass::Register<UIGvntProlong>("UIGvntProlongWithDecor", {UIGvntProlong::Left::Decor},
                                       {.prefab = "ui/event/easter23/easter23_offer_prolong"});
  WindowClass::Register<UIGvntProlong>("UIGvntProlongWithOutfits", {UIGvntProlong::Left::Outfits},
                                       {.prefab = "ui/event/spring_walk22/spring_walk22_offer_extend_event"});
  WindowClass::Register<UIGvntProlong>("UIGvntProlongWithCheckpoints", {UIGvntProlong::Left::Checkpoints},
                                       {.prefab = "ui/event/sun_party22/sun_party22_offer_extend_event"});
  WindowClass::Register<UIAdventBuyCurrency>({.prefab = "ui/event/advent24_1/advent24_1_offer_currency_purchase"});
}

}  // namespace

void RegisterOfferWindows() {
  RegisterPackWindows();
  RegisterPersonalWindows();
  RegisterSaleWindows();
  RegisterEventWindows();
  // Types are named here, not window names. UISaleInfo and UIBillingResultBase belong to the bank
  // and to the purchase results, yet they are added along with the offer windows.
  NeedsOpener::Add<UISpecialOfferWindow, UISaleInfo, UIBillingResultBase>();
}

}  // namespace game
