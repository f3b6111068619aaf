/*
 * Finds the mystery boxes of an event by name, collects what levels have granted, and cuts large
 * amounts into batches. Remember adds to the list that GetAmount sums, so several wins pile up
 * until Reset.
 */
#include "events/families/level_rewards.h"

#include "core/text/format.h"
#include "events/gvnt_hub.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "progression/record_names.h"
#include "records/progression/rewards.h"
#include "save/record_or_empty.h"

namespace game {

LevelRewards::LevelRewards(const GvntBase& gvnt, std::uint32_t conf_id)
    : conf(RecordOrEmpty<ConfGvntM3ExtraReward>(*gvnt.hub.configs, conf_id)), gvnt(gvnt) {}

std::uint32_t LevelRewards::GetBoxProtoId(Size size, const std::string& strid) const {
  const ProtoMysteryBox*& box = boxes[size];
  // A found box is kept for its size, and later names are then ignored. A miss is not kept, so the
  // next call looks again.
  if (!box) box = gvnt.hub.configs->Find<ProtoMysteryBox>(strid);
  return SafeId(box);
}

bool LevelRewards::IsTutorialBox(std::uint32_t proto_id) const {
  const std::string alias = ShortAlias(&gvnt.base_config);
  for (std::int32_t i = 1;; ++i) {
    const std::string strid = Format("@gvnt/{0}/merge_items/mystery_box_tutorial_{1:00}", {alias, i});
    const auto* const box = gvnt.hub.configs->Find<ProtoMysteryBox>(strid);
    // Tutorial boxes are numbered from 01 without gaps: the first missing number ends the search.
    if (!box || box->id == proto_id) return box != nullptr;
  }
}

void LevelRewards::Remember(const Items& applied, const Items& bonus) {
  last_granted_reward.insert(last_granted_reward.end(), applied.begin(), applied.end());
  if (bonus.empty()) return;
  last_granted_reward.insert(last_granted_reward.end(), bonus.begin(), bonus.end());
  last_granted_reward = MergeItems(last_granted_reward);
}

std::uint32_t LevelRewards::GetAmount() const {
  std::int64_t sum = 0;
  for (const ItemAmount& item : last_granted_reward) sum += item.amount;
  return std::uint32_t(sum);
}

LevelRewards::Items LevelRewards::SplitReward(Items list, std::int64_t max) {
  if (max <= 0) return list;
  for (std::size_t i = 0; i < list.size(); ++i) {
    if (list[i].amount <= max) continue;
    const SettledItem rest = IInventory::MakeItem(list[i].proto_id, list[i].amount - max);
    list[i].amount = max;
    // The rest is appended and visited later by the same loop, so it is split in turn. Growing the
    // list can move its items, hence the index.
    list.push_back(rest);
  }
  return list;
}

}  // namespace game
