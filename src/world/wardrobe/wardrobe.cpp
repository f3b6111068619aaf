/*
 * Lists the dresses that a character can choose from: the offers of the current shop, and for a
 * collection also the festive dresses already won. The collection starts from the story's offers,
 * gathers the festive ones that fit, and then merges the two lists according to what is worn. The
 * lists are built in the constructor, so a dress won or put on later does not change them.
 */
#include "world/wardrobe/wardrobe.h"

#include <algorithm>

#include "progression/inventory/inventory_hooks.h"
#include "save/configs.h"
#include "world/wardrobe/equipment_manager.h"

namespace game {

WardrobeStory::WardrobeStory(const IEquipment& equipment, std::uint32_t character_id)
    : story_context(equipment.GetCurrentShop(character_id)) {}

const ConfShopItemClothing& WardrobeStory::GetItemAt(std::int32_t index) const {
  // A negative index turns into a huge one, which at() rejects like any other index out of range.
  return story_context.items.at(std::size_t(index));
}

WardrobeCollection::WardrobeCollection(Configs& configs, ItemsAcquisitionHistory& items_history,
                                       const IEquipment& equipment, std::uint32_t character_id)
    : story(equipment, character_id), items(story.GetStoryContext().items) {
  const EnumDressVariant variant = GetApplicableVariant(equipment, character_id);
  configs.Foreach<ProtoDressFestive>([&](const ProtoDressFestive& dress) {
    const bool fits = dress.character == EnumCharacter::Any || std::uint32_t(dress.character) == character_id;
    const bool is_won = items_history.GetAcquisitionStamp(dress.id) != 0;
    // A dress that fits anybody is offered for this character: an offer for nobody would not be put on.
    if (is_won && fits && equipment.GetDressVariants().GetVariant(dress.id) == variant)
      festive_items.push_back(MakeDressOffer(character_id, dress.id));
  });
  BuildSortedItemsList(equipment.GetStoredDress(character_id), items_history);
}

EnumDressVariant WardrobeCollection::GetApplicableVariant(const IEquipment& equipment,
                                                          std::uint32_t character_id) const {
  const DressVariantsInfo& variants = equipment.GetDressVariants();
  // The first story dress speaks for the whole shop: if it is an outdoor variant, only outdoor
  // festive dresses join the list.
  if (story.GetItemsCount() > 0) return variants.GetVariant(story.GetItemAt(0).item.proto_id);
  const ProtoDress* stored = equipment.GetStoredDress(character_id);
  return stored ? variants.GetVariant(stored->id) : EnumDressVariant::Default;
}

void WardrobeCollection::BuildSortedItemsList(const ProtoDress* equipped, ItemsAcquisitionHistory& items_history) {
  // Without this return, a story list of four or more would still be reordered by the swap in
  // LatestFestiveDressFirst.
  if (festive_items.empty()) return;
  if (dynamic_cast<const ProtoDressFestive*>(equipped))
    EquippedFestiveDressFirst(*equipped);
  else
    LatestFestiveDressFirst(equipped, GetLatestFestiveDressIndex(items_history));
}

void WardrobeCollection::EquippedFestiveDressFirst(const ProtoDress& equipped) {
  if (const std::int32_t index = GetDressIndex(festive_items, &equipped); index >= 0)
    PutFirst(index);
  else
    items.insert(items.begin(), festive_items.begin(), festive_items.end());
}

// LatestFestiveDressFirst puts what is worn, in a list that scrolls, where it is seen at once.
void WardrobeCollection::LatestFestiveDressFirst(const ProtoDress* equipped, std::int32_t latest) {
  PutFirst(latest);
  const std::int32_t worn = GetDressIndex(items, equipped);
  // Place 0 belongs to the latest festive dress, so the worn one trades places with the offer at
  // 1. Lists of up to three keep their order.
  if (items.size() >= 4 && worn >= 0) std::swap(items[1], items[std::size_t(worn)]);
}

// PutFirst puts one festive dress before the story's, and the others behind them.
void WardrobeCollection::PutFirst(std::int32_t festive_index) {
  // With story R, G and festive A, B, C, index 1 gives B, R, G, A, C. The index counts in
  // festive_items, and begin and end are taken anew each round because an insertion can invalidate
  // them.
  for (std::int32_t i = 0; i < std::ssize(festive_items); ++i)
    items.insert(i == festive_index ? items.begin() : items.end(), festive_items[std::size_t(i)]);
}

std::int32_t WardrobeCollection::GetDressIndex(const Items& list, const ProtoDress* dress) {
  if (!dress) return -1;
  const auto found = std::ranges::find(list, dress->id, [](const auto& offer) { return offer.item.proto_id; });
  return found == list.end() ? -1 : std::int32_t(found - list.begin());
}

std::int32_t WardrobeCollection::GetLatestFestiveDressIndex(ItemsAcquisitionHistory& items_history) const {
  const auto stamp = [&](const auto& offer) { return items_history.GetAcquisitionStamp(offer.item.proto_id); };
  // Equal stamps give the first of them. The list must not be empty, or the result would point at
  // no offer.
  return std::int32_t(std::ranges::max_element(festive_items, {}, stamp) - festive_items.begin());
}

}  // namespace game
