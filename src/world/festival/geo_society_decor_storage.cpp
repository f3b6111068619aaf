/*
 * Tells which pieces of a festival theme are there, from one of two sources. The inventory version
 * goes by the items the player has; the debug version reads a bit mask by the position of each
 * child.
 */
#include "world/festival/geo_society_decor_storage.h"

#include <algorithm>

#include "engine/scene/scene_object.h"
#include "progression/inventory/inventory.h"
#include "records/progression/rewards.h"

namespace game {

// A piece without an item comes with the theme.
bool GeoSocietyDecorStorageInventory::HasDecor(const ConfGeoSocietyThemeChild& piece, const SceneObject&) const {
  return piece.required_item == 0 || inventory.GetTotalAmount(piece.required_item) > 0;
}

bool GeoSocietyDecorStorageInventory::HasAnyDecor(const ProtoGeoSocietyLocationTheme& theme) const {
  return GetAmountReceivedDecors(theme) > 0;
}

std::int32_t GeoSocietyDecorStorageInventory::GetAmountReceivedDecors(const ProtoGeoSocietyLocationTheme& theme) const {
  // Unlike HasDecor, this makes no exception for pieces without an item.
  return std::int32_t(std::ranges::count_if(theme.decor, [this](const ConfGeoSocietyThemeChild& piece) {
    return inventory.GetTotalAmount(piece.required_item) > 0;
  }));
}

bool GeoSocietyDecorStorageDebug::HasDecor(const ConfGeoSocietyThemeChild&, const SceneObject& decor_child) const {
  return IsSet(decor_child.SiblingIndex());
}

// The root's own bit counts, too.
std::int32_t GeoSocietyDecorStorageDebug::GetAmountReceivedDecors(const ProtoGeoSocietyLocationTheme& theme) const {
  std::int32_t amount = 0;
  // The bound is inclusive: with 3 pieces, bits 0 to 3 are tested, so a mask of binary 1011 gives
  // 3.
  for (std::int32_t i = 0; i <= std::ssize(theme.decor); ++i) amount += IsSet(i);
  return amount;
}

}  // namespace game
