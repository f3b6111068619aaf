/*
 * Puts what the content downloader has to tell or ask the player on screen: progress on the splash
 * screen, a loading indicator, two error windows and the download prompt. The error handlers
 * return tasks that end once their window is gone, so a caller can await the player.
 * PromptDownload returns at once and answers through its callbacks instead. No window is kept
 * here; each is looked up by its type when needed.
 */
#include "app/content/dlc_windows.h"

#include "analytics/measurements/download_measurement.h"
#include "app/content/ui_asset_download_prompt.h"
#include "app/title/ui_splash_screen.h"
#include "common/l.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/ui.h"

namespace game {
namespace {

Task<void> UntilMaintenanceIsClosed() {
  co_await Until{[] { return !UI::Find<UIMaintenance>(UI::Any); }};
}

}  // namespace

void DLCWindows::OpenSplashScreen() {
  UI::OpenSync<UISplashScreen>();
}

void DLCWindows::CloseSplashScreen() {
  UI::Close<UISplashScreen>({.immediately = true});
}

void DLCWindows::PostDownloadProgressSplashScreen(DLCDependencies::SyncEvent evt, float progress,
                                                  const std::string& current_file) {
  UISplashScreen* splash = UI::Find<UISplashScreen>(UI::Any);
  // Progress that comes while no splash screen is open is dropped.
  if (!splash) return;
  if (evt == DLCDependencies::SyncEvent::Started) splash->SetDownloadMode(true);
  if (evt == DLCDependencies::SyncEvent::Progress) splash->SetDownloadProgress(progress, current_file);
  if (evt == DLCDependencies::SyncEvent::Complete) splash->SetLoadingMode(true);
}

void DLCWindows::ShowLongLoadingIndicator(bool with_tint) {
  UILongLoadingIndicator::Show(with_tint).Forget();
}
void DLCWindows::CloseLongLoadingIndicator() {
  UILongLoadingIndicator::Close();
}

// This is no coroutine itself: the window opens during the call, and the returned task only waits
// for it to close.
Task<void> DLCWindows::HandleStorageFullError() {
  UIMaintenance::Show(
      L::T("Ошибка загрузки"),
      L::T("Внимание! Из-за отсутствия свободного места на устройстве загрузить ресурсы не удалось. Освободите "
           "место и попробуйте снова."),
      L::T("Нет места на устройстве"), [] { return true; }, L::T("Загрузить"), true);
  return UntilMaintenanceIsClosed();
}

Task<void> DLCWindows::HandleGenericError() {
  // With two null actions, confirming and refusing both just close the prompt.
  co_await UIAssetDownloadPrompt::Show(nullptr, nullptr).ToItsEnd();
  while (UI::Exists<UIAssetDownloadPrompt>()) co_await NextFrame{};
}

void DLCWindows::PromptDownload(std::function<void()> download, std::function<void()> reject) {
  UIAssetDownloadPrompt::Show(std::move(download), std::move(reject)).Forget();
}

std::function<void(const ExtFiles::SyncResult&)> DLCWindows::StartMeasurement(EnumDownloadType type) {
  // The measurement begins with this call, not with the returned function, which owns it and
  // commits it with the result.
  return [measurement = DownloadMeasurement::Start(type)](const ExtFiles::SyncResult& result) mutable {
    measurement.Commit(result);
  };
}

}  // namespace game
