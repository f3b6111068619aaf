/*
 * Follows the tasks of global quests that lie in the event's slots, pays currency for the finished
 * ones, and tells when that currency buys the next reward. Handlers subscribed in the constructor
 * keep, for each slot, the progress that the player has not seen; the progress popup picks the
 * largest entry from there. The answer to whether the window should open joins three things: an
 * exchange within reach, a finished task not yet seen, and a quest that has begun anew. A slot's
 * quest is looked up at each call, because a sequence moves on from quest to quest. Those lookups
 * need the quest system to be there, while the constructor does without it.
 */
#include "events/families/gvnt_with_quest_rewards.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/l.h"
#include "events/families/decor_shop_event.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/progress/gvnt_special_progress.h"
#include "match3/session/quest_progress.h"
#include "progression/global_quests/global_quest_extensions.h"
#include "progression/global_quests/global_quest_system.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/live_event_events.h"
#include "records/analytics/progress_events.h"
#include "records/progression/global_quests.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "save/configs.h"

namespace game {
namespace {

// The getters below hand out references to these lists, so they have to live as long as the
// program. They also decide which items of a shop count when the place of a reward in it is looked
// up.
const ItemTypes SHOP_ITEM_TYPES{&ProtoGeoSocietyDecor::TABLE, &ProtoFestiveDecor::TABLE},
    SPECIAL_SHOP_ITEM_TYPES{&ProtoBoosterBox::TABLE};

// A quest that has finished or spoiled still counts until the player has seen that, so its last
// progress is not lost.
bool IsLookedAt(const GlobalQuest& quest) {
  return !quest.IsInactive() && !quest.IsSeenFinished() && !quest.IsSeenSpoiled();
}

bool HasNews(const GlobalQuestTask& task) {
  return task.GetCumulativeProgress() != task.GetLastSeenProgress();
}

// A quest of a sequence is matched by the sequence alone. The slot thus stays the same when the
// sequence goes on to its next quest, whose own id differs.
bool BelongsTo(const ConfGvntQuestTaskSlot& slot, const ConfGlobalQuest& quest) {
  return GlobalQuestExtensions::HasSequence(quest) ? slot.quest_sequence == quest.quest_sequence
                                                   : slot.quest_id == quest.id;
}

}  // namespace

GvntWithQuestRewards::GvntWithQuestRewards(GvntHub& hub, const GvntInfo& info, const ConfGvntGeoSociety& config)
    : GvntBase(hub, info, config),
      GvntListedCutscenes(config.cutscenes),
      config(config),
      shop(hub.configs->Get<ConfGvntDecorShop>(config.rewards)) {
  // Without a quest system the map stays empty and the tracker spec stays null, as ListenToQuests
  // is what sets it.
  if (hub.global_quests) ListenToQuests();
}

void GvntWithQuestRewards::ListenToQuests() {
  GlobalQuestSystem& quests = *hub.global_quests;
  quest_task_tracker_spec = hub.configs->Find<ConfGlobalQuestTaskTracker>(config.quest_task_tracker_id);
  // The handlers hold this, so their subscriptions must not outlive the event. on_quests is the
  // last member declared and therefore the first destroyed, before the map that the handlers write
  // to.
  on_quests.push_back(quests.OnQuestTaskProgressChanged.Subscribe(
      [this](GlobalQuest& quest, GlobalQuestTask& task) { ConsiderNewTaskProgress(quest, task); }));
  on_quests.push_back(quests.OnQuestTaskLastSeenProgressChanged.Subscribe(
      [this](GlobalQuest& quest, GlobalQuestTask& task) { RemoveNewTaskProgress(quest, task); }));
  on_quests.push_back(quests.OnQuestSpoiled.Subscribe([this](GlobalQuest& quest) { RemoveNewTasksProgress(quest); }));
}

void GvntWithQuestRewards::DoRemoteRemove() {
  // The subscriptions go before the map is cleared, so that no handler puts an entry back.
  on_quests.clear();
  slot_index_2_quest_task_progress_map.clear();
}

// The board

const ConfGvntQuestTaskSlot* GvntWithQuestRewards::GetQuestTaskSlotByIndex(std::uint32_t index) const {
  // The index is a field of the slot, not its position in the list, so the slots may stand in any
  // order.
  const auto found = std::ranges::find(GetQuestTaskSlots(), index, &Slot::index);
  return found == GetQuestTaskSlots().end() ? nullptr : &*found;
}

GlobalQuest& GvntWithQuestRewards::GetSlotQuest(const Slot& slot) const {
  GlobalQuestSystem& quests = *hub.global_quests;
  // Sequence 0 means that the slot names its quest itself; else the quest is whichever the
  // sequence has come to, and the same slot may give another one later.
  const bool is_alone = slot.quest_sequence == 0;
  return quests.GetQuestById(is_alone ? slot.quest_id
                                      : quests.GetQuestSequenceById(slot.quest_sequence).GetCurrentQuestId());
}

GlobalQuestTask* GvntWithQuestRewards::GetSlotTask(const Slot& slot) const {
  return GlobalQuestExtensions::GetQuestTaskById(GetSlotQuest(slot), slot.task_id);
}

const ConfGvntQuestTaskSlot* GvntWithQuestRewards::FindQuestTaskSlot(const GlobalQuest& quest,
                                                                     const GlobalQuestTask& task) const {
  // The task id and the quest must both fit. If two slots had the same task, the first would be
  // found, and progress would be kept under that one's index.
  const auto found = std::ranges::find_if(GetQuestTaskSlots(), [&](const Slot& slot) {
    return slot.task_id == task.conf.id && BelongsTo(slot, quest.conf);
  });
  return found == GetQuestTaskSlots().end() ? nullptr : &*found;
}

// The slots are copied, in the order of the board, so the result stays valid apart from the
// config.
std::vector<ConfGvntQuestTaskSlot> GvntWithQuestRewards::FindQuestSlots(const GlobalQuest& quest) const {
  std::vector<Slot> slots;
  std::ranges::copy_if(GetQuestTaskSlots(), std::back_inserter(slots),
                       [&](const Slot& slot) { return BelongsTo(slot, quest.conf); });
  return slots;
}

// Progress that the player has not seen yet

void GvntWithQuestRewards::ConsiderNewTaskProgress(const GlobalQuest& quest, const GlobalQuestTask& task) {
  // The entry is replaced, not added to, since the difference already covers all that is unseen.
  // With 4 seen, progress 7 stores 3, and progress 9 then stores 5. Tasks that lie in no slot are
  // ignored.
  if (const Slot* const slot = FindQuestTaskSlot(quest, task))
    slot_index_2_quest_task_progress_map[slot->index] = task.GetCumulativeProgress() - task.GetLastSeenProgress();
}

void GvntWithQuestRewards::RemoveNewTaskProgress(const GlobalQuest& quest, const GlobalQuestTask& task) {
  if (const Slot* const slot = FindQuestTaskSlot(quest, task)) slot_index_2_quest_task_progress_map.erase(slot->index);
}

// A spoiled quest takes back what its tasks have gained, so the popup does not show it.
void GvntWithQuestRewards::RemoveNewTasksProgress(const GlobalQuest& quest) {
  for (const GlobalQuest::TaskPtr& task : quest.tasks) RemoveNewTaskProgress(quest, *task);
}

std::pair<std::uint32_t, std::uint32_t> GvntWithQuestRewards::GetMaxProgressQuestTaskSlot() const {
  // The pair begins as two zeros, which is also the answer when nothing fits. Only larger progress
  // replaces it, so on a tie the lowest index wins: 3, 5 and 5 in slots 1, 2 and 4 give slot 2
  // with 5.
  std::pair<std::uint32_t, std::uint32_t> best;
  for (const auto& [index, progress] : slot_index_2_quest_task_progress_map) {
    // The indexes in the map were taken from slots of this same config, so the slot is found
    // again.
    const Slot& slot = *GetQuestTaskSlotByIndex(index);
    const GlobalQuestTask* const task = IsLookedAt(GetSlotQuest(slot)) ? GetSlotTask(slot) : nullptr;
    // Complete tasks are left out here, because HasNotSeenQuestTaskProgress looks after them.
    if (task && !task->IsComplete() && HasNews(*task) && progress > best.second) best = {index, progress};
  }
  return best;
}

GlobalQuestTask* GvntWithQuestRewards::NewProgressPopupGet() {
  // The window is about to show all progress itself, so the popup gives way and its entries are
  // dropped.
  if (NeedShowUI()) {
    NewProgressPopupReset();
    return nullptr;
  }
  const auto [index, progress] = GetMaxProgressQuestTaskSlot();
  if (progress == 0) return nullptr;
  const Slot& slot = *GetQuestTaskSlotByIndex(index);
  // IsLookedAt did not ask whether the quest is active, so it is asked here before a popup comes.
  GlobalQuestTask* const task = GetSlotQuest(slot).IsActive() ? GetSlotTask(slot) : nullptr;
  return task && HasNews(*task) ? task : nullptr;
}

GlobalQuestTask* GvntWithQuestRewards::FindNotSeenTask(const Slot& slot) const {
  GlobalQuestTask* const task = IsLookedAt(GetSlotQuest(slot)) ? GetSlotTask(slot) : nullptr;
  return task && task->IsComplete() && !task->IsSeenComplete() ? task : nullptr;
}

bool GvntWithQuestRewards::HasNotSeenQuestTaskProgress() const {
  return std::ranges::any_of(GetQuestTaskSlots(), [this](const Slot& slot) { return FindNotSeenTask(slot); });
}

// This pays, but does not mark the task as seen. Whoever calls it has to do that, or the same task
// can be paid again.
void GvntWithQuestRewards::ClaimTaskReward(const GlobalQuest& quest, const GlobalQuestTask& task) const {
  auto event = GameAnalytics::MakeEvent<EventGlobalQuestTaskComplete>();
  event.quest_id = quest.conf.id;
  event.quest_task_id = task.conf.id;
  event.quest_task_generated_id = task.GetGeneratedId();
  GameAnalytics::EventBegin(event);
  // The inventory changes between EventBegin and EventCommit; keep the Add inside the two.
  hub.inventory->Add(std::uint32_t(shop.currency), task.conf.reward);
  GameAnalytics::EventCommit();
}

void GvntWithQuestRewards::ClaimNotSeenTasks() const {
  for (const Slot& slot : GetQuestTaskSlots()) {
    GlobalQuestTask* const found = FindNotSeenTask(slot);
    if (!found) continue;
    const auto task = found->shared_from_this();  // its quest may let go of it
    ClaimTaskReward(GetSlotQuest(slot), *task);
    // The mark comes after the payment. Without it FindNotSeenTask would find the task at the next
    // call and it would be paid twice.
    task->SetLastSeenProgress(task->GetCumulativeProgress());
  }
}

// A quest whose time is up begins anew when the player has seen so.
bool GvntWithQuestRewards::HasNotSeenReactivatedQuest() const {
  return std::ranges::any_of(GetQuestTaskSlots(), [this](const Slot& slot) {
    const GlobalQuest& quest = GetSlotQuest(slot);
    // A spoiled quest counts as long as it is spoiled, whereas an active one counts until its new
    // start has been seen.
    return quest.IsSpoiled() || (quest.IsActive() && !quest.IsSeenReactivated());
  });
}

// A player who has looked at a reward and left it is not led there again before the next level.
bool GvntWithQuestRewards::NeedShowUI() const {
  const bool can_exchange =
      GvntExtensions::IsSpecialShopMode(*this) ? CanExchangeCurrentSpecialReward() : CanExchangeCurrentReward();
  // SetUISeen holds back an exchange until OnLevelStart clears the flag. Finished tasks are not
  // held back by it, and a quest that begins anew matters only while the event runs.
  return (can_exchange && !has_offered_exchange) || HasNotSeenQuestTaskProgress() ||
         (HasNotSeenReactivatedQuest() && !GvntExtensions::IsFinishedOrTimedOut(*this));
}

// Exchanges

bool GvntWithQuestRewards::CanExchangeCurrentReward() const {
  // The next price is asked for only while rewards are left. No price means no exchange, which is
  // not the same as a free one.
  const auto* const price = progress().IsProgressCompleted() ? nullptr : progress().GetNextRewardPrice();
  return price && hub.inventory->Has(*price);
}

// The special shop opens when all main rewards are won.
bool GvntWithQuestRewards::CanExchangeCurrentSpecialReward() const {
  if (!progress().IsProgressCompleted()) return false;
  GvntSpecialProgress& special = hub.special_progress->GetProgress(*this);
  const auto* const price = special.IsProgressCompleted() ? nullptr : special.GetNextRewardPrice();
  return price && hub.inventory->Has(*price);
}

// The same currency that ClaimTaskReward adds to the inventory.
std::uint32_t GvntWithQuestRewards::GetCollectionCurrency() const {
  return std::uint32_t(shop.currency);
}

const ItemTypes& GvntWithQuestRewards::GetShopItemTypes() const {
  return SHOP_ITEM_TYPES;
}

const ItemTypes& GvntWithQuestRewards::GetSpecialShopItemTypes() {
  return SPECIAL_SHOP_ITEM_TYPES;
}

bool GvntWithQuestRewards::HasNewDecor() const {
  // The list is narrower than SHOP_ITEM_TYPES: festive decor belongs to the shop, but is not asked
  // about here.
  return GvntDecorShop::HasNewDecor(*this, *this, {&ProtoGeoSocietyDecor::TABLE});
}

void GvntWithQuestRewards::TrackNewReward(std::uint32_t reward_id) {
  // The main shop is tried first, so a reward that lies in both is reported once, as a main one. A
  // reward of neither shop is not reported.
  if (!TryTrackShopItem(reward_id)) TryTrackSpecialShopItem(reward_id);
}

bool GvntWithQuestRewards::TryTrackShopItem(std::uint32_t reward_id) const {
  const std::int32_t index = GvntExtensions::IndexOfItem(shop, *hub.configs, reward_id, SHOP_ITEM_TYPES);
  if (index == -1) return false;
  auto event = GameAnalytics::MakeEventGvnt<EventGvntNewRewardClaimed>(*this);
  event.reward_id = reward_id;
  event.reward_order = std::uint32_t(index);
  // The count begins at 1, and each shop item that the inventory has adds one: with three of them
  // the event says 4.
  event.current_rewards_amount = 1;
  const auto count = [&](std::int32_t, std::uint32_t id, std::uint32_t, std::int64_t) {
    event.current_rewards_amount += hub.inventory->Has(id, 1);
    return true;
  };
  GvntExtensions::ForeachAllItems(shop, *hub.configs, count, 0, SHOP_ITEM_TYPES);
  GameAnalytics::Event(event);
  return true;
}

bool GvntWithQuestRewards::TryTrackSpecialShopItem(std::uint32_t reward_id) const {
  // Find is used because an event may have no special shop; the index is then -1, as for a reward
  // that the shop does not have.
  const auto* const special = hub.configs->Find<ConfGvntDecorShop>(config.special_rewards);
  const std::int32_t index =
      special ? GvntExtensions::IndexOfItem(*special, *hub.configs, reward_id, SPECIAL_SHOP_ITEM_TYPES) : -1;
  if (index == -1) return false;
  auto event = GameAnalytics::MakeEventGvnt<EventGvntSpecialMilestoneReward>(*this);
  event.milestone_order = std::uint32_t(index);
  GameAnalytics::Event(event);
  return true;
}

// Attempts

float GvntWithQuestRewards::PickCurrentQuestProgressMultiplier(std::int32_t attempt_offset) const {
  return M3Extensions::PickCurrentLevelQuestProgressMultiplier(m3_meta, quest_task_tracker_spec, attempt_offset);
}

float GvntWithQuestRewards::PickNextAttemptQuestProgressMultiplier(std::int32_t attempt_offset) const {
  return PickCurrentQuestProgressMultiplier(attempt_offset + 1);
}

// A multiplier matters only if there is still something to win and an active quest has an
// unfinished task. Otherwise the two methods below answer false without comparing.
bool GvntWithQuestRewards::HasTaskOfUse() const {
  return GvntExtensions::HasMoreToWin(*this) && std::ranges::any_of(GetQuestTaskSlots(), [this](const Slot& slot) {
           const GlobalQuestTask* const task = GetSlotQuest(slot).IsActive() ? GetSlotTask(slot) : nullptr;
           return task && !task->IsComplete();
         });
}

bool GvntWithQuestRewards::QuestProgressWillChangeOnNextAttempt() const {
  return HasTaskOfUse() && PickCurrentQuestProgressMultiplier() != PickNextAttemptQuestProgressMultiplier();
}

bool GvntWithQuestRewards::QuestProgressWillChangeOnNextAttemptAfterLevelStart() const {
  // The offsets are one further than in QuestProgressWillChangeOnNextAttempt: attempts 1 and 2 are
  // compared here, 0 and 1 there.
  return HasTaskOfUse() && PickCurrentQuestProgressMultiplier(1) != PickNextAttemptQuestProgressMultiplier(1);
}

std::string GvntWithQuestRewards::GetQuestProgressMultiplierText() const {
  // The text names double progress by itself and is not made from the multiplier, so the two have
  // to be kept in step.
  return L::T("Победите с первого раза и получите <color=#a8090c>двойной прогресс</color> по заданиям");
}

std::string GvntWithQuestRewards::GetLossQuestProgressMultiplierText() const {
  return L::T("Ой! Если сдашься сейчас,\nпотеряешь двойной прогресс по заданиям!");
}

}  // namespace game
