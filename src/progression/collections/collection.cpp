/*
 * A page keeps no count of its own: how many of its cards the player has is read from the
 * inventory at each question. UpdateStatus compares that count and the player's level with the
 * configuration and moves the status on through SetStatus, which also reports it, unless the
 * status comes from a save.
 */
#include "progression/collections/collection.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "core/collections.h"
#include "progression/collections/collections_manager.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/progress_events.h"
#include "save/known_records.h"

namespace game {

Collection::Collection(const ConfCollection& conf, Configs& configs, const IInventory& inventory,
                       std::uint32_t group_id, std::uint32_t index_in_group)
    : conf(conf),
      cards(KnownRecords<ConfCollectionItem>(configs, conf.cards)),
      group_id(group_id),
      index_in_group(index_in_group),
      inventory(inventory) {}

std::int64_t Collection::GetCardsClaimed() const {
  return std::ranges::count_if(cards, [this](const auto* card) { return inventory.Has(card->id, 1); });
}

SettledItems Collection::GetRewards() const {
  return Inventory::OpenBoosterBoxIfExists(conf.rewards, *G::self->conf);
}

void Collection::UpdateStatus(std::uint32_t new_card, bool from_joker) {
  // The total must be exactly 1, so a first copy is news and a second one, which makes it 2, is
  // not.
  if (std::ranges::count(cards, new_card, &ConfCollectionItem::id) > 0 && inventory.GetTotalAmount(new_card) == 1) {
    AddUnique(new_cards, new_card);
    has_news = true;
  }
  // This step and the next are no alternatives. A page whose cards all came while it was locked
  // passes through opened to collected in one call, and both events are sent.
  if (IsLocked() && CollectionsManager::GetCurLevelNum() >= conf.min_level) {
    SetStatus(EnumCollectionStatus::opened);
    has_news = true;
  }
  if (IsOpened() && IsClaimed()) {
    SetStatus(EnumCollectionStatus::collected, from_joker);
    has_news = true;
  }
}

template <class Report>
Report Collection::MakeReport() const {
  auto event = GameAnalytics::MakeCollectionEvent<Report>();
  event.group_id = group_id;
  event.index_in_group = index_in_group;
  return event;
}

void Collection::SetStatus(EnumCollectionStatus new_status, bool use_parcel, bool synced) {
  const bool has_changed = std::exchange(status, new_status) != new_status;
  if (synced) has_news = IsCollected();  // its reward still waits
  if (!has_changed || synced) return;
  if (IsOpened()) GameAnalytics::Event(MakeReport<EventCollectionOpen>());
  if (IsCollected()) {
    auto event = MakeReport<EventCollectionComplete>();
    event.use_parcel = use_parcel;
    GameAnalytics::Event(event);
  }
}

bool Collection::NeedToShowMark(std::uint32_t card_id) {
  // The erase answers the first question with true and a repeated one with false.
  return std::erase(new_cards, card_id) > 0;
}

}  // namespace game
