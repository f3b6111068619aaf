// The saved state of a merge board: the item of each cell that has one, and its lock.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "records/events/merge_field_enums.h"
#include "records/save/events.h"

namespace game {

struct CellId {
  std::uint32_t Pack() const { return std::uint32_t(merge_field_tag) << 16 | (std::uint32_t(index) & 0xFFFF); }
  static CellId Unpack(std::uint32_t packed) {
    return {std::int32_t(packed & 0xFFFF), EnumMergeFieldTag(packed >> 16)};
  }
  std::string ToString() const { return "IDX " + std::to_string(index); }

  std::int32_t index = 0;
  EnumMergeFieldTag merge_field_tag{};
};

class IMergeFieldStorage {
 public:
  virtual ~IMergeFieldStorage() = default;
  virtual std::uint32_t GetCellItem(std::int32_t index) const = 0;  // 0 for an empty cell
  virtual void SetCellItem(std::int32_t index, std::uint32_t item_proto_id) = 0;
  virtual EnumMergeFieldTag tag() const = 0;
  virtual void SetCellLocked(std::int32_t index, bool locked) = 0;
  virtual bool GetCellLocked(std::int32_t index) const = 0;
  virtual std::int64_t CountItems(
      std::uint32_t item_proto_id) const = 0;  // also in cells that an update has taken away
  virtual std::vector<std::int32_t> GetFilledCells() const = 0;
  virtual void Clear() = 0;
};

class MergeFieldStorage final : public IMergeFieldStorage {
 public:
  explicit MergeFieldStorage(EnumMergeFieldTag tag) : tag_(tag) {}

  std::uint32_t GetCellItem(std::int32_t index) const override;
  void SetCellItem(std::int32_t index, std::uint32_t item_proto_id) override;
  EnumMergeFieldTag tag() const override { return tag_; }
  void SetCellLocked(std::int32_t index, bool locked) override;
  bool GetCellLocked(std::int32_t index) const override;
  std::int64_t CountItems(std::uint32_t item_proto_id) const override;
  std::vector<std::int32_t> GetFilledCells() const override;
  void Clear() override { cells.clear(); }

  void Load(std::int32_t index, std::uint32_t item_proto_id, bool locked);
  std::vector<DataMergeFieldCell> Save() const;  // without the empty cells

 private:
  struct CellData {
    std::int32_t index = 0;
    std::uint32_t item_proto_id = 0;
    bool is_locked = false;
  };
  const CellData* TryGetCellData(std::int32_t index) const;
  CellData& GetOrAddCellData(std::int32_t index);

  std::vector<CellData> cells;  // those that were loaded or written, in that order
  const EnumMergeFieldTag tag_;
};

}  // namespace game
