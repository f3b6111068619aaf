#include "events/ui/side_activity_dlc_lock.h"

#include "common/g.h"

namespace game {

bool SideActivityDLCLock::CheckLocked() {
  if (awaiting_dlc_bg_sync() || *is_prompting) return true;
  DLCDependencies& dlcs = *G::self->dlc_dependencies;
  const DLCDependencies::SyncStatus status = CheckStatus(dlcs);
  if (status == DLCDependencies::SyncStatus::MissingCanSyncNow) DownloadSilently(dlcs);
  // Locks are asked every frame, also during the download that the player has just agreed to.
  if (status == DLCDependencies::SyncStatus::MissingNeedWiFi && !dlcs.SyncIsInProgress()) DownloadPromptWithUI(dlcs);
  return !IsOK(status);
}

void SideActivityDLCLock::DownloadSilently(DLCDependencies& dlcs) {
  AwaitBackgroundSync(dlcs);
  G::self->StartRoutine(dlcs.TrySyncAllInBackground());  // ends with the game, which owns what it writes to
}

// DownloadPromptWithUI starts the download, with a window of its own, when the player agrees. Otherwise it waits for
// one that starts elsewhere.
void SideActivityDLCLock::DownloadPromptWithUI(DLCDependencies& dlcs) {
  *is_prompting = true;
  dlcs.PromptDownload([this, &dlcs, alive = std::weak_ptr(is_prompting)](bool downloads) {
    if (alive.expired()) return;
    *is_prompting = false;
    downloads ? RequestDownload(dlcs) : AwaitBackgroundSync(dlcs);
  });
}

void SideActivityDLCLock::AwaitBackgroundSync(DLCDependencies& dlcs) {
  waiting = dlcs.OnSyncEvent.Subscribe(
      [this](DLCDependencies::SyncEvent event, float, const std::string&) { OnDLCSyncEvent(event); });
}

void SideActivityDLCLock::OnDLCSyncEvent(DLCDependencies::SyncEvent event) {
  if (event != DLCDependencies::SyncEvent::Complete) return;
  waiting.Leave();
  OnCompleteLoading();
}

}  // namespace game
