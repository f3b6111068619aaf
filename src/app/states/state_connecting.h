// The connecting mode: the splash window opens, and the external files are brought up to date before anything else is
// read from them.
#pragma once

#include <cstdint>
#include <string>

#include "assets/files/ext_files.h"
#include "common/game_loop.h"
#include "records/analytics/event_bases_enums.h"

namespace game {

class GameLoop::StateConnecting final : public GameLoop::State {
 public:
  GameMode GetMode() const override { return GameMode::Connecting; }
  void Enter() override;
  void Update() override;
  void Leave() override { syncing.Stop(); }  // a restart may come before its end, and begins another

 private:
  static Task<void> SyncExtFiles();
  static void RenewBaseGameplayEntities();
  static Task<ExtFiles::SyncResult> SyncTrack(ExtFiles& track, EnumDownloadType type, EnumGameLoadingInterval interval);
  static void SplashScreenPostDownloadProgress(std::int64_t total, std::int64_t downloaded, const std::string& file);
  static void SplashScreenResetDownloadProgress();
  static void UpdateConfBundleVersionInfo(const std::string& bundle_version);

  Routine syncing;
};

}  // namespace game
