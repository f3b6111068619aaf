// A Collection is one page of cards. It opens at its level, is collected when the player holds all of its cards, and
// received when its reward has been taken.
#pragma once

#include <cstdint>
#include <vector>

#include "common/settled_items.h"
#include "records/progression/collections.h"
#include "records/save/progress_enums.h"

namespace game {

class Configs;
class IInventory;

class Collection {
 public:
  Collection(const ConfCollection& conf, Configs& configs, const IInventory& inventory, std::uint32_t group_id,
             std::uint32_t index_in_group);

  bool IsLocked() const { return status == EnumCollectionStatus::locked; }
  bool IsOpened() const { return status == EnumCollectionStatus::opened; }
  bool IsCollected() const { return status == EnumCollectionStatus::collected; }
  bool IsReceived() const { return status == EnumCollectionStatus::received; }
  bool IsClaimed() const { return GetCardsClaimed() == GetCardsCount(); }
  std::int32_t GetCardsCount() const { return std::int32_t(cards.size()); }
  std::int64_t GetCardsClaimed() const;
  SettledItems GetRewards() const;  // as far as this player can have them now

  void UpdateStatus(std::uint32_t new_card, bool from_joker);  // 0: no card in particular
  void SetStatus(EnumCollectionStatus new_status, bool use_parcel = false, bool synced = false);  // synced: unreported

  bool NeedToShowMark() const { return has_news && !IsLocked(); }
  void ResetMark() { has_news = false; }
  bool NeedToShowMark(std::uint32_t card_id);  // once for each new card

  const ConfCollection& conf;
  const std::vector<const ConfCollectionItem*> cards;  // those of its cards that the content still has
  const std::uint32_t group_id, index_in_group;
  EnumCollectionStatus status = EnumCollectionStatus::locked;

 private:
  template <class Report>
  Report MakeReport() const;

  const IInventory& inventory;
  bool has_news = false;
  std::vector<std::uint32_t> new_cards;  // not shown yet
};

}  // namespace game
