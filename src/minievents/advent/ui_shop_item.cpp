#include "minievents/advent/ui_shop_item.h"

#include <algorithm>

#include "common/g.h"
#include "common/object_tree.h"
#include "engine/canvas/button.h"
#include "engine/canvas/rect_transform.h"
#include "engine/motion/animator.h"
#include "progression/inventory/item_lists.h"
#include "records/events/base.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "save/configs.h"
#include "script/runtime/task_manager.h"
#include "ui/place.h"
#include "ui/players/ui_helper.h"
#include "ui/rewards/item_pictures.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

constexpr float UNLOCK_DELAY = 0.1f, APPLY_DELAY = 0.25f;
constexpr const char *BUY = "buy_btn", *REWARD = "reward_icon", *AMOUNT = "reward_amount_txt", *TIMER = "timer_txt",
                     *MARK = "purchased_mark", *BOX = "box";

}  // namespace

UIShopItem::UIShopItem(Place object, std::int32_t index, const MesaGameplayAdvent& gameplay, IInventory& inventory,
                       std::function<void()> on_buy, OnPullablePrefabUsed on_prefab_used)
    : index(index), widget(object), gameplay(&gameplay), on_prefab_used(std::move(on_prefab_used)) {
  default_reward_icon_size = object[REWARD].As<RectTransform>().Size();
  object["number_txt"].Write(std::to_string(index + 1));
  const ItemAmount price =
      IInventory::MakeItem(gameplay.GetShopCurrency(), gameplay.GetShopItems().at(std::size_t(index)).price);
  price_icon().Draw(UIRewardUtils::GetIcon(price, true), SpriteFit::PreserveHeight);
  object["price_amount_txt"].Write(UIRewardUtils::GetRewardName(price, true));
  SettleReward();
  object[BUY].OnPress(std::move(on_buy));
  inventory_events = inventory.GetEventsHandler().OnEvent.Subscribe(
      [this](const EventsSystem<InventoryEvent>::Payload& payload) { OnInventoryEvent(payload.e); });
  UpdateState();
}

Place UIShopItem::price_icon() const {
  return widget["price_icon"];
}

bool UIShopItem::IsUnlocked() const {
  return gameplay->IsRewardUnlocked(index) && !gameplay->HaveRewardUnlockEvent(index);
}
bool UIShopItem::IsApplied() const {
  return gameplay->IsRewardPurchased(index) && !gameplay->HaveRewardPurchaseEvent(index);
}

// SettleReward shows nothing for a gift that was bought earlier and depended on what the player had then: nobody knows
// any more what it was. It is known to have been clothes if the player would still get them now.
void UIShopItem::SettleReward() {
  const std::vector<ItemAmount>& promised = gameplay->GetShopItems().at(std::size_t(index)).reward;
  reward_ = Inventory::OpenBoosterBoxIfExists(promised, *G::self->conf);
  const bool is_conditional =
      std::ranges::any_of(promised, [](const ItemAmount& item) { return !VEXAExtensions::IsEmpty(item.condition); });
  const bool is_clothes = !reward_.empty() && G::self->conf->Find<ProtoClothesItem>(reward_.front().proto_id);
  if (gameplay->IsRewardPurchased(index) && is_conditional && !is_clothes) reward_.clear();
  SetupRewardIcon();
}

