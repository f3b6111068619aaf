// CollectionsManager owns the albums of cards. Cards are items of the inventory: rewards give unopened ones, which are
// drawn from the open collections; spare ones become tokens, tokens become jokers, and a joker buys any card.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "progression/collections/collection_group.h"
#include "save/persistent.h"

namespace game {

class CollectionDLCLock;
class Configs;

// A card as the player is shown it after an exchange.
struct GeneratedCollectionCard {
  const ConfCollectionItem* card = nullptr;
  bool is_duplicate = false;
  float points = 0;  // the tokens that a spare one gives
};

class CollectionsManager final : public IPersistent {
 public:
  using GeneratedCards = std::vector<GeneratedCollectionCard>;
  enum class Step : std::uint8_t { Enabled = 1, TutorialStarted = 2, TutorialCompleted = 3 };

  CollectionsManager(Configs& configs, IInventory& inventory);
  ~CollectionsManager() override;

  void Tick();
  bool CanStart() const;
  bool IsEnabled() const;  // and their content is here; asking may start its download
  bool CheckLockedByDLC(std::uint32_t group_id) const;
  bool NeedToShowMark() const;
  static std::uint32_t GetCurLevelNum();
  static void ReportStep(Step step);  // of the way to the player's first album

  void UpdateProgress(std::uint32_t new_card);  // 0: no card in particular
  // CollectCollection and CollectCollectionsGroup pay only for what is collected and not yet received. They return what
  // they have given as the reward.
  SettledItems CollectCollection(Collection& collection);
  SettledItems CollectCollectionsGroup(CollectionGroup& group);

  CollectionGroup* GetGroup(std::uint32_t id);
  std::int32_t GetGroupsCount() const { return std::int32_t(groups.size()); }
  std::int32_t GetGroupsClaimed() const;
  std::int32_t GetCardsCount() const;
  std::int64_t GetCardsClaimed() const;
  std::int64_t GetJokerCount() const;
  std::int64_t GetJokerTokensCount() const;

  // Exchanges: card_exchange.cpp
  float GetCardCost(CollectionItemType rarity) const;  // in tokens
  GeneratedCards ReplaceFakeCardsToRealCards(const ItemAmount& reward);
  void ReplaceDuplicates();
  std::int32_t ReplaceJokerTokensToJokers();  // answers how many it made
  GeneratedCards ReplaceJokerToCards(const std::vector<std::uint32_t>& card_ids);

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  const ConfCollections& conf;
  std::vector<CollectionGroup> groups;
  std::int64_t joker_cards_last_seen = 0;  // the tokens that the window last showed

 private:
  void CatchUp();
  void UpdateGroupStatus(std::uint32_t group_id);
  void Grant(const SettledItems& rewards);

  float GetDropProbability(CollectionItemType rarity) const;
  float GetCollectionProbability(std::uint32_t index) const;
  SettledItems Generate(std::int32_t amount) const;
  const ConfCollectionItem& GetRandomCard(CollectionItemType rarity) const;
  std::vector<const ConfCollectionItem*> GetDuplicates() const;

  Configs& configs;
  IInventory& inventory;
  const std::unique_ptr<CollectionDLCLock> dlc_lock;
  bool has_caught_up = false;
  bool is_started = false;
  std::vector<std::uint32_t> cards_from_jokers;
  std::vector<DataCollection> of_former_albums;
  Subscription inventory_changes;
};

struct SideActivity MakeSideActivity(CollectionsManager& collections);  // side_activity.cpp

}  // namespace game
