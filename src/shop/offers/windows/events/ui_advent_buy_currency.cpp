/*
 * Fills the window once, then keeps its amount, price and purchase in step with the offer. Start
 * writes the fixed texts, calls UpdateOffer for the first time and subscribes it to later changes
 * of the remaining currency. UpdateOffer leaves its choice in billing_offer, which the button
 * reads at the moment of the tap. OnClose ends the subscription and drops the dressed avatar
 * before the base class closes the window.
 */
#include "shop/offers/windows/events/ui_advent_buy_currency.h"

#include "common/g.h"
#include "core/text/format.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "shop/offers/kinds/special_offer_advent_buy_currency.h"
#include "shop/offers/offer_prices.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "world/wardrobe/equipment_manager.h"

namespace game {

void UIAdventBuyCurrency::Start() {
  auto& offer = OfferAs<SpecialOfferAdventBuyCurrency>();
  MakeCloseButton(OnTopPanel("close_btn"));
  Part(OnTopPanel("title/text_title")).Write(offer.sale_conf().title());
  SetupTimer(Part(OnTopPanel("title/message_text")), offer.sale_conf().timer_text());
  Part("reward_anchor/reward_anim/btn_container/btn").OnPress([this] {
    billing_offer ? Buy(billing_offer) : CloseSelf();
  });
  UpdateOffer();
  remaining_currency = offer.OnRemainingCurrencyChange.Subscribe([this] { UpdateOffer(); });
  SetupDress();
}

// The texts stay while nothing fits.
void UIAdventBuyCurrency::UpdateOffer() {
  const auto& offer = OfferAs<SpecialOfferAdventBuyCurrency>();
  const OfferPtr shown = offer.GetOffer();
  // This is set before the early return, so a tap can't buy a pack that no longer fits although
  // its texts are still on show; the button then closes the window instead.
  billing_offer = shown ? offer.GetBillingOffer() : nullptr;
  if (!shown) return;
  // The amount comes from the last reward of the pack, so a pack shown here must hold at least
  // one.
  const std::string amount = UIRewardUtils::GetRewardName(shown->rewards.back(), false);
  const Place reward = Part("reward_anchor/reward_anim");
  reward["btn_container/btn/image/text"].Write(UIMarketingHelper::GetButtonTextFromOffer(*shown));
  reward["reward/text_counter"].Write("x" + amount);
  reward["text"].Write(Format(offer.sale_conf().subtitle(), {amount}));
}

void UIAdventBuyCurrency::SetupDress() {
  const UIAvatarSpec spec = GetAvatarSpec();
  const auto* const dress = G::self->conf->Find<ProtoDress>(spec.override_dress_id);
  const char* const pivot = "character_texture_render/texture_render/pivot";
  if (!dress) return SetupAvatar(pivot);
  dressed_avatar = std::make_unique<AnimatedDressedCharacter>(Part(pivot), *this, *dress, *G::self->conf,
                                                              *G::self->equipment_manager);
  dressed_avatar->SetupCharacterAvatar(spec.override_skin_id, {spec.clip_name, spec.clip_name_idle});
}

void UIAdventBuyCurrency::OnClose() {
  remaining_currency.Leave();
  dressed_avatar.reset();
  UIOfferWindow::OnClose();
}

}  // namespace game
