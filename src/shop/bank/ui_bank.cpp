/*
 * Opens the small bank in one of two forms and fills its slots. Show picks the window class by
 * whether the offerwall is ready and passes the caller's callbacks in through init. DoStart then
 * sets the tables of packs and coins that the base class fills, and leaves the link slots to the
 * subclass. When the extended bank opens, the callbacks move on to it.
 */
#include "shop/bank/ui_bank.h"

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "shop/ads/rewarded_ads_util.h"
#include "shop/bank/ui_extended_bank.h"
#include "shop/bank/ui_offer_widget.h"
#include "shop/offers.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {

namespace {

constexpr EnumAdPlacement BANK_OFFERWALL = EnumAdPlacement::OfferwallBankScreenTapjoy;

}  // namespace

void UIBank::Show(OnPurchase on_success, std::function<void()> on_cancel, EnumWndType opened_from) {
  const auto init = [=](UIBank& bank) {
    bank.OnPurchaseFlowSuccess = on_success;
    bank.OnPurchaseFlowCancel = on_cancel;
    bank.source_from_which_opened = opened_from;
  };
  UI::OpenAsync<UIBank>(ResolveType(), {.init = init, .wait_other_ui = false}).Forget();
}

const WindowClass& UIBank::ResolveType() {
  // The null check must come first. UIBankWithOfferwall uses offerwall_ads without a check of its
  // own and relies on this choice.
  const bool has_offerwall = G::self->offerwall_ads && G::self->offerwall_ads->IsReady(BANK_OFFERWALL);
  return has_offerwall ? WindowClass::Of<UIBankWithOfferwall>() : WindowClass::Of<UIBankNoOfferwall>();
}

void UIBank::DoStart() {
  using enum Mark;
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = 0.6f;
  GameAnalytics::Event(GameAnalytics::MakeUIOpenEvent(ANALYTICS_UI_NAME, -1));
  if (UseOldFillPattern()) {
    pack_slots = {.paths = {0, 1}, .offer_index = {0, 1}, .marks = {NONE, PLAYERS_CHOICE}};
    coin_slots = {.paths = {2, 3, 4}, .offer_index = {0, 1, 2}};
  } else {
    // Slot 0 sells the third pack here and slot 1 the second. With only two packs for sale, index
    // 2 is out of range and SetupSlots hides slot 0.
    pack_slots = {.paths = {0, 1}, .offer_index = {2, 1}, .marks = {PLAYERS_CHOICE, NONE}};
    coin_slots = {.paths = {2, 3, 4}, .offer_index = {1, 3, 2}};
  }
  FillExternalLinkSlots();
}

// The widget takes the first pack's place that the golden ticket leaves.
void UIBank::UpdateOfferWidgetPosition() {
  // Both anchors come back first, because the ticket may have come or gone since the last call and
  // the widget may have covered the other one.
  GetSlotAnchor(0).SetActive(true);
  GetSlotAnchor(1).SetActive(true);
  if (!offer_widget->IsActive()) return;
  SceneObject& anchor = GetSlotAnchor(golden_ticket_plate ? 1 : 0);
  anchor.SetActive(false);
  offer_widget->UpdatePosition(anchor.transform.LocalPosition());
}

void UIBank::FillMorePacksSlot(int number) {
  GetSlot(number)["text"].Write(L::T("Больше наборов!"));
  GetSlot(number)["btn"].OnPress([this] { ShowExtendedBank(); });
}

// The small bank stays hidden behind the extended one, so that what it has taken the place of comes back after both.
void UIBank::ShowExtendedBank() {
  anims->HideUI();
  // The exchange leaves both callbacks empty here, so this bank's own OnClose cancels nothing when
  // the extended bank closes it.
  UIExtendedBank::Show(source_from_which_opened, priority_offers, std::exchange(OnPurchaseFlowSuccess, nullptr),
                       std::exchange(OnPurchaseFlowCancel, nullptr), [small = Ref(this)] {
                         if (small) small->CloseSelfImmediately();
                       });
}

void UIBankWithOfferwall::FillExternalLinkSlots() {
  const Place offerwall = GetSlot(5);
  offerwall["text"].Write(L::T("Получить бесплатно!"));
  offerwall["x2_red_sign"].Show(G::self->offerwall_ads->HasPromo(BANK_OFFERWALL));
  offerwall["btn"].OnPress([this] { ShowOfferwall(); });

  FillMorePacksSlot(6);
  const Place tag = GetSlot(6).Find("protracted_fail_tag");
  if (tag && FindRunningOffer(EnumSpecialOfferGroup::ProtractedFail))
    StartRoutine(ShowSaleMark(tag, show_sale_mark_delay));
}

void UIBankWithOfferwall::ShowOfferwall() {
  RewardedAdsUtil::HandleAdButton(GetSlot(5)["btn"], *G::self->offerwall_ads, BANK_OFFERWALL, OnOfferwallComplete);
}

void UIBankWithOfferwall::OnOfferwallComplete(const AdShowResult& result) {
  if (result.IsSuccess())
    GameAnalytics::Event(GameAnalytics::MakeAdEvent(result));
  else
    RewardedAdsUtil::HandleOfferwallDisplayError(result);
}

}  // namespace game
