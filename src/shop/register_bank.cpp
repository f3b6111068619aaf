/*
 * Ties window and component classes to the names, prefabs, layers and types by which layouts,
 * records and code find them. RegisterBank is the entry and calls the three helpers. One C++ class
 * often stands under several names that differ only in constructor arguments or prefab. Result
 * windows are also opened by name from string literals in result_dispatch.cpp, so a name changed
 * here must be changed there as well.
 */
#include "shop/register_bank.h"

#include "engine/scene/component_class.h"
#include "shop/bank/ui_bank.h"
#include "shop/bank/ui_extended_bank.h"
#include "shop/bank/ui_sale_info.h"
#include "shop/offers/special_offer_icon.h"
#include "shop/offers/ui_gift_for_payment_behaviour.h"
#include "shop/offers/update/ui_update_offer_components.h"
#include "shop/offers/windows/treasury/ui_treasury_6_slots.h"
#include "shop/offers/windows/treasury/ui_treasury_lockbox.h"
#include "shop/results/ui_billing_result.h"
#include "shop/results/ui_billing_result_dress_sale.h"
#include "shop/results/ui_billing_result_golden_tree.h"
#include "shop/results/ui_billing_result_gvnt_prolong.h"
#include "shop/results/ui_billing_result_sofa.h"
#include "ui/windows/window_class.h"

