/*
 * Keeps the player's tournament rewards between the servers' rows and the save. Rows are merged
 * in, walked over while unclaimed and marked once claimed; claiming does not remove them from the
 * list.
 */
#include "competitions/tournaments/tmnt_rewards.h"

#include <algorithm>

#include "records/save/state.h"
#include "save/claimed_rows.h"

namespace game {

bool TmntRewards::Iterator::Next() {
  while (idx < std::int32_t(all.size())) {
    reward = all[std::size_t(idx++)];
    if (!reward.claimed) return true;
  }
  return false;
}

void TmntRewards::SyncWithRemote(const std::vector<DataTmntReward>& rows) {
  std::int32_t received = 0;
  MergeClaimedRows(rewards, rows, [&received](const DataTmntReward& row) { received += !row.claimed; });
  // Raised once per sync and after the merge, so that listeners find the new rows in the list.
  if (received > 0) OnReceived(received);
}

bool TmntRewards::ClaimOne(const DataTmntReward& row) {
  const auto own = std::ranges::find(rewards, row.id, &DataTmntReward::id);
  // False for an unknown or already claimed row tells the caller not to grant its items.
  if (own == rewards.end() || own->claimed) return false;
  own->claimed = 1;
  return true;
}

std::int32_t TmntRewards::CountForTmnt(std::uint32_t tmnt_id) const {
  return std::int32_t(std::ranges::count_if(
      rewards, [tmnt_id](const DataTmntReward& row) { return row.tmnt_id == tmnt_id && !row.claimed; }));
}

void TmntRewards::Load(const DataGame& state) {
  rewards = state.tmnt_rewards;
}

void TmntRewards::Save(DataGame& state) const {
  state.tmnt_rewards = rewards;
}

}  // namespace game