// Clothes lie in a closed box.
void UIShopItem::SetupRewardIcon() {
  const Place icon = widget[REWARD], amount = widget[AMOUNT], box = widget[BOX];
  icon.As<RectTransform>().SetSize(default_reward_icon_size);
  if (reward().empty()) {
    for (SceneObject* part : {icon, amount, box}) part->SetActive(false);
    return;
  }
  const auto [avatars, others] = SeparateAvatarItem(reward(), *G::self->conf);
  const ItemAmount& item = avatars.empty() ? others.front() : avatars.front();
  const ConfBase* const conf = UIRewardUtils::GetConf(item);
  const auto* const clothes = dynamic_cast<const ProtoClothesItem*>(conf);
  icon.Show(!clothes);
  amount.Show(!clothes && avatars.empty());
  box.Show(clothes != nullptr);
  if (const auto* avatar = dynamic_cast<const ProtoGvntPlayerAvatar*>(conf)) {
    SetPlayerAvatarImage(icon, *avatar, PlayerAvatarVariant::SmallIcon, SpriteFit::FitInto, on_prefab_used);
  } else if (clothes) {
    icon.Draw(GetClothesItemIcon(*clothes, G::self->player_inventory->GetTotalAmount(item.proto_id)),
              SpriteFit::FitInto);
  } else {
    icon.Draw(UIRewardUtils::GetIcon(item, true), SpriteFit::FitInto);
    amount.Write(UIRewardUtils::GetRewardName(item, true));
  }
}

// Pictures of clothes follow how many of them there are.
void UIShopItem::OnInventoryEvent(const InventoryEvent& event) {
  const bool is_mine = std::ranges::find(reward(), event.proto_id, &ItemAmount::proto_id) != reward().end();
  if (event.op == InventoryOp::Added && is_mine && G::self->conf->Find<ProtoClothesItem>(event.proto_id))
    SetupRewardIcon();
}

void UIShopItem::Trigger(const char* part, const char* name) const {
  const Place object = *part ? widget[part] : widget;
  if (object->IsActive()) object.As<Animator>().SetTrigger(name);
}

void UIShopItem::Enter(const char* state, Looks looks) {
  Trigger("", state);
  widget[MARK].Show(looks.has_mark);
  widget[TIMER].Hide();
  if (looks.can_buy) widget[BUY].As<Button>().SetEnabled(true);
}

void UIShopItem::UpdateState() {
  if (IsApplied()) {
    Enter("applied", {.has_mark = true});
    Trigger(MARK, "_opened");
    Trigger(BOX, "closed_total");
  } else if (gameplay->IsRewardPurchased(index)) {
    Enter("purchased", {});
    Trigger(BOX, "opened");
  } else if (IsUnlocked()) {
    Enter("unlocked", {.can_buy = true});
    Trigger(BOX, "cancel");
  } else {
    EnterLocked();
  }
}

// The next day to come says when.
void UIShopItem::EnterLocked() {
  Enter("locked", {});
  widget[BUY].As<Button>().SetEnabled(false);
  if (!gameplay->IsRewardUnlocked(index) && gameplay->GetFirstLockedRewardIndex() == index) InitTimer();
}

void UIShopItem::InitTimer() {
  const Place text = widget[TIMER];
  text.Show();
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(text);
  timer.SetEnabled(true);
  timer.Init([this] { return gameplay->GetTimeUntilRewardUnlock(index); });
  timer.on_time_run_out = [timer = Ref(&timer)] {
    timer->SetEnabled(false);
    Place(timer->Owner()).Write("");
  };
}

Task<void> UIShopItem::WaitFor(Ref<SceneObject> object, const char* state) const {
  while (object && object->IsActive() && !AsComponent<Animator>(*object).IsIn(state)) co_await NextFrame{};
}

Task<void> UIShopItem::PlayUnlockAnim() {
  Enter("unlock", {.can_buy = true});
  co_await Seconds{UNLOCK_DELAY};
}

Task<void> UIShopItem::PlayPurchaseAnim() {
  Trigger("", "purchase");
  co_await WaitFor(widget, "purchased");
  const Place box = widget[BOX];
  if (!box->IsActive()) co_return;
  Trigger(BOX, "open");
  co_await WaitFor(box, "opened");
}

Task<void> UIShopItem::PlayApplyAnim() {
  co_await Seconds{APPLY_DELAY};
  Trigger("", "apply");
  Trigger(BOX, "close");
  const Place mark = widget[MARK];
  mark.Show();
  Trigger(MARK, "_open");
  co_await WaitFor(mark, "opened");
}

}  // namespace game