namespace game {

namespace {

// OpenPlain chooses between two of these names by the number of rewards: two or more open
// "UIBillingResult", while one or none, as after a failed purchase, opens
// "UIBillingResultOnlyCoins".
void RegisterPlainResults() {
  using enum UIBillingResultPanel::Look;
  WindowClass::Register<UIBillingResultDefault>(
      "UIBillingResult", {Plain}, {.prefab = "ui/purchase", .sorting_layer = "System", .type = UIType::DIALOG});
  // Shares its prefab with the plain window; only the look passed to the constructor differs.
  WindowClass::Register<UIBillingResultDefault>(
      "UIBillingResultVeraz", {Veraz}, {.prefab = "ui/purchase", .sorting_layer = "System", .type = UIType::DIALOG});
  // Here it is the other way round: the look is the plain one, and the prefab sets it apart.
  WindowClass::Register<UIBillingResultDefault>(
      "UIBillingResultWithGift", {Plain},
      {.prefab = "ui/purchase_with_present", .sorting_layer = "System", .type = UIType::DIALOG});
  WindowClass::Register<UIBillingResultDefault>(
      "UIChristmasSalePurchase", {Christmas},
      {.prefab = "ui/purchase", .sorting_layer = "System", .type = UIType::DIALOG});
  WindowClass::Register<UIBillingResultOnlyCoinsBase>(
      "UIBillingResultOnlyCoins", {Plain},
      {.prefab = "ui/purchase_only_coins", .sorting_layer = "System", .type = UIType::DIALOG});
  WindowClass::Register<UIBillingResultOnlyCoinsBase>(
      "UIBillingResultOnlyCoinsVeraz", {Veraz},
      {.prefab = "ui/purchase_only_coins", .sorting_layer = "System", .type = UIType::DIALOG});
}

void RegisterOfferResults() {
  using Dress = UIBillingResultDressSale;
  // The fallback of ShowDressSaleResult when neither the sale nor its billing item names a valid
  // window.
  WindowClass::Register<Dress>(
      "UIBillingResultDressSale", {.shows_veraz = true},
      {.prefab = "ui/_offer/veraz_dress_offer_congratulations", .sorting_layer = "System", .type = UIType::DIALOG});
  // Takes the place of the one above when more than one item is left after the boosters are set
  // aside: a dress with coins alone makes two entries or fewer only if coins are not counted
  // there, so check SeparateBoosterItems before changing the choice.
  WindowClass::Register<Dress>(
      "UIBillingResultDressSaleWithBoosters", {.shows_veraz = true, .lists_boosters = true},
      {.prefab = "ui/_offer/veraz_dress_offer_congratulations_new", .sorting_layer = "System", .type = UIType::DIALOG});
  // Empty braces leave both flags at their defaults.
  WindowClass::Register<Dress>(
      "UIBillingResultPapamanHunterDressSale", {},
      {.prefab = "ui/_offer/hunter21_daddy_outfit_congratulations", .sorting_layer = "System", .type = UIType::DIALOG});
  WindowClass::Register<UIBillingResultDressSaleSpeechBubbles>(
      {.prefab = "ui/_offer/veraz_dress_offer_congratulations_speech_bubbles",
       .sorting_layer = "System",
       .type = UIType::DIALOG});
  // Gives no type, so unlike its neighbours it takes the default one.
  WindowClass::Register<UISpecialOfferGiftDress>({.prefab = "ui/_offer/black_friday_22", .sorting_layer = "System"});

  using Prolong = UIBillingResultGvntProlongBase;
  // For offers of the group GvntProlong, ShowConfiguredResult opens the window named by the record
  // as a UIBillingResultGvntProlongBase and sets its sale_conf, so such records should name
  // windows of this family.
  WindowClass::Register<Prolong>("UIBillingResultGvntProlongMerge", {},
                                 {.prefab = "ui/event/carnival21/carnival21_congratulations_for_buying",
                                  .sorting_layer = "System",
                                  .type = UIType::DIALOG});
  WindowClass::Register<Prolong>("UIBillingResultGvntProlongMergeWithLocation", {.returns_to_event = false},
                                 {.prefab = "ui/event/sweet_shop23/sweet_shop23_congratulations_for_buying",
                                  .sorting_layer = "System",
                                  .type = UIType::DIALOG});
  WindowClass::Register<Prolong>(
      "UIBillingResultGvntProlongMahjong", {.gives_moves = true},
      {.prefab = "ui/event/mahjong/mahjong01_boat_club22/mahjong01_boat_club22_congratulations_for_buying",
       .sorting_layer = "System",
       .type = UIType::DIALOG});

  // No name is passed, yet ShowSofaResult opens it as "UIBillingResultSofa": the name comes from
  // the class itself.
  WindowClass::Register<UIBillingResultSofa>(
      {.prefab = "ui/booster_reward", .sorting_layer = "System", .type = UIType::DIALOG});
  // Opened only if the rewards hold golden tree goods. Items other than money and the tree's coins
  // follow in a plain window.
  WindowClass::Register<UIBillingResultGoldenTree>(
      {.prefab = "ui/golden_tree_purchase", .sorting_layer = "System", .type = UIType::DIALOG});
}

// The row windows, the box and the end windows. UITreasury and UITreasuryForYou share one prefab,
// so a change to that layout touches both.
void RegisterTreasuries() {
  WindowClass::Register<UITreasury>({.prefab = "ui/_offer/treasury_offer"});
  // The same class under a second name, with a layout of its own.
  WindowClass::Register<UITreasury>("UIChristmasTreasury21",
                                    {.prefab = "ui/offer/treasury_christmas/treasury_christmas_offer"});
  WindowClass::Register<UITreasury6Slots>({.prefab = "ui/_offer/treasury_offer_6slot_new"});
  WindowClass::Register<UITreasuryForYou>({.prefab = "ui/_offer/treasury_offer"});
  // The only dialog among the treasuries; OpenLockbox shows it while the window with the row has
  // stepped aside.
  WindowClass::Register<UITreasuryLockbox>({.prefab = "ui/_offer/treasury_offer_reward", .type = UIType::DIALOG});
  // The text is a constructor argument; the two end windows differ in it and in their prefab.
  WindowClass::Register<UITreasuryEnd>("UITreasuryEnd", {"Сокровища особняка Грин"},
                                       {.prefab = "ui/_offer/treasury_offer_end"});
  WindowClass::Register<UITreasuryEnd>("UIChristmasTreasury21End", {"Рождественское сокровище"},
                                       {.prefab = "ui/offer/treasury_christmas/treasury_christmas_offer_end"});
}

}  // namespace

// Has to run before any of these windows is opened by name. Components need no options, being
// parts of layouts rather than windows.
void RegisterBank() {
  ComponentClass::Register<UIUpdateAppButtonComponent>();
  ComponentClass::Register<UIUpdateOfferImageComponent>();
  RegisterTreasuries();
  ComponentClass::Register<UIGiftForPaymentBehaviour>();
  ComponentClass::Register<UILeftSlot>();
  ComponentClass::Register<UISpecialOfferIcon>();
  WindowClass::Register<UIBankNoOfferwall>({.prefab = "ui/bank_two_bundles"});
  WindowClass::Register<UIBankWithOfferwall>({.prefab = "ui/bank_two_bundles_get_free"});
  WindowClass::Register<UIExtendedBank>({.prefab = "ui/bank_01"});
  // Both previews are dialogs on the System layer, while the banks above keep the default layer
  // and type.
  WindowClass::Register<UIBlackFridayPreview>(
      {.prefab = "ui/gifts_for_payment", .sorting_layer = "System", .type = UIType::DIALOG});
  WindowClass::Register<UIChristmasSalePreview>(
      {.prefab = "ui/_offer/christmas_bank", .sorting_layer = "System", .type = UIType::DIALOG});
  RegisterPlainResults();
  RegisterOfferResults();
}

}  // namespace game
