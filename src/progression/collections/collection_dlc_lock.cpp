/*
 * The two locks differ in what they ask of the downloadable content, the essentials of one group
 * by its id or those of the whole activity, and in what they log at the end.
 */
#include "progression/collections/collection_dlc_lock.h"

#include "core/log.h"
#include "core/text/format.h"

namespace game {

DLCDependencies::SyncStatus CollectionGroupDLCLock::CheckStatus(DLCDependencies& dlcs) {
  return dlcs.CheckCollectionGroupEssentials(group_id);
}

void CollectionGroupDLCLock::OnCompleteLoading() {
  Log::InfoSafe(Format("UI Collections: {0} group loading completed", {group_id}));
}

DLCDependencies::SyncStatus CollectionDLCLock::CheckStatus(DLCDependencies& dlcs) {
  return dlcs.CheckEssentials(DLCDependencies::Activity::Collection);
}

void CollectionDLCLock::OnCompleteLoading() {
  Log::InfoSafe("UI Collections: ui and first group dlc loading completed");
}

}  // namespace game
