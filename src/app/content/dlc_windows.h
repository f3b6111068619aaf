// These windows show players that content is downloaded, and ask them what to do when it can't be.
#pragma once

#include "net/content/dlc_dependencies.h"

namespace game {

class DLCWindows final : public DLCDependencies::IWindows {
 public:
  void OpenSplashScreen() override;
  void CloseSplashScreen() override;
  void PostDownloadProgressSplashScreen(DLCDependencies::SyncEvent evt, float progress,
                                        const std::string& current_file) override;
  void ShowLongLoadingIndicator(bool with_tint) override;
  void CloseLongLoadingIndicator() override;
  Task<void> HandleStorageFullError() override;
  Task<void> HandleGenericError() override;
  void PromptDownload(std::function<void()> download, std::function<void()> reject) override;
  std::function<void(const ExtFiles::SyncResult&)> StartMeasurement(EnumDownloadType type) override;
};

}  // namespace game
