// Questions about the chains of a merge board. An item's level counts from 0.
#pragma once

#include <cstdint>
#include <vector>

#include "events/merge/merge_field.h"

namespace game::MergeMechanicsUtils {

std::int32_t GetIndexItemInGroup(Configs& configs, const MergeField& field, const ProtoMergeItem& item);
// The lower levels of its chain, the lowest first.
std::vector<const ProtoMergeItem*> GetItemPredecessorsInGroup(Configs& configs, const MergeField& field,
                                                              const ProtoMergeItem& item);
bool IsCellInFirstHalf(const MergeField& field, const MergeField::Cell& cell);

}  // namespace game::MergeMechanicsUtils
