#include <gtest/gtest.h>

#include "account/profile/player_profile.h"
#include "engine/base/log.h"
#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "progression/rewards/absence_rewards.h"
#include "records/net/save_calls.h"
#include "save/game_data.h"
#include "testing/game/played_game.h"
#include "ui/dialogs/ui_maintenance.h"

namespace game {
namespace {

namespace fs = std::filesystem;

// A file takes the place of the player's folder, and nothing can be written there.
struct Disk {
  explicit Disk(fs::path folder) : folder(std::move(folder)) {}
  void Fail() {
    fs::rename(folder, folder.string() + ".elsewhere");
    WriteFile(folder, "");
  }
  void Recover() {
    fs::remove(folder);
    fs::rename(folder.string() + ".elsewhere", folder);
  }
  const fs::path folder;
};

bool IsWarned() {
  return G::self->fatal_stop && UI::Find<UIMaintenance>();
}

TEST(SelfSaving, TellsOfADiskThatTakesNoSaveAndGoesOnOnceItDoes) {
  PlayedGame game({.level = 9});
  game.ComeHome();
  Disk disk(game.folder);
  for (const bool is_in_level : {false, true}) {
    if (is_in_level) {
      game.OpenLevel();
      game.MakeMove();
    }
    disk.Fail();
    game.inventory().Add(EnumStock::MONEY, 5);
    if (is_in_level) game.root().SaveStateAsync().Forget();  // as after a video
    game.Step(1);
    EXPECT_EQ(IsWarned(), is_in_level) << "at home it may be over in a moment";
    game.Step(3);
    EXPECT_TRUE(IsWarned());
    disk.Recover();
    game.Step(3);
    EXPECT_FALSE(game.root().fatal_stop || UI::Exists<UIMaintenance>());
  }
  const std::int64_t coins = game.Has(EnumStock::MONEY);
  game.Kill();
  EXPECT_EQ(game.Has(EnumStock::MONEY), coins);
}

TEST(SelfSaving, RemindsWhoPlaysOnWithAFullDiskOnlyNowAndThen) {
  PlayedGame game({.level = 9});
  game.ComeHome();
  Disk disk(game.folder);
  disk.Fail();
  game.inventory().Add(EnumStock::MONEY, 5);
  game.root().ShowLocalSaveIssueWarning({.local_err = {PersistCode::IO_ERR_DISK_FULL}});
  game.Press("close_btn");
  game.WinLevel();
  game.ComeHome();
  EXPECT_FALSE(IsWarned());
  game.Step(10 * game.MINUTE);
  EXPECT_TRUE(IsWarned());
  disk.Recover();
  game.Step(3);
  disk.Fail();
  game.inventory().Add(EnumStock::MONEY, 5);
  game.Step(5);
  EXPECT_TRUE(IsWarned()) << "it had been well in between";
  game.root().RestartGame();
  game.ReachTitleScreen();
  game.Step(5);
  EXPECT_TRUE(IsWarned()) << "the restart has closed the window";
  disk.Recover();
}

TEST(SelfSaving, TakesNoSaveThatIsForbiddenForOneThatIsMade) {
  PlayedGame game({.level = 9, .with_server = true});
  game.ComeHome();
  game.Step(5);
  Disk disk(game.folder);
  disk.Fail();
  game.inventory().Add(EnumStock::MONEY, 5);
  game.StepUntil(IsWarned);
  game.Step(1);
  game.root().game_data->ForbidSaves();
  game.Step(3);
  EXPECT_TRUE(IsWarned());
  game.root().game_data->AllowSaves();
  game.gateway.is_away = true;
  disk.Recover();
  game.Step(5);
  game.root().game_data->ForbidSaves();
  game.root().SaveStateAsync().Forget();
  game.Step(1);
  game.root().game_data->AllowSaves();
  game.gateway.is_away = false;
  game.gateway.ForgetReceived();
  game.Step(2 * game.MINUTE);
  EXPECT_FALSE(game.gateway.Received<RPC_SAVE_GAME>().empty()) << "the servers lack what was done without them";
}

TEST(SelfSaving, LetsThePreferencesCallNoGiftTakenThatTheFileLacks) {
  PlayedGame game({.level = 20, .gets_gifts = true});
  game.ComeHome();
  game.Step(1);
  const auto taken = [] { return Preferences::Get().GetString(AbsenceRewards::LOCAL_STORAGE_KEY); };
  const std::string before = taken();
  Disk disk(game.folder);
  disk.Fail();
  AbsenceRewards& gifts = *game.root().absence_rewards;
  gifts.UpdateLastAbsenceTime(std::uint32_t(game.now() - 8 * game.DAY));
  SettledItems gift;
  ASSERT_TRUE(gifts.TryClaimReward(gift));
  game.root().SaveStateLocal();
  game.Step(5);
  EXPECT_EQ(taken(), before);
  disk.Recover();
  game.Step(4);
  EXPECT_NE(taken(), before);
}

TEST(SelfSaving, LetsThePreferencesFollowTheFileWhileTheServersAreSilent) {
  PlayedGame game({.level = 20, .gets_gifts = true, .with_server = true});
  game.ComeHome();
  game.Step(5);
  const auto taken = [] { return Preferences::Get().GetString(AbsenceRewards::LOCAL_STORAGE_KEY); };
  const std::string before = taken();
  game.gateway.otherwise = Mishap::Late(60);
  AbsenceRewards& gifts = *game.root().absence_rewards;
  gifts.UpdateLastAbsenceTime(std::uint32_t(game.now() - 8 * game.DAY));
  SettledItems gift;
  ASSERT_TRUE(gifts.TryClaimReward(gift));
  game.root().SaveStateAsync().Forget();
  game.Step(3);
  EXPECT_NE(taken(), before) << "or a kill would have it given again";
}

TEST(SelfSaving, TellsTheServersAtTheNextStartWhatWasDoneWithoutThem) {
  PlayedGame game({.level = 9, .with_server = true});
  game.ComeHome();
  game.gateway.is_away = true;
  game.root().player_profile->name = "Ann";
  game.Step(5);
  game.Quit();
  game.gateway.ForgetReceived();
  game.Launch();
  ASSERT_TRUE(game.ReachTitleScreen());
  game.gateway.is_away = false;  // the network wakes up later than the game
  game.Step(10);
  const auto saves = game.gateway.Received<RPC_SAVE_GAME>();
  ASSERT_FALSE(saves.empty());
  EXPECT_EQ(saves[0]->req.data.player.name, "Ann");
}

TEST(SelfSaving, TellsTheServersAsSoonAsThereIsANetwork) {
  PlayedGame game({.level = 9, .with_server = true});
  game.ComeHome();
  game.Step(10);
  game.gateway.ForgetReceived();
  game.Set(Platform::reachability, [] { return Platform::Reachability::NotReachable; });
  game.root().player_profile->name = "Ann";
  game.Step(100);
  EXPECT_TRUE(game.gateway.Received<RPC_SAVE_GAME>().empty());
  Platform::reachability = [] { return Platform::Reachability::ViaLocalNetwork; };
  game.Step(2);
  EXPECT_EQ(game.gateway.Received<RPC_SAVE_GAME>().size(), 1u);
  game.gateway.Next<RPC_SAVE_GAME>(Mishap::LostReply(), 99);
  game.root().player_profile->name = "Bob";
  game.Step(30);
  EXPECT_LT(game.gateway.Received<RPC_SAVE_GAME>().size(), 8u) << "servers in trouble are asked once a minute";
}

TEST(SelfSaving, LeavesTheDiskAndTheServersAloneWhileNothingHappens) {
  for (const bool with_server : {false, true}) {
    PlayedGame game({.level = 9, .with_server = with_server});
    game.ComeHome();
    game.Step(10);
    int writes = 0;
    const Subscription listening =
        ListenToLog([&](const LogEvent& event) { writes += event.text.find("Saved to file") != event.text.npos; });
    game.Step(120);
    EXPECT_EQ(writes, 0) << with_server;
  }
}

}  // namespace
}  // namespace game
