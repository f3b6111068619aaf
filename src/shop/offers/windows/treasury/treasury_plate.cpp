/*
 * Prepares the rewards of a treasury step for display and for their flight, and runs the short
 * message on a locked step. Fill clears the former state, draws plain rewards into panels and puts
 * a booster box on its own button, keeping its contents apart. ShowParts and Reset then switch the
 * filled slots between two looks. Attention shows one message at a time and closes it by itself or
 * on a tap.
 */
#include "shop/offers/windows/treasury/treasury_plate.h"

#include "common/g.h"
#include "common/l.h"
#include "engine/canvas/layout_group.h"
#include "engine/motion/animator.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "shop/offers/kinds/store_packs.h"
#include "shop/offers/offer_prices.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/widgets/numbered_places.h"

namespace game {
// Free items win over a pack. Otherwise the first pack reference alone is used, and a pack that
// cannot be resolved gives an empty list. With neither, the empty free list passes through.
SettledItems FlightRewards::Of(const ConfSPecialOfferTreasuryReward& step) {
  if (!step.free.empty() || step.pack_ref.empty()) return SeparateAvailableItems(step.free);
  const OfferPtr pack = StorePacks::Resolve(step.pack_ref.front());
  return pack ? pack->GetGoods() : SettledItems();
}

std::string FlightRewards::ButtonText(const ConfSPecialOfferTreasuryReward& step) {
  const OfferPtr pack =
      step.free.empty() && !step.pack_ref.empty() ? StorePacks::Resolve(step.pack_ref.front()) : nullptr;
  return pack ? UIMarketingHelper::GetButtonTextFromOffer(*pack) : L::T("Бесплатно");
}

void FlightRewards::OnDestroyed() {
  if (lockbox_go_cln) lockbox_go_cln->Destroy();
}

// The clone is destroyed before its pointer is cleared, or nothing here could reach it any more.
// The lists go together, since equal indices in them mean the same reward.
void FlightRewards::Init() {
  if (lockbox_go_cln) lockbox_go_cln->Destroy();  // the box's own window may have failed
  slots_text.clear(), slots.clear(), items.clear(), boxed_items.clear();
  lockbox = nullptr;
  lockbox_go = lockbox_go_cln = nullptr;
}

void FlightRewards::Fill(Place pivot, const SettledItems& rewards, const std::function<void(SceneObject&)>& hint) {
  Init();
  pivot.Show();
  // Panels left from a former step are hidden first, as the new one may have fewer rewards.
  SetActiveAllChildren(pivot, false);
  const std::vector<SceneObject*> panels = FillPlaces(pivot, "panel_0{0}_anchor", rewards.size());
  for (std::size_t i = 0; i < panels.size(); ++i) {
    // A null result of the cast means a plain reward. A box has its panel hidden, because the box
    // button stands for it.
    const auto* const box = dynamic_cast<const ProtoBoosterBox*>(UIRewardUtils::GetConf(rewards[i]));
    panels[i]->SetActive(!box);
    if (!box) {
      SetupIcon(*panels[i], rewards[i]);
      continue;
    }
    SetupBoxIcon(pivot, *box, hint);
    const SettledItems contents = Inventory::OpenBoosterBoxIfExists({rewards[i]}, *G::self->conf);
    boxed_items.insert(boxed_items.end(), contents.begin(), contents.end());
  }
  // Several boxes may hold the same item, so their contents are merged after the loop.
  boxed_items = MergeItems(boxed_items);
  FitInto(pivot, rewards.size());
}

// The natural scale is remembered at the first call, with zero meaning not yet measured. Scales
// would pile up otherwise: content of 400 in a room of 300 gives 0.75, and the next call would
// start from that. A lone reward takes its fixed scale whatever the room.
void FlightRewards::FitInto(Place pivot, std::size_t rewards) {
  if (usual_scale == 0) usual_scale = pivot->transform.LocalScale().x;
  const float wanted = pivot.As<LayoutGroup>().PreferredSize().y, room = pivot.As<RectTransform>().Size().y;
  const float scale = rewards == 1 ? LONE_REWARD_SCALE : wanted > room ? room / wanted : 1;
  pivot->transform.SetLocalScale(Vec3::One() * usual_scale * scale);
}

void FlightRewards::SetupIcon(Place anchor, const SettledItem& reward) {
  const Place image = anchor["image"];
  const Place picture = image["image"];
  anchor.Show();
  image.Show();
  // Children are switched off before the picture is switched on, so that it alone remains visible
  // in the slot.
  SetActiveAllChildren(image, false);
  picture.Show();
  picture.Draw(UIRewardUtils::GetIcon(reward, true), SpriteFit::PreserveHeight);
  SetActiveAllChildren(picture, false);
  const Place text = anchor["text"];
  text.Show();
  text.Write(UIRewardUtils::GetRewardName(reward, true));
  slots_text.push_back(text);
  slots.push_back(image);
  items.push_back(reward);
}

void FlightRewards::SetupBoxIcon(Place pivot, const ProtoBoosterBox& box,
                                 const std::function<void(SceneObject&)>& hint) {
  const Place button = pivot["box_btn"];
  button.OnQuietPress([hint, button] { hint(*button); });
  button.Show();
  const Place image = button["image"];
  SetActiveAllChildren(image, false);
  image.Show();
  image["mark"].Show();
  lockbox = &box;
  // An icon number past the last child falls back to that child: icon 7 among 5 children gives
  // index 4.
  lockbox_go = &image->Child(std::min(int(box.icon), image->ChildCount() - 1));
  lockbox_go->SetActive(true);
}

// Swaps the captions for the full set of children in each slot and its picture.
void FlightRewards::ShowParts() {
  for (SceneObject* text : slots_text) text->SetActive(false);
  for (const Place slot : slots) {
    SetActiveAllChildren(slot, true);
    SetActiveAllChildren(slot["image"], true);
  }
}

// Undoes ShowParts and restores the look that SetupIcon left: the bare picture with its caption.
void FlightRewards::Reset() {
  for (const Place slot : slots) {
    const Place picture = slot["image"];
    slot.Show();
    SetActiveAllChildren(slot, false);
    picture.Show();
    SetActiveAllChildren(picture, false);
  }
  for (SceneObject* text : slots_text) text->SetActive(true);
}

void Attention::Run(Place message) {
  // Calls are ignored until the former message has fully closed, as is_shown falls only at the end
  // of ForceHideMessage.
  if (is_shown) return;
  is_shown = true;
  shown_message = message;
  message["gifts_message_anim/background_tap"].OnQuietPress([this] { ForceHide(); });
  hide = StartRoutine(ShowMessage(message));
}

void Attention::ForceHide() {
  // The pointer is taken out as the closing starts, so a second tap finds null and does not start
  // another.
  if (is_shown && shown_message) hide = StartRoutine(ForceHideMessage(std::exchange(shown_message, nullptr)));
}

Task<void> Attention::ShowMessage(Ref<SceneObject> message) {
  message->SetActive(true);
  if (const Place label = message->Find("gifts_message_anim/text"))
    label.Write(L::T("Воспользуйтесь предыдущим предложением, чтобы открыть"));
  AddComponentOnce<Animator>(*message).SetTrigger("open");
  co_await Seconds{1};
  // Cleared before the message closes by itself, so a tap during the closing has no effect.
  shown_message = nullptr;
  co_await ForceHideMessage(message);
}

Task<void> Attention::ForceHideMessage(Ref<SceneObject> message) {
  if (message) AddComponentOnce<Animator>(*message).SetTrigger("close");
  // Leaves time for the closing animation; untouched, a message lasts 1 + 0.25 seconds. It may be
  // destroyed during the wait, hence the second check, but is_shown is cleared either way so that
  // later messages can come.
  co_await Seconds{0.25f};
  if (message) message->SetActive(false);
  is_shown = false;
}

}  // namespace game
