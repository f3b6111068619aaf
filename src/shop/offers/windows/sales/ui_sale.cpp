#include "shop/offers/windows/sales/ui_sale.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "progression/inventory/limits.h"
#include "records/analytics/shop_events.h"
#include "records/world/characters.h"
#include "shop/offers/kinds/gifts_offer.h"
#include "shop/offers/kinds/store_packs.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"

namespace game {

namespace {

constexpr std::uint32_t kChristmasSaleOpened = 152843407;  // the statistics count it once for each player

}  // namespace

const ConfSpecialOfferBlackFriday& UISale::conf() const {
  return OfferAs<SpecialOfferBlackFriday>().sale_conf();
}

void UISale::PauseReminder() {
  G::self->limits->IncIfNotMax(EnumLimit::reminder_long_pause, G::GetTimeStamp());
}

void UIBlackFriday::Start() {
  PauseReminder();
  MakeCloseButton("pivot/anim/close_btn");
  MakeButton("pivot/anim/green_btn", [this] { ToBank(); });
  ChildText("pivot/anim/title/text", conf().title());
  ChildText("pivot/anim/bottom_message_container/text_enter", conf().sub_title());
  ChildText("pivot/anim/green_btn/image/text", conf().button());
  SetupTimer(GetChild("pivot/anim/time_counter/text"), "{0}", Minutes::Always);
}

// Sale in winter

void UIChristmasSale::Start() {
  SendStats();
  SetupAvatar();
  PauseReminder();
  SceneObject& canvas = GetChild("ui_safe_area/canvas_anim");
  MakeCloseButton("ui_safe_area/canvas_anim/close_btn");
  UIExtensions::ChildButton(canvas, "btn_container/green_btn_anchor/green_btn", [this] { ToBankWithStats(); });
  ChildText("pivot_anim/title/text", conf().title());
  UIExtensions::ChildText(canvas, "bottom_message_container/text_enter", conf().sub_title());
  UIExtensions::ChildText(canvas, "btn_container/green_btn_anchor/green_btn/image/text", conf().button());
  SetupTimer(GetChild("pivot_anim/time_counter_anchor/time_counter_anim/time_counter/text"), conf().timer_title(),
             Minutes::Always);
}

void UIChristmasSale::SendStats() {
  GameAnalytics::Event(GameAnalytics::MakeEvent<EventOpenChristmasSaleUI>());
  const LimitId once(EnumLimit::stats_single_event, kChristmasSaleOpened);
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
  MakeButton("open_btn_anchor/open_btn", [this] { ToBank(special_offer->GetPackOffers()); });
  ChildText(OnTopPanel("title_pink_txt"), conf().title());
  const OfferPtr cheapest = GetCheapestPack();
  ChildText("bottom_message", Format(conf().sub_title(), {cheapest ? cheapest->local_price : ""}));
  ChildText("open_btn_anchor/open_btn/image/text", conf().button());
  SetupTimer(GetChild(OnTopPanel("top_counter_container/top_counter")), "{0}", Minutes::Always);
  if (SceneObject* const go_on = FindChild("continue_btn_anchor/continue_btn")) go_on->SetActive(false);
  InitDress();
  if (auto& animator = EnsureComponent<Animator>(); animator.IsIn("black_friday_22_closed_anime"))
    animator.SetTrigger(UIAppearAnimations::StateOpen);
}

OfferPtr UIBlackFridayWithGiftDress::GetCheapestPack() const {
  const OfferList packs = special_offer->GetPackOffers();
  const auto cheapest = std::ranges::min_element(packs, {}, &Offer::usd_price);
  return cheapest == packs.end() ? nullptr : *cheapest;
}

// GetUniqueRewardsFromPackRefs takes each item once, as it is met first.
ItemList UIBlackFridayWithGiftDress::GetUniqueRewardsFromPackRefs() const {
  ItemList unique;
  for (const auto& ref : conf().pack_refs) {
    const auto own = std::ranges::find(ref.rewards, StorePacks::GetTableGrade(),
                                       &ConfSpecialOfferBlackFridayGrade2Reward::billing_grade);
    if (own == ref.rewards.end()) continue;
    for (const ItemAmount& item : own->items)
      if (std::ranges::count(unique, item.proto_id, &ItemAmount::proto_id) == 0) unique.push_back(item);
  }
  return unique;
}

void UIBlackFridayWithGiftDress::InitDress() {
  const ProtoDressFestive* const dress = DressShow::FindDress(GetUniqueRewardsFromPackRefs());
  if (!dress) return;
  character_view = std::make_unique<DressShow>(GetChild("texture_render_01/pivot"), *this, *dress);
  character_view->PutOnDress();
}

void UIBlackFridayWithGiftDress::OnClose() {
  character_view.reset();
  UISale::OnClose();
}

}  // namespace game
