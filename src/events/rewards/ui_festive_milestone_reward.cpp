/*
 * Presents a milestone's reward and decides where the player goes next. SafeStart picks the shop,
 * the box and the decor card; decor_proto stays null when no card is set up, and the later steps
 * branch on that. A tap on the card sets preview_decor and continues, so that OnClose opens the
 * piece in the house instead of going back to the shop.
 */
#include "events/rewards/ui_festive_milestone_reward.h"

#include <algorithm>
#include <utility>

#include "common/l.h"
#include "events/decor/ui_festive_decor_placement.h"
#include "events/garden/ui_gvnt_growing_plants.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/shop/ui_gvnt_decor_shop.h"
#include "events/windows/gvnt_windows.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/rewards/cards_apart.h"
#include "ui/ui.h"

namespace game {

void UIFestiveMilestoneRewardBase::SafeStart() {
  UIGvntBox::SafeStart();
  const auto& mansion = dynamic_cast<const IGvntDecorateMansion&>(*base_gvnt);
  Configs& configs = *base_gvnt->hub.configs;
  shop = &configs.Get<ConfGvntDecorShop>(row->is_special ? mansion.GetSpecialShopId() : mansion.GetShopId());
  // What comes on top of a reward says nothing about the player's decor.
  const std::string text = box_look ? "Вы смогли получить дополнительную награду!" : row->text;
  SetMessage(text.empty() ? "" : L::T(text));
  SelectBox(box_look ? *box_look : GvntExtensions::GetBoxIndex(*shop, configs, reward_index));
  SetupCard();
  ShowRewards(other);

  // Has to follow SetupCard, which sets decor_proto. Decor alone takes the 02 states, decor with
  // other rewards the 04 ones; without decor the base class's values stay.
  if (decor_proto) {
    open_reward_trigger = other.empty() ? NameHash("reward_02") : NameHash("reward_04");
    opened_reward_state = other.empty() ? NameHash("opened_reward_02") : NameHash("opened_reward_04");
  }
}

void UIFestiveMilestoneRewardBase::SetupCard() {
  const Place card = FindPart("reward_container/card");
  if (!card || decor.empty() || decor.front().proto_id == 0) return;
  decor_proto = &base_gvnt->hub.configs->Get<ProtoFestiveDecor>(decor.front().proto_id);
  card.OnPress([this] { OnClickDecorCard(); });
  const Place plate = card["plate"];
  UIGvntDecorShopBase::FillDecorInfo(plate, *decor_proto, 0, true);
  plate["new_panel"].Show();
  plate["new_panel/new_text"].Write(L::T("New!"));
}

void UIFestiveMilestoneRewardBase::OnClickDecorCard() {
  preview_decor = true;
  TryContinue();
}

bool UIFestiveMilestoneRewardBase::HasCards() const {
  return std::ranges::any_of(other, IsCollectionCard);
}

void UIFestiveMilestoneRewardBase::Collect() {
  // With decor alone there is nothing to fly, so a closing animation is enough.
  if (other.empty() && decor_proto) {
    anims->AnimationClose = UIAnimHelper::Playback(NameHash("close_reward_02"));
    return CloseSelf();
  }
  const NameHash closing_state = decor_proto ? NameHash("close_reward_04") : NameHash("close_reward");
  // The empty follow-up leaves the next step to OnClose, which opens the preview or runs
  // return_to_shop.
  if ((preview_decor && decor_proto) || !HasCards()) return CloseWithFlight(other, closing_state, {});
  // Taken out of the field so that OnClose finds it empty and does not run it a second time.
  const Action go_on = std::exchange(return_to_shop, nullptr);  // which may have more of the reward to show
  CloseWithFlightAndCards(other, closing_state, go_on ? go_on : GvntWindows::ReturnToMain(*base_gvnt));
}

// OnClose comes when the closing begins. The collection's cards are shown by the window that follows.
void UIFestiveMilestoneRewardBase::OnClose() {
  // Emptied even when a preview follows: what comes after the preview is the return to main, not
  // the shop.
  const Action go_on = std::exchange(return_to_shop, nullptr);
  if (preview_decor && decor_proto)
    PreviewCard();
  else if (go_on)
    go_on();
  UIGvntBox::OnClose();
}

void UIFestiveMilestoneRewardBase::PreviewCard() {
  GvntProgress& progress = base_gvnt->progress();
  const std::int32_t index = GvntExtensions::PlaceOfSeenMark(dynamic_cast<const IGvntDecorateMansion&>(*base_gvnt),
                                                             *base_gvnt->hub.configs, decor_proto->id);
  // Without offers_decor the piece goes to the auto-apply window; with it, the buying window shows
  // the piece at a price of 0.
  if (!row->offers_decor)
    return UIFestiveDecorAutoApply::Open(*base_gvnt, *decor_proto, progress, index, AfterPreview());
  // Captures the event and not this, because the window is closing while the buying window stays.
  const auto not_enough = [gvnt = base_gvnt] { gvnt->ui_actions.NotEnoughResources(1); };
  UIFestiveDecorBuy::Open(*base_gvnt, *decor_proto, std::uint32_t(shop->currency), 0, progress, index, AfterPreview(),
                          not_enough);
  UI::Close<UIGvntGrowingPlants>({.state_mask = UI::Open});
}

UIGvntBox::Action UIFestiveMilestoneRewardBase::AfterPreview() const {
  const Action return_to_main = GvntWindows::ReturnToMain(*base_gvnt);
  const auto card = std::ranges::find_if(other, IsCollectionCard);
  if (card == other.end()) return return_to_main;
  // The card is copied because other belongs to this window, which may be gone when the action
  // runs. It is the first collection card found; further ones are not opened from here.
  return [card = *card, return_to_main] { CardsApart::open(card, nullptr, return_to_main); };
}

}  // namespace game
