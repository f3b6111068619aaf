// ItemsAdditionStack says in which order the boxes won for a merge event are opened: the last one first. The boxes
// themselves lie in the player's inventory.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/event.h"
#include "records/events/merge_field_enums.h"
#include "records/save/player.h"
#include "records/shared/shared.h"
#include "save/auto_increment_id_factory.h"
#include "save/persistent.h"

namespace game {

class IInventory;

class ItemsAdditionStack {
 public:
  using Filter = std::function<bool(std::uint32_t proto_id)>;

  struct ItemId {
    std::uint64_t Pack() const { return std::uint64_t{id} << 32 | std::uint32_t(tag); }
    static ItemId Unpack(std::uint64_t packed) {
      return {EnumItemAdditionStackTag(std::uint32_t(packed)), std::uint32_t(packed >> 32)};
    }
    EnumItemAdditionStackTag tag{};
    std::uint32_t id = 0;
  };

  ItemsAdditionStack(EnumItemAdditionStackTag tag, IInventory& inventory) : tag(tag), inventory(inventory) {}

  void SetFilter(Filter filter) { IsSuitableItem = std::move(filter); }
  void Push(const SettledItem& item, bool quiet = false);  // into the inventory, too
  std::optional<ItemAmount> Peek();
  ItemAmount Pop();  // one; out of the inventory, too
  std::int32_t Count() const;
  void Clear();  // the boxes are gone

  void Load(const DataItemAddition& row, std::uint32_t id);
  void Forget() { stack.clear(); }
  const std::vector<DataItemAddition>& Save() const { return stack; }

  Event<const ItemAmount&> OnPush;

 private:
  const DataItemAddition* GetLastAvailableItem();
  std::optional<ItemAmount> ExtractUnregisteredItem() const;
  std::vector<std::uint32_t> SuitableItems() const;  // of the inventory

  const EnumItemAdditionStackTag tag;
  IInventory& inventory;
  std::vector<DataItemAddition> stack;  // the top is the last
  AutoIncrementIdFactory ids;
  Filter IsSuitableItem;  // which items of the inventory belong here; may be absent
};

class ItemsAdditionStackManager final : public IPersistent {
 public:
  explicit ItemsAdditionStackManager(IInventory& inventory) : inventory(inventory) {}

  ItemsAdditionStack& GetStack(EnumItemAdditionStackTag tag);

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  IInventory& inventory;
  std::map<EnumItemAdditionStackTag, std::unique_ptr<ItemsAdditionStack>> tag_2_stack_map;
};

}  // namespace game
