#include "minievents/gameplay/mesa_gameplay_advent.h"

#include <algorithm>
#include <bit>

#include "analytics/game_analytics.h"
#include "records/analytics/progress_events.h"
#include "records/world/characters.h"
#include "save/configs.h"

namespace game {
namespace {

constexpr std::uint32_t DAY = 86400;

}  // namespace

MesaGameplayAdvent::MesaGameplayAdvent(MesaBase& mesa, const ConfMesaGameplayAdvent& conf)
    : dummy_progress(mesa.hub.configs.Get<ConfCraftClothesDummy>(conf.clothes_dummy), mesa.hub.inventory),
      mesa(mesa),
      conf(conf) {
  mesa.hub.configs.Get<ProtoDress>(GetDummyConf().dress);  // all its windows show it
  inventory_events = inventory().GetEventsHandler().OnEvent.Subscribe(
      [this](const EventsSystem<InventoryEvent>::Payload& payload) { OnInventoryEvent(payload.e); });
}

bool MesaGameplayAdvent::CanPurchase(std::int32_t index) const {
  return inventory().Has(conf.shop_currency, conf.shop_items.at(std::size_t(index)).price);
}

// Time

std::uint32_t MesaGameplayAdvent::GetStartTime() const {
  return mesa.GetPlannedStartTime() != 0 ? mesa.GetPlannedStartTime() : mesa.start_stamp;
}

// A missed day costs nothing. Before a planned start all is open; a run that wasn't planned can't be before its start.
std::int32_t MesaGameplayAdvent::GetUnlockedCount() const {
  const std::uint32_t elapsed =
      mesa.GetPlannedStartTime() != 0 ? mesa.GetCurrentTime() - mesa.GetPlannedStartTime() : mesa.GetTimeSinceStart();
  return GetUnlockedRewardsAmountByDays(std::int32_t(elapsed / DAY));
}

std::int32_t MesaGameplayAdvent::GetUnlockedRewardsAmountByDays(std::int32_t days) const {
  return std::min(days + conf.shop_items_unlock_offset + 1, ItemsCount());
}

std::int32_t MesaGameplayAdvent::GetFirstLockedRewardIndex() const {
  const std::int32_t unlocked = GetUnlockedCount();
  return unlocked < ItemsCount() ? unlocked : -1;
}

std::uint32_t MesaGameplayAdvent::GetUnlockTime(std::int32_t index) const {
  return GetStartTime() + std::uint32_t(std::max(index - conf.shop_items_unlock_offset, 0)) * DAY;
}

std::uint32_t MesaGameplayAdvent::GetTimeUntilRewardUnlock(std::int32_t index) const {
  const std::int32_t first_locked = GetFirstLockedRewardIndex();
  const bool is_locked = first_locked >= 0 && index >= first_locked && index < ItemsCount();
  return is_locked ? GetUnlockTime(index) - mesa.GetCurrentTime() : 0;
}

bool MesaGameplayAdvent::IsInAdditionalTime() const {
  return mesa.GetCurrentTime() <= GetUnlockTime(ItemsCount());
}

void MesaGameplayAdvent::Tick() {
  if (!mesa.IsTutored()) return;
  const std::int32_t count = GetUnlockedCount();
  for (std::int32_t i = 0; i < ItemsCount(); ++i) {
    if (i < count && !IsRewardUnlocked(i)) UnlockReward(i);
    if (i >= count && IsRewardUnlocked(i) && !IsRewardPurchased(i)) LockReward(i);
  }
  TickDummy();
}

void MesaGameplayAdvent::UnlockReward(std::int32_t index) {
  unlocked_rewards_mask |= std::int64_t{1} << index;
  mesa.hub.ui_events.Add<MesaUIEventRewardUnlocked>(mesa, index);
  mesa.funnel.Track(EnumMesaFunnelEvent::RewardUnlocked, index + 1);
}

void MesaGameplayAdvent::LockReward(std::int32_t index) {
  unlocked_rewards_mask &= ~(std::int64_t{1} << index);
  mesa.hub.ui_events.Add<MesaUIEventRewardLocked>(mesa, index);
}

// Shopping

void MesaGameplayAdvent::Purchase(std::int32_t index) {
  if (!CanPurchase(index)) return;
  const std::int32_t progress_was = current_progress;
  const bool in_calendar = IsInAdditionalTime();
  const ConfMesaGameplayAdventShopItem& item = conf.shop_items[std::size_t(index)];
  auto event = GameAnalytics::MakeEventMesa<EventMesaMilestone>(mesa);
  event.milestone_nubmer = index + 1;
  GameAnalytics::EventBegin(event);
  inventory().Spend(conf.shop_currency, item.price);
  inventory().Add(Inventory::OpenBoosterBoxIfExists(item.reward, mesa.hub.configs));
  GameAnalytics::EventCommit();
  applied_rewards_mask |= std::int64_t{1} << index;
  ++current_progress;

  // The dress is shown after all that it was made of.
  MesaUIEventQueue& queue = mesa.hub.ui_events;
  const MesaUIEventQueue::Events own = queue.SelectAll(&mesa);
  const auto dress = std::ranges::find(own, EnumMesaUIEvent::DummyReward, [](const auto& uie) { return uie->type; });
  auto bought = std::make_shared<MesaUIEventMilestoneReached>(mesa, index, progress_was);
  if (dress == own.end())
    queue.Add(std::move(bought));
  else
    queue.Insert(std::size_t(dress - own.begin()), std::move(bought));
  mesa.funnel.Track(EnumMesaFunnelEvent::RewardPurchased, index + 1, false, in_calendar);
  TickDummy();
}

void MesaGameplayAdvent::SewPaidDress() {
  for (const ConfCraftClothesDummyElement& part : dummy_progress.conf.craft_elements)
    if (inventory().Has(part.recipe.proto_id, part.recipe.amount)) dummy_progress.SetItemApplied(part.id, true);
  TickDummy();
}

void MesaGameplayAdvent::TickDummy() {
  if (is_dress_sewn || !dummy_progress.CanCraft()) return;
  auto event = GameAnalytics::MakeEventMesa<EventMesaMilestone>(mesa);
  event.milestone_nubmer = ItemsCount() + 1;
  GameAnalytics::EventBegin(event);
  dummy_progress.Craft();
  GameAnalytics::EventCommit();
  mesa.hub.ui_events.Add<MesaUIEventDummyReward>(mesa);
  is_dress_sewn = true;
}

std::int64_t MesaGameplayAdvent::CalcNotPurchasedRewardsPrice() const {
  std::int64_t price = 0;
  for (std::int32_t i = 0; i < ItemsCount(); ++i)
    if (!IsRewardPurchased(i)) price += conf.shop_items[std::size_t(i)].price;
  return price;
}

std::int64_t MesaGameplayAdvent::GetRemainingCurrencyToComplete() const {
  return std::max<std::int64_t>(0, CalcNotPurchasedRewardsPrice() - inventory().GetTotalAmount(conf.shop_currency));
}

void MesaGameplayAdvent::OnInventoryEvent(const InventoryEvent& event) {
  if (event.proto_id != conf.shop_currency) return;
  if (event.op == InventoryOp::Spent) return OnCurrencySpent(event.amount);
  ReportAffordableRewards();
  OnCurrencyEarned(event.amount);
}

void MesaGameplayAdvent::ReportAffordableRewards() {
  for (std::int32_t i = 0; i < ItemsCount(); ++i)
    if (CanPurchase(i)) mesa.funnel.Track(EnumMesaFunnelEvent::RewardCanBePurchased, i + 1);
}

bool MesaGameplayAdvent::HaveRewardUnlockEvent(std::int32_t index) const {
  return std::ranges::any_of(mesa.hub.ui_events.SelectAll<MesaUIEventRewardUnlocked>(mesa),
                             [index](const auto& uie) { return uie->reward_index() == index; });
}

bool MesaGameplayAdvent::HaveRewardPurchaseEvent(std::int32_t index) const {
  return std::ranges::any_of(mesa.hub.ui_events.SelectAll<MesaUIEventMilestoneReached>(mesa),
                             [index](const auto& uie) { return uie->milestone_index() == index; });
}

// A run

void MesaGameplayAdvent::Reset() {
  current_progress = 0;
  GameAnalytics::EventBegin(GameAnalytics::MakeEventMesa<EventMesaReset>(mesa));
  inventory().SetTotalAmount(conf.shop_currency, 0);
  GameAnalytics::EventCommit();
  GameAnalytics::EventBegin(GameAnalytics::MakeEventMesa<EventMesaReset>(mesa));
  for (const ItemAmount& part : dummy_progress.conf.craft_recipe) inventory().SetTotalAmount(part.proto_id, 0);
  GameAnalytics::EventCommit();
  unlocked_rewards_mask = applied_rewards_mask = dummy_progress.applied_dummy_parts_mask = 0;
  is_dress_sewn = false;
}

// The lesson has the player buy the first gift.
void MesaGameplayAdvent::OnTutorialStart() {
  for (const EnumMesaUIEvent type :
       {EnumMesaUIEvent::RewardUnlocked, EnumMesaUIEvent::MilestoneReached, EnumMesaUIEvent::DummyReward})
    mesa.hub.ui_events.RemoveAllRelated(mesa, type);
  Reset();
  if (conf.shop_items.empty()) return;
  GameAnalytics::EventBegin(GameAnalytics::MakeEventMesa<EventMesaReset>(mesa));
  inventory().Add(conf.shop_currency, conf.shop_items.front().price);
  GameAnalytics::EventCommit();
  UnlockReward(0);
}

void MesaGameplayAdvent::Save(DataMesaState& row) const {
  row.current_progress = current_progress;
  row.milestones_mask = unlocked_rewards_mask;
  row.applied_milestones_mask = applied_rewards_mask | std::int64_t{is_dress_sewn} << ItemsCount();
  row.levels_mask = dummy_progress.applied_dummy_parts_mask;
}

// Load tells the dress's bit from the gifts', though an update may have changed how many of these there are: it is the
// last one, and there if more bits are set than gifts were bought.
void MesaGameplayAdvent::Load(const DataMesaState& row) {
  auto bought = std::uint64_t(row.applied_milestones_mask);
  is_dress_sewn = std::popcount(bought) > row.current_progress;
  if (is_dress_sewn) bought -= std::bit_floor(bought);
  bought &= (std::uint64_t{1} << ItemsCount()) - 1;
  applied_rewards_mask = std::int64_t(bought);
  current_progress = std::popcount(bought);
  unlocked_rewards_mask = row.milestones_mask;
  dummy_progress.applied_dummy_parts_mask = row.levels_mask;
}

}  // namespace game
