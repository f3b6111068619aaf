// The dummy on which the bought parts of a dress gather, until it can be sewn. A player who has the dress from
// elsewhere needs no more parts: its dummy is complete.
#pragma once

#include <cstdint>

#include "records/progression/dress_dummies.h"

namespace game {

class IInventory;

class ClothesDummyProgress {
 public:
  ClothesDummyProgress(const ConfCraftClothesDummy& conf, IInventory& inventory) : conf(conf), inventory(inventory) {}

  bool HasDress() const;
  std::int32_t GetMaxProgress() const { return std::int32_t(conf.craft_elements.size()); }
  std::int32_t GetCurrentProgress() const;  // the parts that are on it
  bool IsItemApplied(std::uint32_t id) const { return HasDress() || (applied_dummy_parts_mask & BitOf(id)) != 0; }
  void SetItemApplied(std::uint32_t id, bool value);
  std::uint32_t GetItemId(const ItemAmount& item) const;  // of the part that was just received; 0: it is none
  bool CanCraft() const;
  void Craft();

  const ConfCraftClothesDummy& conf;
  std::int64_t applied_dummy_parts_mask = 0;

 private:
  static std::int64_t BitOf(std::uint32_t id) { return std::int64_t{1} << (id - 1); }

  IInventory& inventory;
};

}  // namespace game
