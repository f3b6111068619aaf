/*
 * Fills three windows that announce a sale and send the player to the bank. Their texts come from
 * the config of the offer through UISale::conf, and opening any of them also counts towards the
 * reminder pause. The Christmas window adds statistics for openings and taps. The one with a dress
 * also reads the packs, for the lowest price and for the dress that its character wears, and must
 * let go of that character before it closes.
 */
#include "shop/offers/windows/sales/ui_sale.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/find_item.h"
#include "progression/inventory/limits.h"
#include "records/analytics/shop_events.h"
#include "records/world/characters.h"
#include "shop/offers/kinds/gifts_offer.h"
#include "shop/offers/kinds/store_packs.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"

namespace game {

namespace {

constexpr std::uint32_t CHRISTMAS_SALE_OPENED = 152843407;  // the statistics count it once for each player

}  // namespace

// The offer is taken as a SpecialOfferBlackFriday whatever the window, so the Christmas sale and
// the sale with a dress must be offers of that kind too.
const ConfSpecialOfferBlackFriday& UISale::conf() const {
  return OfferAs<SpecialOfferBlackFriday>().sale_conf();
}

void UISale::PauseReminder() {
  // The result is not needed: a limit already at its maximum is simply left alone.
  G::self->limits->IncIfNotMax(EnumLimit::reminder_long_pause, G::GetTimeStamp());
}

void UIBlackFriday::Start() {
  PauseReminder();
  MakeCloseButton("pivot/anim/close_btn");
  Part("pivot/anim/green_btn").OnPress([this] { ToBank(); });
  Part("pivot/anim/title/text").Write(conf().title());
  Part("pivot/anim/bottom_message_container/text_enter").Write(conf().sub_title());
  Part("pivot/anim/green_btn/image/text").Write(conf().button());
  SetupTimer(Part("pivot/anim/time_counter/text"), "{0}", Minutes::Always);
}

// Sale in winter

void UIChristmasSale::Start() {
  SendStats();
  SetupAvatar();
  PauseReminder();
  // The layout has two branches: the title and the timer hang under pivot_anim, the buttons and
  // the message under this canvas.
  const Place canvas = Part("ui_safe_area/canvas_anim");
  MakeCloseButton("ui_safe_area/canvas_anim/close_btn");
  canvas["btn_container/green_btn_anchor/green_btn"].OnQuietPress([this] { ToBankWithStats(); });
  Part("pivot_anim/title/text").Write(conf().title());
  canvas["bottom_message_container/text_enter"].Write(conf().sub_title());
  canvas["btn_container/green_btn_anchor/green_btn/image/text"].Write(conf().button());
  // The timer's pattern comes from the config here, while the other two windows pass a bare {0},
  // so the configured text needs that mark where the time goes.
  SetupTimer(Part("pivot_anim/time_counter_anchor/time_counter_anim/time_counter/text"), conf().timer_title(),
             Minutes::Always);
}

// Sends one event at each opening and a second one that is held back by a limit.
void UIChristmasSale::SendStats() {
  GameAnalytics::Event(GameAnalytics::MakeEvent<EventOpenChristmasSaleUI>());
  // The number sets this event apart from others counted under the same limit kind, so it has to
  // stay the same between releases.
  const LimitId once(EnumLimit::stats_single_event, CHRISTMAS_SALE_OPENED);
  // IncIfNotMax tests and counts in one call, so the event goes out only when the count could
  // still rise.
  if (G::self->limits->IncIfNotMax(once, G::GetTimeStamp()))
    GameAnalytics::Event(GameAnalytics::MakeEvent<EventOpenChristmasSaleUIPerUser>());
}

void UIChristmasSale::ToBankWithStats() {
  GameAnalytics::Event(GameAnalytics::MakeEvent<EventTapGetInChristmasSaleUI>());
  ToBank();
}

// Sale with a dress as a gift

void UIBlackFridayWithGiftDress::Start() {
  PauseReminder();
  MakeCloseButton(OnTopPanel("close_btn_container/close_btn"));
  // The packs are read when the button is pressed, so the bank gets the list as it is then.
  Part("open_btn_anchor/open_btn").OnPress([this] { ToBank(special_offer->GetPackOffers()); });
  Part(OnTopPanel("title_pink_txt")).Write(conf().title());
  const OfferPtr cheapest = GetCheapestPack();
  // The subtitle is a pattern that takes the lowest price. Without packs it gets an empty string,
  // and the rest of the text still shows.
  Part("bottom_message").Write(Format(conf().sub_title(), {cheapest ? cheapest->local_price : ""}));
  Part("open_btn_anchor/open_btn/image/text").Write(conf().button());
  SetupTimer(Part(OnTopPanel("top_counter_container/top_counter")), "{0}", Minutes::Always);
  // FindPart is used because a layout may lack this button.
  if (const Place go_on = FindPart("continue_btn_anchor/continue_btn")) go_on.Hide();
  InitDress();
  // The trigger is set only from the closed state, so an animator that has already moved on is not
  // told to open again.
  if (auto& animator = EnsureComponent<Animator>(); animator.IsIn("black_friday_22_closed_anime"))
    animator.SetTrigger(UIAppearAnimations::StateOpen);
}

// Packs are compared by usd_price, though the window shows local_price. Of equal prices the first
// wins: 4.99, 1.99, 1.99 gives the second pack. An empty list gives nullptr.
OfferPtr UIBlackFridayWithGiftDress::GetCheapestPack() const {
  const OfferList packs = special_offer->GetPackOffers();
  const auto cheapest = std::ranges::min_element(packs, {}, &Offer::usd_price);
  return cheapest == packs.end() ? nullptr : *cheapest;
}

// GetUniqueRewardsFromPackRefs takes each item once, as it is met first.
SettledItems UIBlackFridayWithGiftDress::GetUniqueRewardsFromPackRefs() const {
  // Packs that give items 5, 7 and then 5, 9 yield 5, 7, 9. Item 5 keeps the amount of its first
  // pack; amounts are not added up.
  SettledItems unique;
  for (const auto& ref : conf().pack_refs) {
    using OfGrade = ConfSpecialOfferBlackFridayGrade2Reward;
    const OfGrade* const own = StorePacks::FindForGrade(ref.rewards, &OfGrade::billing_grade);
    // A pack without rewards for the grade adds nothing, and the others still count.
    if (!own) continue;
    for (const SettledItem& item : SeparateAvailableItems(own->items))
      if (std::ranges::count(unique, item.proto_id, &ItemAmount::proto_id) == 0) unique.push_back(item);
  }
  return unique;
}

void UIBlackFridayWithGiftDress::InitDress() {
  const ProtoDressFestive* const dress = FindItem<ProtoDressFestive>(GetUniqueRewardsFromPackRefs(), *G::self->conf);
  // Without a festive dress among the rewards the window opens with no character, and
  // character_view stays null.
  if (!dress) return;
  character_view = std::make_unique<DressShow>(Part("texture_render_01/pivot"), *this, *dress);
  character_view->PutOnDress();
}

void UIBlackFridayWithGiftDress::OnClose() {
  // The character was built on this window and on an object in its layout, so it goes first, while
  // both still exist.
  character_view.reset();
  UISale::OnClose();
}

}  // namespace game
