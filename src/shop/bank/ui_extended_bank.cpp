#include "shop/bank/ui_extended_bank.h"

#include <algorithm>

#include "engine/canvas/scroll_view.h"
#include "engine/scene/scene.h"
#include "shop/bank/ui_bank.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {

void UIExtendedBank::Show(EnumWndType source, std::optional<OfferList> priority_offers, PurchaseFlowCallback on_success,
                          std::function<void()> on_cancel) {
  const auto init = [=](UIExtendedBank& bank) {
    bank.source_from_which_opened = source;
    bank.priority_offers = priority_offers;
    bank.OnPurchaseFlowSuccess = on_success;
    bank.OnPurchaseFlowCancel = on_cancel;
  };
  UI::OpenAsync<UIExtendedBank>(init, {}, {}, false).Forget();
}

void UIExtendedBank::DoStart() {
  using enum Mark;
  can_add_gold_ticket = true;
  if (UseOldFillPattern()) {
    pack_slots = {.offer_index = {0, 1, 2, 3, 4, 5}, .marks = {NONE, PLAYERS_CHOICE, NONE, NONE, NONE, BEST_PRICE}};
    coin_slots = {.offer_index = {0, 1, 2, 3, 4, 5}};
  } else {
    pack_slots = {.offer_index = {5, 4, 3, 2, 1, 0}, .marks = {BEST_PRICE, NONE, NONE, PLAYERS_CHOICE, NONE, NONE}};
    coin_slots = {.offer_index = {0, 2, 4, 1, 3, 5}};
  }
  pack_slots.paths = {1, 2, 3, 4, 5, 6};
  coin_slots.paths = {7, 8, 9, 10, 11, 12};

  UIAnimHelper::Clip scroll_back, close_parent(UIAppearAnimations::StateClose);
  scroll_back.routine = [this] { return ScrollToBeginning(); };
  close_parent.prepare_action = CloseParentBankUI;
  anims->AnimationClose = UIAnimHelper::Playback::Seq({scroll_back, close_parent});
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
  for (float elapsed = 0; scroller && elapsed < DURATION; co_await NextFrame{}) {
    elapsed += Scenes::Get().clock.delta;
    const float left = std::max(1 - elapsed / DURATION, 0.f);
    scroller->SetHorizontalPosition(std::min(start * left * left * left, 1.f));
  }
}

void UIExtendedBank::CloseParentBankUI() {
  UI::Close<UIBank>();
}

}  // namespace game
