// The locks of the collections' downloadable content: one for their windows and the first group, and one for each
// group.
#pragma once

#include <cstdint>
#include <map>

#include "events/ui/side_activity_dlc_lock.h"

namespace game {

class CollectionGroupDLCLock final : public SideActivityDLCLock {
 public:
  explicit CollectionGroupDLCLock(std::uint32_t group_id) : group_id(group_id) {}

 private:
  DLCDependencies::SyncStatus CheckStatus(DLCDependencies& dlcs) override;
  void OnCompleteLoading() override;
  void RequestDownload(DLCDependencies& dlcs) override { dlcs.RequestCollectionGroupDependencies(group_id); }

  const std::uint32_t group_id;
};

class CollectionDLCLock final : public SideActivityDLCLock {
 public:
  using SideActivityDLCLock::CheckLocked;
  bool CheckLocked(std::uint32_t group_id) { return FindOrCreate(group_id).CheckLocked(); }

 private:
  CollectionGroupDLCLock& FindOrCreate(std::uint32_t group_id) {
    return groups.try_emplace(group_id, group_id).first->second;
  }
  DLCDependencies::SyncStatus CheckStatus(DLCDependencies& dlcs) override;
  void OnCompleteLoading() override;

  std::map<std::uint32_t, CollectionGroupDLCLock> groups;
};

}  // namespace game
