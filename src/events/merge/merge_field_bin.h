// MergeFieldBin is the bin of a merge board. Items that are thrown into it fill it, and a full bin pays the player. The
// fill is one of the player's limits, so any number of these may look at the same bin.
#pragma once

#include <cstdint>
#include <functional>

#include "progression/inventory/limits.h"
#include "records/events/merge_field_enums.h"

namespace game {

struct ConfMergeFieldBinSpec;

class MergeFieldBin {
 public:
  MergeFieldBin(EnumMergeFieldTag tag, const ConfMergeFieldBinSpec& conf, Limits& limits,
                std::function<std::uint32_t()> now);

  void Add(std::int32_t value) { progress.Inc(value); }
  bool IsFull() const { return GetTrashAmount() >= GetMaxTrashAmount(); }
  std::uint32_t GetTrashAmount() const { return progress.GetAmount(); }
  std::uint32_t GetMaxTrashAmount() const;
  void Reset() { progress.Reset(); }
  void DecProgressForReward();  // what was too much stays in it

  const ConfMergeFieldBinSpec& conf;

 private:
  LimitProgressAdapter progress;
};

}  // namespace game
