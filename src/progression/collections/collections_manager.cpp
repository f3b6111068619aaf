/*
 * The albums are built from the configuration, Load gives them their saved statuses, and the first
 * Tick brings them up to date with the inventory and the level. From then on, cards added to the
 * inventory move them forward through a subscription. Rewards are paid when CollectCollection or
 * CollectCollectionsGroup is called, and those set the status to received, which keeps a second
 * call from paying again. Save writes the albums together with the rows of former ones.
 */
#include "progression/collections/collections_manager.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "common/g.h"
#include "core/collections.h"
#include "progression/collections/collection_dlc_lock.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/progress_events.h"
#include "records/progression/items.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "script/runtime/conditions.h"
#include "world/festival/festival_zone_registry.h"
#include "world/festival/festive_decor_state.h"

namespace game {
namespace {

// A row with nothing but locked statuses says no more than a new album does, so it is left out of
// the save.
bool CanSave(const DataCollection& row) {
  const auto statuses = {row.status, row.c1, row.c2, row.c3};
  return std::ranges::any_of(statuses, [](auto status) { return status != EnumCollectionStatus::locked; });
}

bool IsOwing(const CollectionGroup& album) {
  return std::ranges::any_of(album.collections, &Collection::IsCollected) ||
         (album.IsCollected() && !album.conf.rewards.empty());
}

}  // namespace

CollectionsManager::CollectionsManager(Configs& configs, IInventory& inventory)
    : conf(SettingsOf<ConfCollections>(configs, "@collection/collections")),
      configs(configs),
      inventory(inventory),
      dlc_lock(std::make_unique<CollectionDLCLock>()) {
  for (const std::uint32_t id : conf.all) groups.emplace_back(configs.Get<ConfCollectionGroup>(id), configs, inventory);
  // Only additions count, so taking spare cards away changes no status. The subscription is the
  // last member and is therefore destroyed first, before the groups that its callback uses.
  inventory_changes = inventory.GetEventsHandler().OnEvent.Subscribe([this](const auto& change) {
    if (change.e.op == InventoryOp::Added && this->configs.Find<ConfCollectionItem>(change.e.proto_id))
      UpdateProgress(change.e.proto_id);
  });
}

// The destructor stands here because the header only declares CollectionDLCLock, and a unique_ptr
// needs the whole type to delete it.
CollectionsManager::~CollectionsManager() = default;

void CollectionsManager::Tick() {
  const bool is_first = !std::exchange(has_caught_up, true);
  // IsEnabled is not asked here on the first tick, nor once the albums have started. Albums that
  // are enabled on the first tick start without a report. If they become enabled later, say on
  // tick 50, CatchUp runs a second time and the step is reported once.
  const bool has_begun = !is_first && !is_started && IsEnabled();
  if (is_first || has_begun) CatchUp();
  if (has_begun) ReportStep(Step::Enabled);
}

void CollectionsManager::ReportStep(Step step) {
  auto event = GameAnalytics::MakeCollectionEvent<EventCollectionsSteps>();
  event.step = std::uint8_t(step);
  GameAnalytics::Event(event);
}

// CatchUp does what needs the player's items and level, which are known only when the whole save has been loaded. Cards
// that were left unopened in the last run are opened unseen. They wait until there are albums, since nothing could be
// drawn before.
void CollectionsManager::CatchUp() {
  // The pages must open first, since cards are drawn from open ones.
  UpdateProgress(0);
  const auto unopened = std::uint32_t(EnumStock::COLLECTION_CARD);
  if (inventory.Has(unopened, 1) && IsEnabled())
    ReplaceFakeCardsToRealCards(IInventory::MakeItem(unopened, inventory.GetTotalAmount(unopened)));
  else
    ReplaceDuplicates();
  is_started = IsEnabled();
}

bool CollectionsManager::CanStart() const {
  return CheckVEXACondition(conf.start_condition);
}

bool CollectionsManager::IsEnabled() const {
  // The lock is asked first, so the download may start before the start condition holds.
  return !dlc_lock->CheckLocked() && CanStart();
}

bool CollectionsManager::CheckLockedByDLC(std::uint32_t group_id) const {
  return dlc_lock->CheckLocked(group_id);
}

bool CollectionsManager::NeedToShowMark() const {
  return std::ranges::any_of(groups, [](const CollectionGroup& group) {
    return !group.IsLocked() && !group.IsReceived() &&
           std::ranges::any_of(group.collections, [](const Collection& one) { return one.NeedToShowMark(); });
  });
}

std::uint32_t CollectionsManager::GetCurLevelNum() {
  return StatsUtil::GetMainPlaythroughM3LevelNumber();
}

void CollectionsManager::UpdateProgress(std::uint32_t new_card) {
  const bool from_joker = Contains(cards_from_jokers, new_card);
  for (CollectionGroup& group : groups) group.UpdateStatus(new_card, from_joker);
}

void CollectionsManager::UpdateGroupStatus(std::uint32_t group_id) {
  if (CollectionGroup* group = GetGroup(group_id)) group->UpdateStatus(0, false);
}

// Grant also finds a place for the pieces of decor.
void CollectionsManager::Grant(const SettledItems& rewards) {
  inventory.Add(rewards);
  for (const ItemAmount& reward : rewards) {
    if (const auto* piece = configs.Find<ProtoFestiveDecor>(reward.proto_id)) FestiveDecorState::FillEmptySlot(*piece);
    G::self->festival_zones->WelcomePiece(reward.proto_id);
  }
}

SettledItems CollectionsManager::CollectCollection(Collection& collection) {
  if (!collection.IsCollected()) return {};
  // The rewards are settled before anything is granted, because the answer depends on what the
  // player can have now. The same list is then granted and returned.
  SettledItems rewards = collection.GetRewards();
  // The test is on the configured rewards, not on the settled ones. If this player can have none
  // of them, the event is still sent and the cards still bring their decor.
  if (!collection.conf.rewards.empty()) {
    auto event = GameAnalytics::MakeCollectionEvent<EventCollectedCollection>();
    event.group_id = collection.group_id;
    event.index_in_group = collection.index_in_group;
    GameAnalytics::EventBegin(event);
    Grant(rewards);
    // Decor that the player has already is not given twice. What is granted here is not part of
    // the returned rewards.
    for (const ConfCollectionItem* card : collection.cards)
      if (card->decor != 0 && inventory.Has(card->id, 1) && !inventory.Has(card->decor, 1))
        Grant({SettledItem(card->decor, 1)});
    GameAnalytics::EventCommit();
  }
  // The page must be received before its album is updated, or the last page would not complete it.
  collection.SetStatus(EnumCollectionStatus::received);
  UpdateGroupStatus(collection.group_id);
  return rewards;
}

SettledItems CollectionsManager::CollectCollectionsGroup(CollectionGroup& group) {
  if (!group.IsCollected()) return {};
  SettledItems rewards = group.GetRewards();
  if (!rewards.empty()) {
    auto event = GameAnalytics::MakeCollectionEvent<EventCollectedCollectionsGroup>();
    event.group_id = group.id;
    GameAnalytics::EventBegin(event);
    Grant(rewards);
    GameAnalytics::EventCommit();
  }
  group.status = EnumCollectionStatus::received;
  return rewards;
}

// The pointer leads into the vector, which Load may make grow, so it must not be kept across a
// load. If an id is listed twice, the first album answers.
CollectionGroup* CollectionsManager::GetGroup(std::uint32_t id) {
  const auto group = std::ranges::find(groups, id, &CollectionGroup::id);
  return group == groups.end() ? nullptr : &*group;
}

std::int32_t CollectionsManager::GetGroupsClaimed() const {
  return std::int32_t(std::ranges::count_if(groups, &CollectionGroup::IsCollectedOrReceived));
}

std::int32_t CollectionsManager::GetCardsCount() const {
  std::int32_t count = 0;
  for (const CollectionGroup& group : groups) count += group.GetCardsCount();
  return count;
}

std::int64_t CollectionsManager::GetCardsClaimed() const {
  std::int64_t count = 0;
  for (const CollectionGroup& group : groups) count += group.GetCardsClaimed();
  return count;
}

std::int64_t CollectionsManager::GetJokerCount() const {
  return inventory.GetTotalAmount(EnumStock::JOKER);
}

std::int64_t CollectionsManager::GetJokerTokensCount() const {
  return inventory.GetTotalAmount(EnumStock::JOKER_TOKENS);
}

// An album that an update has taken off the list stays until its rewards are taken. It may come back, and pays only
// once.
void CollectionsManager::Load(DataGame& state) {
  joker_cards_last_seen = GetJokerTokensCount();
  of_former_albums.clear();
  for (const DataCollection& row : state.collections) {
    if (CollectionGroup* group = GetGroup(row.id)) {
      group->SetProgress(row);
    } else if (const auto* former = configs.Find<ConfCollectionGroup>(row.id)) {
      // The album is added before it is known whether it stays, because IsOwing needs its pages
      // with their statuses. If nothing is owed, it goes again and its row alone is kept for Save.
      groups.emplace_back(*former, configs, inventory).SetProgress(row);
      if (IsOwing(groups.back())) continue;
      groups.pop_back();
      of_former_albums.push_back(row);
    }
  }
}

void CollectionsManager::Save(DataGame& state) {
  // Former rows are written back unchanged. An owing album is among the groups, so its row comes
  // from the loop.
  state.collections = of_former_albums;
  for (const CollectionGroup& group : groups)
    if (const DataCollection row = group.GetProgress(); CanSave(row)) state.collections.push_back(row);
}

}  // namespace game
