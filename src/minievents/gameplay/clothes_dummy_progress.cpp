#include "minievents/gameplay/clothes_dummy_progress.h"

#include <algorithm>
#include <ranges>

#include "progression/inventory/inventory.h"

namespace game {

std::int32_t ClothesDummyProgress::GetCurrentProgress() const {
  return std::int32_t(
      std::ranges::count_if(conf.craft_elements, [this](const auto& element) { return IsItemApplied(element.id); }));
}

void ClothesDummyProgress::SetItemApplied(std::uint32_t id, bool value) {
  applied_dummy_parts_mask = value ? applied_dummy_parts_mask | BitOf(id) : applied_dummy_parts_mask & ~BitOf(id);
}

// Several parts may be made of the same item: then its amount tells which part is meant. An item that has been sewn has
// no amount left.
std::uint32_t ClothesDummyProgress::GetItemId(const ItemAmount& item) const {
  const std::int64_t total = inventory.GetTotalAmount(item.proto_id);
  for (const ConfCraftClothesDummyElement& element : conf.craft_elements | std::views::reverse)
    if (element.recipe.proto_id == item.proto_id && (total == 0 || element.recipe.amount == total)) return element.id;
  return 0;
}

bool ClothesDummyProgress::HasDress() const {
  return inventory.Has(conf.dress, 1);
}

bool ClothesDummyProgress::CanCraft() const {
  return !HasDress() && GetCurrentProgress() >= GetMaxProgress() && inventory.Has(conf.craft_recipe);
}

void ClothesDummyProgress::Craft() {
  if (inventory.Spend(conf.craft_recipe)) inventory.Add(conf.dress, 1);
}

}  // namespace game
