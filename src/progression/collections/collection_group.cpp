/*
 * The album's status follows from those of its pages: it opens with the first page that does, and
 * is collected when the reward of each page has been taken. The pages are therefore updated before
 * the album looks at them. SetProgress and GetProgress carry the statuses from and to a row of the
 * save.
 */
#include "progression/collections/collection_group.h"

#include <algorithm>
#include <array>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/progress_events.h"
#include "records/save/progress.h"

namespace game {
namespace {

// A page's place in the album picks its field, so the page with index 2 is kept in c3. An index
// must stay below 3, and moving a page within its album gives it another page's saved status.
constexpr std::array SAVED_STATUSES{&DataCollection::c1, &DataCollection::c2, &DataCollection::c3};

}  // namespace

CollectionGroup::CollectionGroup(const ConfCollectionGroup& conf, Configs& configs, const IInventory& inventory)
    : conf(conf), id(conf.id) {
  for (std::size_t i = 0; i < conf.collections.size(); ++i)
    collections.emplace_back(conf.collections[i], configs, inventory, id, std::uint32_t(i));
}

SettledItems CollectionGroup::GetRewards() const {
  return Inventory::OpenBoosterBoxIfExists(conf.rewards, *G::self->conf);
}

std::int32_t CollectionGroup::GetCardsCount() const {
  std::int32_t count = 0;
  for (const Collection& collection : collections) count += collection.GetCardsCount();
  return count;
}

std::int64_t CollectionGroup::GetCardsClaimed() const {
  std::int64_t count = 0;
  for (const Collection& collection : collections) count += collection.GetCardsClaimed();
  return count;
}

void CollectionGroup::UpdateStatus(std::uint32_t new_card, bool from_joker) {
  for (Collection& collection : collections) collection.UpdateStatus(new_card, from_joker);
  // A call moves the album by one step at most. One that opens here is not tested for collected
  // until the next call.
  if (IsLocked()) {
    if (!std::ranges::all_of(collections, &Collection::IsLocked)) status = EnumCollectionStatus::opened;
  } else if (status == EnumCollectionStatus::opened && std::ranges::all_of(collections, &Collection::IsReceived)) {
    status = EnumCollectionStatus::collected;
    auto event = GameAnalytics::MakeCollectionEvent<EventCollectionGroupComplete>();
    event.group_id = id;
    GameAnalytics::Event(event);
  }
}

void CollectionGroup::SetProgress(const DataCollection& row) {
  // The status is set directly, so a loaded album sends no completion event a second time.
  status = row.status;
  for (Collection& collection : collections)
    collection.SetStatus(row.*SAVED_STATUSES[collection.index_in_group], false, true);
}

DataCollection CollectionGroup::GetProgress() const {
  DataCollection row;
  row.id = id;
  row.status = status;
  for (const Collection& collection : collections) row.*SAVED_STATUSES[collection.index_in_group] = collection.status;
  return row;
}

}  // namespace game
