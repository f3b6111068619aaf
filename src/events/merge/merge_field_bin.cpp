/*
 * Ties the bin to a player's limit and takes the cost of one reward off its fill.
 */
#include "events/merge/merge_field_bin.h"

#include "records/events/merge_field.h"

namespace game {

MergeFieldBin::MergeFieldBin(EnumMergeFieldTag tag, const ConfMergeFieldBinSpec& conf, Limits& limits,
                             std::function<std::uint32_t()> now)
    : conf(conf), progress(limits, LimitId(EnumLimit::merge_field_bin_progress, std::uint32_t(tag)), std::move(now)) {}

std::uint32_t MergeFieldBin::GetMaxTrashAmount() const {
  return conf.limit;
}

void MergeFieldBin::DecProgressForReward() {
  // With 12 in a bin of 10 the rest is 2, worked out before Reset wipes the fill.
  const std::int32_t rest = std::int32_t(GetTrashAmount()) - std::int32_t(conf.limit);
  Reset();
  Add(rest);
}

}  // namespace game
