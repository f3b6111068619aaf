/*
 * Opens the scrolling bank window and lays out its two slot tables, one for packs and one for
 * coins. Show hands the caller's arguments to the window through an init functor. DoStart fills
 * the tables, lets MakeRoom extend them when there are more goods than places, and puts a scroll
 * back to the start before the closing animation. AfterStart may then scroll towards the coins.
 * Order matters in DoStart: MakeRoom appends to the indices and paths, so both must be set first.
 */
#include "shop/bank/ui_extended_bank.h"

#include <algorithm>

#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/scroll_view.h"
#include "engine/scene/scene.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {

void UIExtendedBank::Show(EnumWndType source, std::optional<OfferList> priority_offers, PurchaseFlowCallback on_success,
                          std::function<void()> on_cancel, std::function<void()> on_close) {
  // Captures are copies because the window opens asynchronously, possibly after this call's
  // parameters are gone.
  const auto init = [=](UIExtendedBank& bank) {
    bank.source_from_which_opened = source;
    bank.priority_offers = priority_offers;
    bank.OnPurchaseFlowSuccess = on_success;
    bank.OnPurchaseFlowCancel = on_cancel;
  };
  UI::OpenAsync<UIExtendedBank>({.init = init, .and_then = std::move(on_close), .wait_other_ui = false}).Forget();
}

void UIExtendedBank::DoStart() {
  using enum Mark;
  can_add_gold_ticket = true;
  if (UseOldFillPattern()) {
    pack_slots = {.offer_index = {0, 1, 2, 3, 4, 5}, .marks = {NONE, PLAYERS_CHOICE, NONE, NONE, NONE, BEST_PRICE}};
    coin_slots = {.offer_index = {0, 1, 2, 3, 4, 5}};
  } else {
    // Here the packs run backwards, from offer 5 down to 0, and the coins take the even indices
    // before the odd ones.
    pack_slots = {.offer_index = {5, 4, 3, 2, 1, 0}, .marks = {BEST_PRICE, NONE, NONE, PLAYERS_CHOICE, NONE, NONE}};
    coin_slots = {.offer_index = {0, 2, 4, 1, 3, 5}};
  }
  pack_slots.paths = {1, 2, 3, 4, 5, 6};
  coin_slots.paths = {7, 8, 9, 10, 11, 12};
  MakeRoom(pack_slots, EnumBillingGoodsGroup::BankPacks);
  MakeRoom(coin_slots, EnumBillingGoodsGroup::BankCoinsOffers);

  UIAnimHelper::Clip scroll_back;
  scroll_back.routine = [this] { return ScrollToBeginning(); };
  anims->AnimationClose = UIAnimHelper::Playback::Seq({scroll_back, UIAppearAnimations::StateClose});
}

// A table that sells more than the layout has places for gets copies of the last place.
void UIExtendedBank::MakeRoom(SlotTable& table, EnumBillingGoodsGroup group) {
  const OfferList goods = SelectOffers(group);
  // Eight packs over six paths add slots 13 and 14 with offer indices 6 and 7. A seventh coin
  // offer would then get slot 15, because both tables count on with last_slot.
  while (table.paths.size() < goods.size()) {
    SceneObject* part = &CloneTpl(GetSlotAnchor(table.paths.back()));
    ++last_slot;
    // Renames the clone, its first child and its grandchild, so that a lookup by number finds the
    // copy and not its source.
    for (const char* name : {"plate_{0:00}_anchor", "plate_{0:00}_anim", "plate_{0:00}"}) {
      part->SetName(Format(name, {last_slot}));
      part = &part->Child(0);
    }
    table.offer_index.push_back(int(table.offer_index.size()));
    table.paths.push_back(last_slot);
  }
}

// The bank scrolls to the coins, which carry the bonus.
void UIExtendedBank::AfterStart() {
  if (!FindRunningOffer(EnumSpecialOfferGroup::ProtractedFail)) return;
  auto& first_coins = GetSlot(coin_slots.paths.front()).As<RectTransform>();
  UIExtensions::ScrollTo(Part("scroll_view").As<ScrollView>(), this, first_coins, UIExtensions::Axis::Horizontal, 0.5f);
}

Task<void> UIExtendedBank::ScrollToBeginning() {
  static constexpr float NEAR_THE_START = 0.29f, DURATION = 0.3f;
  const Ref scroller(&Part("scroll_view").As<ScrollView>());
  const float start = scroller->HorizontalPosition();
  if (start <= NEAR_THE_START) co_return;
  // The Ref is tested again after each wait, which ends the loop if the scroll view has gone. The
  // pass that reaches DURATION still sets the position, and sets it to exactly 0.
  for (float elapsed = 0; scroller && elapsed < DURATION; co_await NextFrame{}) {
    elapsed += Scenes::Get().clock.delta;
    const float left = std::max(1 - elapsed / DURATION, 0.f);
    scroller->SetHorizontalPosition(std::min(start * left * left * left, 1.f));
  }
}

}  // namespace game
