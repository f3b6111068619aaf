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
#include "ui/players/ui_helper.h"
#include "ui/rewards/item_pictures.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

constexpr float UNLOCK_DELAY = 0.1f, APPLY_DELAY = 0.25f;
constexpr const char *BUY = "buy_btn", *REWARD = "reward_icon", *AMOUNT = "reward_amount_txt", *TIMER = "timer_txt",
                     *MARK = "purchased_mark", *BOX = "box";

}  // namespace

UIShopItem::UIShopItem(SceneObject& object, std::int32_t index, const MesaGameplayAdvent& gameplay,
                       IInventory& inventory, std::function<void()> on_buy, OnPullablePrefabUsed on_prefab_used)
    : index(index), widget(&object), gameplay(&gameplay), on_prefab_used(std::move(on_prefab_used)) {
  default_reward_icon_size = GetChild<RectTransform>(object, REWARD).Size();
  UIExtensions::ChildText(object, "number_txt", std::to_string(index + 1));
  const ItemAmount price =
      IInventory::MakeItem(gameplay.GetShopCurrency(), gameplay.GetShopItems().at(std::size_t(index)).price);
  UIExtensions::SetImage(price_icon(), UIRewardUtils::GetIcon(price, true), UIExtensions::SpriteFit::PreserveHeight);
  UIExtensions::ChildText(object, "price_amount_txt", UIRewardUtils::GetRewardName(price, true));
  SetupRewardIcon();
  UI::MakeButton(GetChild(object, BUY), std::move(on_buy));
  inventory_events_ = inventory.GetEventsHandler().OnEvent.Subscribe(
      [this](const EventsSystem<InventoryEvent>::Payload& payload) { OnInventoryEvent(payload.e); });
  UpdateState();
}

SceneObject& UIShopItem::price_icon() const {
  return GetChild(*widget, "price_icon");
}

bool UIShopItem::IsUnlocked() const {
  return gameplay->IsRewardUnlocked(index) && !gameplay->HaveRewardUnlockEvent(index);
}
bool UIShopItem::IsApplied() const {
  return gameplay->IsRewardPurchased(index) && !gameplay->HaveRewardPurchaseEvent(index);
}

// Clothes lie in a closed box.
void UIShopItem::SetupRewardIcon() {
  SceneObject &icon = GetChild(*widget, REWARD), &amount = GetChild(*widget, AMOUNT), &box = GetChild(*widget, BOX);
  AsComponent<RectTransform>(icon).SetSize(default_reward_icon_size);
  const auto [avatars, others] = SeparateAvatarItem(reward(), *G::self->conf);
  const ItemAmount& item = avatars.empty() ? others.front() : avatars.front();
  const ConfBase* const conf = UIRewardUtils::GetConf(item);
  const auto* const clothes = dynamic_cast<const ProtoClothesItem*>(conf);
  icon.SetActive(!clothes);
  amount.SetActive(!clothes && avatars.empty());
  box.SetActive(clothes != nullptr);
  if (const auto* avatar = dynamic_cast<const ProtoGvntPlayerAvatar*>(conf)) {
    SetPlayerAvatarImage(icon, *avatar, PlayerAvatarVariant::SmallIcon, UIExtensions::SpriteFit::FitInto,
                         on_prefab_used);
  } else if (clothes) {
    UIExtensions::SetImage(icon, GetClothesItemIcon(*clothes, G::self->player_inventory->GetTotalAmount(item.proto_id)),
                           UIExtensions::SpriteFit::FitInto);
  } else {
    UIExtensions::SetImage(icon, UIRewardUtils::GetIcon(item, true), UIExtensions::SpriteFit::FitInto);
    UIExtensions::SetText(&amount, UIRewardUtils::GetRewardName(item, true));
  }
}

// Pictures of clothes follow how many of them there are.
void UIShopItem::OnInventoryEvent(const InventoryEvent& event) {
  const bool is_mine = std::ranges::find(reward(), event.proto_id, &ItemAmount::proto_id) != reward().end();
  if (event.op == InventoryOp::Added && is_mine && G::self->conf->Find<ProtoClothesItem>(event.proto_id))
    SetupRewardIcon();
}

void UIShopItem::Trigger(const char* part, const char* name) const {
  SceneObject& object = *part ? GetChild(*widget, part) : *widget;
  if (object.IsActive()) AsComponent<Animator>(object).SetTrigger(name);
}

void UIShopItem::Enter(const char* state, bool has_mark, bool can_buy) {
  Trigger("", state);
  GetChild(*widget, MARK).SetActive(has_mark);
  GetChild(*widget, TIMER).SetActive(false);
  if (can_buy) GetChild<Button>(*widget, BUY).SetEnabled(true);
}

void UIShopItem::UpdateState() {
  if (IsApplied()) {
    Enter("applied", true, false);
    Trigger(MARK, "_opened");
    Trigger(BOX, "closed_total");
  } else if (gameplay->IsRewardPurchased(index)) {
    Enter("purchased", false, false);
    Trigger(BOX, "opened");
  } else if (IsUnlocked()) {
    Enter("unlocked", false, true);
    Trigger(BOX, "cancel");
  } else {
    EnterLocked();
  }
}

// The next day to come says when.
void UIShopItem::EnterLocked() {
  Enter("locked", false, false);
  GetChild<Button>(*widget, BUY).SetEnabled(false);
  if (!gameplay->IsRewardUnlocked(index) && gameplay->GetFirstLockedRewardIndex() == index) InitTimer();
}

void UIShopItem::InitTimer() {
  SceneObject& text = GetChild(*widget, TIMER);
  text.SetActive(true);
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(text);
  timer.SetEnabled(true);
  timer.Init([this] { return gameplay->GetTimeUntilRewardUnlock(index); });
  timer.on_time_run_out = [timer = Ref(&timer)] {
    timer->SetEnabled(false);
    UIExtensions::SetText(&timer->Owner(), "");
  };
}

Task<void> UIShopItem::WaitFor(Ref<SceneObject> object, const char* state) const {
  while (object && object->IsActive() && !AsComponent<Animator>(*object).IsIn(state)) co_await NextFrame{};
}

Task<void> UIShopItem::PlayUnlockAnim() {
  Enter("unlock", false, true);
  co_await Seconds{UNLOCK_DELAY};
}

Task<void> UIShopItem::PlayPurchaseAnim() {
  Trigger("", "purchase");
  co_await WaitFor(widget, "purchased");
  SceneObject& box = GetChild(*widget, BOX);
  if (!box.IsActive()) co_return;
  Trigger(BOX, "open");
  co_await WaitFor(&box, "opened");
}

Task<void> UIShopItem::PlayApplyAnim() {
  co_await Seconds{APPLY_DELAY};
  Trigger("", "apply");
  Trigger(BOX, "close");
  SceneObject& mark = GetChild(*widget, MARK);
  mark.SetActive(true);
  Trigger(MARK, "_open");
  co_await WaitFor(&mark, "opened");
}

}  // namespace game
