// SideActivityDLCLock keeps a feature's windows shut until their bundles are on the device, and sees to the download.
// A feature derives a lock that says which bundles it needs.
#pragma once

#include "net/content/dlc_dependencies.h"

namespace game {

class SideActivityDLCLock {
 public:
  SideActivityDLCLock() = default;
  SideActivityDLCLock(const SideActivityDLCLock&) = delete;
  virtual ~SideActivityDLCLock() = default;

  bool CheckLocked();  // asking may start a download, or the question whether to
  bool awaiting_dlc_bg_sync() const { return bool(waiting); }

 protected:
  virtual DLCDependencies::SyncStatus CheckStatus(DLCDependencies& dlcs) = 0;
  virtual void OnCompleteLoading() {}
  // The player has agreed to a download, which brings what is essential. A lock of other bundles asks for them here.
  virtual void RequestDownload(DLCDependencies&) {}

 private:
  void DownloadSilently(DLCDependencies& dlcs);
  void DownloadPromptWithUI(DLCDependencies& dlcs);
  void AwaitBackgroundSync(DLCDependencies& dlcs);
  void OnDLCSyncEvent(DLCDependencies::SyncEvent event);

  Subscription waiting;
  // Shared so that a prompt which is answered late knows whether the lock still lives.
  const std::shared_ptr<bool> is_prompting = std::make_shared<bool>(false);
};

}  // namespace game
