/*
 * A lock that counts its questions and completions is led through a declined download, a failed
 * sync, a complete one and a restart. The counts show when SideActivityDLCLock asks for the status
 * again and when it goes by what it knows.
 */
#include <gtest/gtest.h>

#include "events/ui/side_activity_dlc_lock.h"
#include "testing/game/played_game.h"

namespace game {
namespace {

struct CountingDLCLock final : SideActivityDLCLock {
  DLCDependencies::SyncStatus CheckStatus(DLCDependencies&) override {
    ++questions;
    return status;
  }
  void OnCompleteLoading() override { ++completions; }

  DLCDependencies::SyncStatus status = DLCDependencies::SyncStatus::SyncedOK;
  int questions = 0, completions = 0;
};

TEST(SideActivityDLCLock, WaitsForACompleteSyncOnceTheDownloadIsDeclined) {
  PlayedGame game({.knows_everything = true});
  game.ComeHome();
  // G::self is read at each call, so this also reaches the game that runs after the restart.
  const auto announce = [](DLCDependencies::SyncEvent event) { G::self->dlc_dependencies->OnSyncEvent(event, 0, ""); };
  CountingDLCLock lock;
  EXPECT_FALSE(lock.CheckLocked());

  lock.status = DLCDependencies::SyncStatus::MissingNeedWiFi;
  EXPECT_TRUE(lock.CheckLocked());
  EXPECT_TRUE(lock.CheckLocked()) << "and it doesn't ask twice";
  ASSERT_TRUE(game.WaitFor("UIAssetDownloadPrompt"));
  game.Press("close_btn");
  game.Step(1);
  lock.status = DLCDependencies::SyncStatus::SyncedOK;
  announce(DLCDependencies::SyncEvent::Error);
  EXPECT_TRUE(lock.CheckLocked());
  // One question was asked at SyncedOK and one at MissingNeedWiFi. The error brought no third,
  // although the status was SyncedOK again by then.
  EXPECT_EQ(lock.questions, 2);

  announce(DLCDependencies::SyncEvent::Complete);
  announce(DLCDependencies::SyncEvent::Complete);
  EXPECT_FALSE(lock.CheckLocked());
  EXPECT_EQ(lock.completions, 1);

  lock.status = DLCDependencies::SyncStatus::MissingCanSyncNow;
  EXPECT_TRUE(lock.CheckLocked());
  game.root().RestartGame();
  lock.status = DLCDependencies::SyncStatus::SyncedOK;
  announce(DLCDependencies::SyncEvent::Complete);
  EXPECT_FALSE(lock.CheckLocked());
}

}  // namespace
}  // namespace game
