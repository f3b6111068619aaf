/*
 * Keeps the opening order of boxes beside the inventory, which holds the real amounts. Push writes
 * to both and Pop takes from both, while boxes gained or spent elsewhere are noticed when Peek or
 * Pop looks at the top. The filter says which inventory items belong to a stack, and the manager
 * keeps one stack per tag and carries them to and from the save.
 */
#include "events/merge/items_addition_stack.h"

#include "core/collections.h"
#include "engine/base/error.h"
#include "progression/inventory/inventory.h"
#include "records/save/state.h"

namespace game {

// The item reaches the inventory even when the filter turns it down; then it gets no entry and
// OnPush stays silent.
void ItemsAdditionStack::Push(const SettledItem& item, bool quiet) {
  inventory.Add(item);
  if (IsSuitableItem && !IsSuitableItem(item.proto_id)) return;
  DataItemAddition& row = stack.emplace_back();
  row.packed_id = ItemId{tag, ids.NextId()}.Pack();
  row.proto_id = item.proto_id;
  row.amount = item.amount;
  if (!quiet) OnPush(item);
}

// GetLastAvailableItem also drops entries whose boxes were spent elsewhere, or removed by an update.
const DataItemAddition* ItemsAdditionStack::GetLastAvailableItem() {
  const auto is_there = [this](std::uint32_t box) {
    return inventory.Has(box, 1) && (!IsSuitableItem || IsSuitableItem(box));
  };
  while (!stack.empty() && !is_there(stack.back().proto_id)) stack.pop_back();
  return stack.empty() ? nullptr : &stack.back();
}

std::vector<std::uint32_t> ItemsAdditionStack::SuitableItems() const {
  std::vector<std::uint32_t> items;
  // Without a filter nothing can be told apart, so Count gives 0 and Clear leaves the inventory
  // alone.
  if (!IsSuitableItem) return items;
  inventory.ForeachItem([&](std::uint32_t proto_id, std::int64_t amount) {
    if (amount > 0 && IsSuitableItem(proto_id)) items.push_back(proto_id);
    return false;
  });
  return items;
}

// ExtractUnregisteredItem finds a box that came into the inventory by another way.
std::optional<ItemAmount> ItemsAdditionStack::ExtractUnregisteredItem() const {
  const std::vector<std::uint32_t> items = SuitableItems();
  if (items.empty()) return std::nullopt;
  return IInventory::MakeItem(items.front(), 1);
}

std::optional<ItemAmount> ItemsAdditionStack::Peek() {
  const DataItemAddition* const top = GetLastAvailableItem();
  if (!top) return ExtractUnregisteredItem();
  return IInventory::MakeItem(top->proto_id, top->amount);
}

ItemAmount ItemsAdditionStack::Pop() {
  // Peek has dropped stale entries from the top, so a stack that isn't empty now ends with the
  // very entry of `item`. With 3 boxes in it, one is spent and 2 stay; an unregistered box has no
  // entry to reduce.
  std::optional<ItemAmount> item = Peek();
  if (!item) throw Error("No box waits for the merge field");
  item->amount = 1;
  if (!stack.empty() && --stack.back().amount == 0) stack.pop_back();
  inventory.Spend(*item);
  return *item;
}

std::int32_t ItemsAdditionStack::Count() const {
  std::int64_t count = 0;
  for (const std::uint32_t item : SuitableItems()) count += inventory.GetTotalAmount(item);
  return std::int32_t(count);
}

void ItemsAdditionStack::Clear() {
  stack.clear();
  // The ids are collected first, so the inventory isn't changed while it is being walked.
  for (const std::uint32_t item : SuitableItems()) inventory.SetTotalAmount(item, 0);
}

void ItemsAdditionStack::Load(const DataItemAddition& row, std::uint32_t id) {
  stack.push_back(row);
  ids.Recognize(id);
}

ItemsAdditionStack& ItemsAdditionStackManager::GetStack(EnumItemAdditionStackTag tag) {
  // A tag not seen before gets an empty pointer here, which the next line fills.
  auto& stack = tag_2_stack_map[tag];
  if (!stack) stack = std::make_unique<ItemsAdditionStack>(tag, inventory);
  return *stack;
}

// Events may hold their stacks already, so these stay.
void ItemsAdditionStackManager::Load(DataGame& state) {
  for (auto& [tag, stack] : tag_2_stack_map) stack->Forget();
  for (const DataItemAddition& row : state.items_addition_stack) {
    const auto id = ItemsAdditionStack::ItemId::Unpack(row.packed_id);
    GetStack(id.tag).Load(row, id.id);
  }
}

void ItemsAdditionStackManager::Save(DataGame& state) {
  state.items_addition_stack.clear();
  for (const auto& [tag, stack] : tag_2_stack_map) AddRange(state.items_addition_stack, stack->Save());
}

}  // namespace game
