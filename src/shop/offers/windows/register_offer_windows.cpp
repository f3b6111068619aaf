#include "shop/offers/windows/register_offer_windows.h"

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
#include "ui/rewards/ui_gift_box.h"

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

}  // namespace

void RegisterOfferWindows() {
  RegisterPackWindows();
  RegisterPersonalWindows();
}

}  // namespace game
