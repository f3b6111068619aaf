// The lists of dresses among which the clothing shop lets the player choose. Each is made for one opening.
#pragma once

#include <cstdint>
#include <vector>

#include "records/shop/shop.h"
#include "records/world/characters_enums.h"

namespace game {

class Configs;
class IEquipment;
class ItemsAcquisitionHistory;
struct ProtoDress;

class IWardrobe {
 public:
  virtual ~IWardrobe() = default;
  virtual std::int32_t GetItemsCount() const = 0;
  virtual const ConfShopItemClothing& GetItemAt(std::int32_t index) const = 0;
  virtual const ConfShopClothing& GetStoryContext() const = 0;  // the shop in which the choice counts
};

// WardrobeStory has what the story offers at this point.
class WardrobeStory final : public IWardrobe {
 public:
  WardrobeStory(const IEquipment& equipment, std::uint32_t character_id);
  explicit WardrobeStory(const ConfShopClothing& story_context) : story_context(story_context) {}

  std::int32_t GetItemsCount() const override { return std::int32_t(story_context.items.size()); }
  const ConfShopItemClothing& GetItemAt(std::int32_t index) const override;
  const ConfShopClothing& GetStoryContext() const override { return story_context; }

 private:
  const ConfShopClothing& story_context;
};

// WardrobeCollection has the story's dresses and the festive ones that the player has won. The worn dress and new ones
// come first.
class WardrobeCollection final : public IWardrobe {
 public:
  WardrobeCollection(Configs& configs, ItemsAcquisitionHistory& items_history, const IEquipment& equipment,
                     std::uint32_t character_id);

  std::int32_t GetItemsCount() const override { return std::int32_t(items.size()); }
  const ConfShopItemClothing& GetItemAt(std::int32_t index) const override { return items.at(std::size_t(index)); }
  const ConfShopClothing& GetStoryContext() const override { return story.GetStoryContext(); }

 private:
  using Items = std::vector<ConfShopItemClothing>;

  static std::int32_t GetDressIndex(const Items& list, const ProtoDress* dress);  // -1 for none
  EnumDressVariant GetApplicableVariant(const IEquipment& equipment, std::uint32_t character_id) const;
  std::int32_t GetLatestFestiveDressIndex(ItemsAcquisitionHistory& items_history) const;
  void BuildSortedItemsList(const ProtoDress* equipped, ItemsAcquisitionHistory& items_history);
  void EquippedFestiveDressFirst(const ProtoDress& equipped);
  void LatestFestiveDressFirst(const ProtoDress* equipped, std::int32_t latest);
  void PutFirst(std::int32_t festive_index);

  WardrobeStory story;
  Items items, festive_items;
};

}  // namespace game
