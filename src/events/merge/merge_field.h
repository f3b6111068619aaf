// MergeField is the board of the merge events: a row of cells whose items merge in pairs into the next of their chain.
// Every item on it also counts in the player's inventory. Each change is kept in the storage at once.
#pragma once

#include <cstdint>
#include <variant>
#include <vector>

#include "engine/base/event.h"
#include "events/merge/merge_field_storage.h"

namespace game {

class Configs;
class IInventory;
struct ConfMergeField;
struct ConfMergeFieldMergeRule;
struct ItemAmount;
struct ProtoMergeItem;

class MergeField {
 public:
  // Two items of one prototype are the same, so a cell holds its item's prototype.
  class Cell {
   public:
    explicit Cell(std::int32_t index) : index(index) {}

    std::int32_t GetIndex() const { return index; }
    bool HasItem() const { return attached_item != nullptr; }
    const ProtoMergeItem* GetItem() const { return attached_item; }
    std::uint32_t GetItemId() const;  // 0 for an empty cell
    bool IsLocked() const { return is_locked; }

   private:
    friend class MergeField;
    std::int32_t index;
    const ProtoMergeItem* attached_item = nullptr;
    bool is_locked = false;
  };

  // The Info structs tell what became of a new item: it lies in a cell of its own, it merged with the one that lay
  // there, or two new ones merged and only their result came onto the board.
  struct SingleItemAdditionInfo {
    Cell* cell;
    std::uint32_t new_item;
  };
  struct AutoMergeItemAdditionInfo {
    Cell* cell;
    std::uint32_t existing_item, new_item, result_item;
  };
  struct AutoMergeItemsPairAdditionInfo {
    Cell* cell;
    std::uint32_t new_item1, new_item2, result_item;
  };
  using ItemAdditionInfo =
      std::variant<SingleItemAdditionInfo, AutoMergeItemsPairAdditionInfo, AutoMergeItemAdditionInfo>;
  using Additions = std::vector<ItemAdditionInfo>;
  static Cell* CellOf(const ItemAdditionInfo& addition) {
    return std::visit([](const auto& info) { return info.cell; }, addition);
  }

  // MergeInfo is a merge that happened by itself: the first cell gave its item, the second has the result.
  struct MergeInfo {
    Cell *cell1, *cell2;
    std::uint32_t item1, item2, result_item;
  };
  using ItemIds = std::vector<std::uint32_t>;

  MergeField(Configs& configs, const ConfMergeField& conf, IInventory& inventory, IMergeFieldStorage& storage);
  MergeField(const MergeField&) = delete;

  EnumMergeFieldTag tag() const { return storage.tag(); }
  std::vector<Cell>& GetCells() { return cells; }
  const std::vector<Cell>& GetCells() const { return cells; }

  // The order of a pair matters. The result lies in the second item's cell if both are on the board.
  const ConfMergeFieldMergeRule* FindRule(const ProtoMergeItem& item1, const ProtoMergeItem& item2) const;
  std::uint32_t CanMerge(const ProtoMergeItem& item1, const ProtoMergeItem& item2) const;  // the result, or 0
  std::uint32_t CanMerge(std::uint32_t item1, std::uint32_t item2) const;
  std::uint32_t CanMerge(const Cell& cell1, const Cell& cell2) const;      // only the second may be locked
  std::uint32_t CanAutoMerge(const Cell& cell1, const Cell& cell2) const;  // either of the two may be
  // The cell whose item a new one would merge with, or none.
  Cell* FindMergeable(std::uint32_t new_item, const std::vector<Cell*>& ignore_cells = {});
  bool CanMove(const Cell& cell1, const Cell& cell2) const;

  std::int32_t CountEmptyCellsAmount() const;
  std::vector<Cell*> FindEmptyCells(std::size_t amount);  // the first ones
  bool Allowed(std::uint32_t item) const;
  bool CanAdd(const ItemIds& items, std::uint32_t& required_cells) const;
  std::uint32_t GetItemsAmount(std::uint32_t item) const;  // handed in to goals and not spent yet
  bool HasItems(const std::vector<ItemAmount>& items) const;
  std::vector<Cell*> GetCellsWithItem(std::uint32_t item, std::size_t limit = 0);  // 0: all of them
  bool IsAutoMergeEnabled() const;
  std::uint32_t GetAutoMergeTutorial() const;  // 0 for none

  // Callers of these functions have asked before whether they can be done.
  std::uint32_t Merge(Cell& cell1, Cell& cell2, bool quiet = false);
  void AddAndMerge(Cell& cell, std::uint32_t new_item);
  void Move(Cell& cell1, Cell& cell2);
  void ExchangeItem(Cell& cell, const ProtoMergeItem* item);  // leaves the inventory as it is
  void SetCellLocked(std::int32_t index, bool locked);
  Additions Add(const ItemIds& items);
  SingleItemAdditionInfo Add(Cell& cell, std::uint32_t item);
  void Remove(Cell& cell);
  void PutInBin(Cell& cell);
  void Clear();
  void InitDefaultCells();  // onto a cleared board

  // New items merge with what is there and with each other as far as they can.
  ItemIds FilterOutItemsCanNotBeAppliedWithAutoMerge(const ItemIds& items);
  Additions AddWithAutoMerge(ItemIds items);
  std::vector<MergeInfo> TryAutoMergeCells(const std::vector<Cell*>& new_cells);

  const ConfMergeField& conf;
  Event<Cell&, Cell&> OnMerged;  // by the player
  Event<Cell&, Cell&> OnMoved;
  Event<const std::vector<Cell*>&> OnAdded;
  Event<Cell&> OnRemoved, OnPutInBin;

 private:
  void FillCells();
  void BringBack(std::int32_t index);
  void SetItem(Cell& cell, const ProtoMergeItem* item);
  void SetLocked(Cell& cell, bool locked);
  void TakeOff(Cell& cell);
  const ProtoMergeItem& Item(std::uint32_t id) const;
  std::size_t TryFindMergeableItem(const ItemIds& items, std::size_t position) const;  // its place, or the size

  Configs& configs;
  IInventory& inventory;
  IMergeFieldStorage& storage;
  std::vector<Cell> cells;
};

}  // namespace game
