// A CollectionGroup is a set of up to three collections, with a bonus for whoever has taken the rewards of all.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "progression/collections/collection.h"

namespace game {

struct DataCollection;

class CollectionGroup {
 public:
  CollectionGroup(const ConfCollectionGroup& conf, Configs& configs, const IInventory& inventory);

  std::string title() const { return conf.name(); }
  SettledItems GetRewards() const;  // as far as this player can have them now
  bool IsLocked() const { return status == EnumCollectionStatus::locked; }
  bool IsCollected() const { return status == EnumCollectionStatus::collected; }
  bool IsReceived() const { return status == EnumCollectionStatus::received; }
  bool IsCollectedOrReceived() const { return IsCollected() || IsReceived(); }
  bool HasGroupBonus() const { return !IsReceived() && !GetRewards().empty(); }
  std::int32_t GetCardsCount() const;
  std::int64_t GetCardsClaimed() const;

  void UpdateStatus(std::uint32_t new_card, bool from_joker);

  void SetProgress(const DataCollection& row);
  DataCollection GetProgress() const;

  const ConfCollectionGroup& conf;
  const std::uint32_t id;
  EnumCollectionStatus status = EnumCollectionStatus::locked;
  std::vector<Collection> collections;
};

}  // namespace game
