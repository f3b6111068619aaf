#include "save/game_data.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "records/local/absence_rewards.h"
#include "save/local_persistent.h"
#include "testing/harness.h"
#include "testing/save_files.h"

namespace game {
namespace {

namespace fs = std::filesystem;
using PersistCode = GameData::PersistCode;
using Status = GameData::LoadOrCreateStatus;

struct Coins : IPersistent {
  void Load(DataGame& state) override {
    ++loads;
    amount = state.items.empty() ? 0 : state.items[0].amount;
  }
  void Save(DataGame& state) override {
    state.items.resize(1);
    state.items[0].id = 7;
    state.items[0].amount = amount;
    state.ext_id = "overwritten";
    if (is_broken) throw std::runtime_error("no coins");
  }
  std::int32_t amount = 0;
  int loads = 0;
  bool is_broken = false;
};

// Cloud stands for servers that answer when the test says so.
struct Cloud : ICloudSave {
  Task<SaveRemoteResult> SaveRemote(DataGame& now, DataGame& last, bool delta) override {
    log += delta ? "delta " : "whole ";
    coins = now.items.at(0).amount;
    last_coins = last.items.empty() ? -1 : last.items[0].amount;
    while (is_silent) co_await NextFrame{};
    co_return answer;
  }
  std::string log;
  std::int32_t coins = 0, last_coins = 0;
  bool is_silent = false;
  SaveRemoteResult answer;
};

struct GameDataTest : testing::Test {
  Harness game;
  TemporaryFolder folder;
  Coins coins;
  Cloud cloud;
  GameData data{folder.path / "game.dat", "1.2.3"};

  void SetUp() override { data.RegisterPersistentStructure(coins); }
  GameData::SaveResult Save() {
    auto saving = data.SaveAsync(cloud);
    EXPECT_TRUE(game.StepUntil([&] { return saving.IsDone(); }));
    return saving.Take();
  }
  // CoinsOnDisk tells what the next start of the program finds.
  std::int32_t CoinsOnDisk() {
    GameData next(data.DATA_FILE, "1.2.3");
    Coins found;
    next.RegisterPersistentStructure(found);
    EXPECT_EQ(next.TryLoadOrCreateNew().status, Status::LOAD);
    return found.amount;
  }
};

TEST_F(GameDataTest, BeginsAnewOnceAndThenRemembers) {
  const auto first = data.TryLoadOrCreateNew();
  EXPECT_EQ(first.status, Status::NEW);
  EXPECT_EQ(coins.loads, 1);
  coins.amount = 5;
  EXPECT_TRUE(data.SaveLocal().IsOk());
  EXPECT_EQ(CoinsOnDisk(), 5);
}

TEST_F(GameDataTest, KeepsEveryGameThatAnotherOneReplaces) {
  DataGame other;
  other.ext_id = "she";
  struct Case {
    const char* what;
    std::function<void()> replace;
  };
  const Case cases[] = {
      {"an unreadable file", [&] { engine::WriteFile(data.DATA_FILE, "no save at all.."), data.TryLoadOrCreateNew(); }},
      {"another unreadable file", [&] { engine::WriteFile(data.DATA_FILE, "nor is this"), data.TryLoadOrCreateNew(); }},
      {"a restore", [&] { EXPECT_TRUE(data.Restore(false, other).Take().IsOk()); }},
      {"a new beginning", [&] { data.ResetProgress(false); }},
  };
  std::vector<std::string> kept;
  for (const Case& each : cases) {
    data.RegisterPersistentStructure(coins);
    coins.amount = std::int32_t(kept.size() + 1);
    ASSERT_TRUE(data.SaveLocal().IsOk());
    const std::string before = *ReadFile(data.DATA_FILE);
    each.replace();
    const std::string aside = ReadFile(data.kept_aside).value_or("nothing");
    if (kept.size() >= 2) EXPECT_EQ(aside, before) << each.what;
    kept.push_back(aside);
  }
  EXPECT_EQ(kept[0], "no save at all..");
  EXPECT_EQ(kept[1], "nor is this");
  EXPECT_EQ(CoinsOnDisk(), 0);
}

TEST_F(GameDataTest, OnTwoDevicesInTurnGamesReplaceOneAnotherForEver) {
  DataGame other;
  other.ext_id = "me";
  for (int turn = 0; turn < 105; ++turn) {
    const std::string before = ReadFile(data.DATA_FILE).value_or("");
    other.player.name = std::to_string(turn);
    ASSERT_TRUE(data.Restore(false, other).Take().IsOk()) << turn;
    EXPECT_EQ(ReadFile(data.kept_aside).value_or(""), before) << turn;
  }
}

TEST_F(GameDataTest, AnAnswerWithoutAGameReplacesNone) {
  data.TryLoadOrCreateNew();
  coins.amount = 5;
  data.SaveLocal();
  EXPECT_FALSE(data.Restore(false, {}).Take().IsOk());
  EXPECT_EQ(CoinsOnDisk(), 5);
}

// The name of a file that can't be opened now: a link that leads to itself.
TEST_F(GameDataTest, NeverWritesOverASaveThatItCantOpenNow) {
  data.TryLoadOrCreateNew();
  coins.amount = 5;
  data.SaveLocal();
  const fs::path elsewhere = folder.path / "elsewhere";
  fs::rename(data.DATA_FILE, elsewhere);
  fs::create_symlink(data.DATA_FILE, data.DATA_FILE);
  EXPECT_EQ(data.TryLoadOrCreateNew().persist_error.code, PersistCode::NOT_READY);
  EXPECT_FALSE(data.SaveLocal().IsOk());
  data.ResetProgress(false);
  EXPECT_TRUE(fs::is_symlink(data.DATA_FILE));

  fs::rename(elsewhere, data.DATA_FILE);
  data.RegisterPersistentStructure(coins);
  EXPECT_EQ(data.TryLoadOrCreateNew().status, Status::LOAD);
  EXPECT_EQ(coins.amount, 5);
}

TEST_F(GameDataTest, NeverWritesOverASaveThatItCanNeitherReadNorKeep) {
  WriteFile(data.DATA_FILE / "inside", "precious");
  data.TryLoadOrCreateNew();
  EXPECT_FALSE(data.blocking_error.IsOk());
  EXPECT_EQ(data.SaveLocal().ToString(), data.blocking_error.ToString());
  data.ResetProgress(false);
  EXPECT_EQ(ReadFile(data.DATA_FILE / "inside"), "precious");
}

TEST_F(GameDataTest, ADamagedKeyCostsNoSave) {
  data.TryLoadOrCreateNew();
  coins.amount = 5;
  data.SaveLocal();
  for (const auto& key : std::filesystem::directory_iterator(GameData::state_file_dir() / "secrets"))
    std::filesystem::resize_file(key, key.file_size() / 2);

  Coins loaded;
  GameData next_run(data.DATA_FILE, "1.2.3");
  next_run.RegisterPersistentStructure(loaded);
  EXPECT_EQ(next_run.TryLoadOrCreateNew().status, Status::LOAD);
  EXPECT_EQ(loaded.amount, 5);
}

TEST_F(GameDataTest, KeepsItsKeyAsSoonAsTheDiskTakesIt) {
  const fs::path secrets = GameData::state_file_dir() / "secrets";
  fs::remove_all(secrets);
  WriteFile(secrets, "in the way");
  GameData first_run(data.DATA_FILE, "1.2.3");
  first_run.RegisterPersistentStructure(coins);
  first_run.TryLoadOrCreateNew();
  fs::remove(secrets);
  for (const char* what : {"there is room at last", "somebody has removed it"}) {
    EXPECT_TRUE(first_run.SaveLocal().IsOk());
    EXPECT_TRUE(fs::exists(secrets) && !fs::is_empty(secrets)) << what;
    fs::remove_all(secrets);
  }
}

// The key may have come from another device, with the save. A socket can't be opened.
TEST_F(GameDataTest, NeverWritesOverAKeyThatItCouldNotRead) {
  const fs::path key = fs::directory_iterator(GameData::state_file_dir() / "secrets")->path();
  const fs::path elsewhere = folder.path / "elsewhere";
  WriteFile(key, "of another device");
  GameData first_run(data.DATA_FILE, "1.2.3");
  first_run.RegisterPersistentStructure(coins);
  first_run.TryLoadOrCreateNew();
  EXPECT_TRUE(first_run.SaveLocal().IsOk());

  fs::rename(key, elsewhere);
  ASSERT_EQ(mknod(key.c_str(), S_IFSOCK | 0600, 0), 0);
  GameData next_run(data.DATA_FILE, "1.2.3");
  next_run.RegisterPersistentStructure(coins);
  next_run.TryLoadOrCreateNew();
  fs::rename(elsewhere, key);
  next_run.SaveLocal();
  EXPECT_EQ(ReadFile(key), "of another device");
}

TEST_F(GameDataTest, SendsEverythingOnceAndThenWhatChanged) {
  data.TryLoadOrCreateNew();
  data.AttachToServer(7, "me", 100);
  EXPECT_TRUE(data.IsAttachedToServer() && !data.IsRemoteStateSynced());
  coins.amount = 5;
  EXPECT_TRUE(Save().IsOk());
  EXPECT_TRUE(data.IsRemoteStateSynced());
  EXPECT_EQ(data.PLAYER_ID(), 7u);
  EXPECT_EQ(data.EXT_ID(), "me") << "features have no say in who the player is";
  coins.amount = 6;
  EXPECT_TRUE(Save().IsOk());
  EXPECT_EQ(cloud.log, "whole delta ");
  EXPECT_EQ(cloud.last_coins, 5);

  cloud.answer.save_error = RpcErrorSaveGame::CONFLICT;
  coins.amount = 7;
  const std::string refused = Save().ToString();
  EXPECT_TRUE(refused.starts_with("local err: OK, ") && refused.ends_with(" bytes, remote err: , CONFLICT")) << refused;
  Save();
  EXPECT_EQ(cloud.last_coins, 6) << "the servers have not taken the last one";
  EXPECT_EQ(CoinsOnDisk(), 7);
}

// A value that was changed back since the last copy that the servers acknowledged would never reach them.
TEST_F(GameDataTest, SendsEverythingWhereNobodyKnowsWhatTheServersHave) {
  const auto next_run_knows = [this] {
    GameData next(data.DATA_FILE, "1.2.3");
    next.TryLoadOrCreateNew();
    return next.IsRemoteStateSynced();
  };
  data.TryLoadOrCreateNew();
  data.AttachToServer(7, "me", 100);
  Save();
  EXPECT_TRUE(next_run_knows());
  coins.amount = 5;
  cloud.answer.rpc_error = RemoteError(EnumServerError::MAINTENANCE, "");
  Save();
  cloud.answer.rpc_error = RemoteError(EnumRpcError::NET_ERROR, "the reply was lost");
  Save();
  cloud.answer.rpc_error.reset();
  Save();
  EXPECT_EQ(cloud.log, "whole delta delta whole ");

  coins.amount = 6;
  data.SaveLocal();
  EXPECT_TRUE(next_run_knows());
  cloud.is_silent = true;
  auto saving = data.SaveAsync(cloud);
  ASSERT_TRUE(game.StepUntil([&] { return cloud.coins == 6; }));
  EXPECT_FALSE(next_run_knows()) << "a kill before the answer";
  cloud.is_silent = false;
  EXPECT_TRUE(game.StepUntil([&] { return saving.IsDone(); }));
  EXPECT_TRUE(next_run_knows());
}

TEST_F(GameDataTest, KeepsRowsInTheOrderThatTheirFeatureGaveThem) {
  struct Queue : IPersistent {
    void Load(DataGame& state) override { first = state.mesa_ui_events.at(0).id; }
    void Save(DataGame& state) override {
      state.mesa_ui_events.resize(2);
      state.mesa_ui_events[0].id = 2;
      state.mesa_ui_events[1].id = 1;
    }
    std::uint32_t first = 0;
  } queue;
  data.TryLoadOrCreateNew();
  data.RegisterPersistentStructure(queue);
  for (int saves = 0; saves < 2; ++saves) {
    Save();
    GameData next(data.DATA_FILE, "1.2.3");
    next.RegisterPersistentStructure(queue);
    next.TryLoadOrCreateNew();
    EXPECT_EQ(queue.first, 2u);
  }
}

TEST_F(GameDataTest, ANewAccountIsWrittenWhateverTheServersSay) {
  data.TryLoadOrCreateNew();
  Save();
  data.AttachToServer(7, "me", 100);
  cloud.answer.rpc_error = RemoteError(EnumRpcError::NET_ERROR, "");
  EXPECT_FALSE(Save().IsOk());
  GameData next(data.DATA_FILE, "1.2.3");
  next.TryLoadOrCreateNew();
  EXPECT_EQ(next.EXT_ID(), "me");
}

TEST_F(GameDataTest, ASaveThatCantBeWrittenIsNotSent) {
  data.TryLoadOrCreateNew();
  fs::create_directory(data.DATA_FILE);
  EXPECT_EQ(Save().local_err.code, PersistCode::IO_ERR);
  EXPECT_EQ(cloud.log, "");
}

TEST_F(GameDataTest, SavesWaitForOneAnotherAndOutliveTheirCallers) {
  data.TryLoadOrCreateNew();
  cloud.is_silent = true;
  auto first = data.SaveAsync(cloud);
  ASSERT_TRUE(game.StepUntil([&] { return !cloud.log.empty(); }));
  first.Cancel();
  auto second = data.SaveAsync(cloud), third = data.SaveAsync(cloud);
  auto restoring = data.Restore(true, {});
  game.Step(1);
  EXPECT_EQ(cloud.log, "whole ");
  EXPECT_FALSE(restoring.IsDone());
  cloud.is_silent = false;
  EXPECT_TRUE(game.StepUntil([&] { return second.IsDone() && third.IsDone() && restoring.IsDone(); }));
  EXPECT_EQ(cloud.log, "whole whole whole ");
  EXPECT_FALSE(data.save_in_progress());
}

TEST_F(GameDataTest, ASaveReachesTheFileWhileTheOneBeforeWaitsForSilentServers) {
  data.TryLoadOrCreateNew();
  cloud.is_silent = true;
  auto first = data.SaveAsync(cloud);
  ASSERT_TRUE(game.StepUntil([&] { return !cloud.log.empty(); }));
  coins.amount = 5;
  auto second = data.SaveAsync(cloud);
  EXPECT_TRUE(game.StepUntil([&] { return CoinsOnDisk() == 5; }));
  EXPECT_EQ(cloud.log, "whole ");
  cloud.is_silent = false;
  EXPECT_TRUE(game.StepUntil([&] { return first.IsDone() && second.IsDone(); }));
  EXPECT_EQ(cloud.coins, 5);
  EXPECT_EQ(CoinsOnDisk(), 5);
}

TEST_F(GameDataTest, WhatIsSavedAtOnceDuringARegularSaveStays) {
  data.TryLoadOrCreateNew();
  coins.amount = 1;
  auto saving = data.SaveAsync(cloud);  // its first write is on the way
  coins.amount = 2;
  data.AttachToServer(7, "me", 100);
  EXPECT_TRUE(data.SaveLocal().IsOk());
  EXPECT_TRUE(game.StepUntil([&] { return saving.IsDone(); }));
  EXPECT_EQ(data.EXT_ID(), "me");
  EXPECT_EQ(CoinsOnDisk(), 2);
}

TEST_F(GameDataTest, WhatTheServersTookOfOneGameSaysNothingOfTheNext) {
  data.TryLoadOrCreateNew();
  data.AttachToServer(7, "me", 100);
  cloud.is_silent = true;
  auto saving = data.SaveAsync(cloud);
  ASSERT_TRUE(game.StepUntil([&] { return !cloud.log.empty(); }));
  data.ResetProgress(false);
  data.AttachToServer(8, "me again", 200);
  cloud.is_silent = false;
  EXPECT_TRUE(game.StepUntil([&] { return saving.IsDone(); }));
  EXPECT_FALSE(data.IsRemoteStateSynced()) << "the next save has to send everything";
}

TEST_F(GameDataTest, RemembersTheAccountOfALostSaveUntilThereIsAnother) {
  data.AttachToServer(7, "me", 100);
  data.RememberSuccessfulSave();
  GameData next(folder.path / "new.dat", "1.2.3");
  next.RememberSuccessfulSave();
  EXPECT_EQ(GameData::GetLastSuccessfulSaveExtId(), "me");
  next.AttachToServer(8, "you", 200);
  next.RememberSuccessfulSave();
  EXPECT_EQ(GameData::GetLastSuccessfulSaveExtId(), "you");
  GameData::ResetLastSuccessfulSave();
}

TEST_F(GameDataTest, ABrokenStructureEndsOnlyThatSave) {
  data.TryLoadOrCreateNew();
  coins.is_broken = true;
  EXPECT_THROW(Save(), std::runtime_error);
  coins.is_broken = false;
  EXPECT_TRUE(Save().IsOk());
}

TEST_F(GameDataTest, HoldsNestAndAreReleasedOneByOne) {
  data.ForbidSaves();
  data.ForbidSaves();
  data.AllowSaves();
  EXPECT_FALSE(data.CanSave());
  EXPECT_TRUE(Save().IsOk());
  EXPECT_TRUE(data.SaveLocal().IsOk());
  EXPECT_FALSE(fs::exists(data.DATA_FILE));
  data.AllowSaves();
  data.AllowSaves();
  EXPECT_TRUE(data.CanSave());
  data.ForbidSaves();
  data.ForbidSaves();
  data.ResetForbidSaves();
  EXPECT_TRUE(data.CanSave());
  data.UnregisterPersistentStructures();
  EXPECT_FALSE(data.CanSave());
}

TEST_F(GameDataTest, ForgetsTheServersCopyOfAnotherAccount) {
  DataGame mine, other;
  mine.ext_id = "me";
  mine.player.avatar = EnumPlayerAvatar(-1);
  other.ext_id = "you";
  data.Load(mine, other);
  EXPECT_TRUE(data.IsAttachedToServer());
  EXPECT_FALSE(data.IsRemoteStateSynced());
  data.Load(mine, mine);
  EXPECT_TRUE(data.IsRemoteStateSynced());
}

struct Visits : ILocalPersistent<AbsenceRewardData> {
  std::string GetLocalKey() const override { return "visits"; }
  AbsenceRewardData GetDataToSave() override { return data; }
  void OnLoad(AbsenceRewardData& loaded) override { data = loaded; }
  AbsenceRewardData data;
};

TEST_F(GameDataTest, StartsOverWithOrWithoutTheAccount) {
  Visits visits;
  for (const bool keep : {true, false}) {
    data.RegisterPersistentStructure(coins);
    data.RegisterLocalPersistentStructure(visits);
    data.AttachToServer(7, "me", 100);
    coins.amount = 5;
    EXPECT_TRUE(data.SaveLocal().IsOk());
    visits.SaveToLocal();
    data.RememberSuccessfulSave();
    data.ResetProgress(keep);
    EXPECT_EQ(data.EXT_ID(), keep ? "me" : "");
    EXPECT_EQ(data.PLAYER_ID(), keep ? 7u : 0u);
    EXPECT_EQ(data.REG_STAMP(), keep ? 100u : 0u);
    EXPECT_EQ(GameData::GetLastSuccessfulSaveExtId(), keep ? "me" : "");
    EXPECT_FALSE(Preferences::Get().Has("visits"));
    EXPECT_FALSE(data.CanSave());
    EXPECT_EQ(CoinsOnDisk(), 0);
  }
}

TEST_F(GameDataTest, RestoresTheServersCopyOrKeepsItsOwn) {
  data.TryLoadOrCreateNew();
  coins.amount = 5;
  EXPECT_TRUE(Save().IsOk());
  DataGame restored;
  restored.ext_id = "me";
  restored.items.resize(1);
  restored.items[0].amount = 9;
  const auto restore = [&](bool keep_my_data) {
    auto task = data.Restore(keep_my_data, restored);
    EXPECT_TRUE(task.IsDone());
    EXPECT_TRUE(task.Take().IsOk());
    return CoinsOnDisk();
  };
  EXPECT_EQ(restore(true), 5);
  EXPECT_EQ(restore(false), 9);
}

TEST_F(GameDataTest, GoesOnWithItsOwnGameWhenAnotherCantBeWritten) {
  data.TryLoadOrCreateNew();
  fs::create_directories(data.DATA_FILE / "in the way");
  DataGame restored;
  restored.ext_id = "she";
  auto restoring = data.Restore(false, restored);
  EXPECT_FALSE(restoring.Take().IsOk());
  EXPECT_FALSE(data.IsAttachedToServer() || data.IsRemoteStateSynced());
}

TEST_F(GameDataTest, SaysWhatAndWhereWhenSavingFails) {
  fs::create_directories(data.DATA_FILE.parent_path());
  const GameData::PersistError failed{PersistCode::IO_ERR, "it broke"};
  EXPECT_TRUE(data.CollectSaveDiagnostics(failed).IsOk()) << "no save has ever worked here";
  data.RememberSuccessfulSave();
  const auto diagnostics = data.CollectSaveDiagnostics(failed);
  EXPECT_FALSE(diagnostics.IsOk());
  EXPECT_TRUE(data.CollectSaveDiagnostics({}).IsOk());
  const std::string file = data.DATA_FILE.string(), device = GameData::GetDeviceIdForIdentity();
  EXPECT_EQ(diagnostics.ToString(),
            "last version: 1.0, file: " + file + ", exists: False, dir writable: True, last file: " + file +
                ", persist.error: IO_ERR(it broke), device ids: " + device + " vs " + device + ", ");
  EXPECT_FALSE(GameData::IsDirectoryWritable(folder.path / "nowhere"));
}

TEST(LocalPersistent, KeepsOneRecordAndIgnoresNonsense) {
  TemporaryFolder folder;
  auto& preferences = Preferences::Get();
  Visits visits;
  visits.data.id = "daily";
  visits.data.last_claimed_time = 5;
  visits.SaveToLocal();
  EXPECT_EQ(preferences.GetString("visits"), "kqVkYWlseQU=");
  Visits again;
  again.LoadFromLocal();
  EXPECT_EQ(again.data, visits.data);
  for (const char* stored : {"", "?", "kqVkYWk=", "4:AAAA"}) {
    preferences.SetString("visits", stored);
    again.LoadFromLocal();
    EXPECT_EQ(again.data, visits.data) << stored;
    EXPECT_EQ(preferences.GetString("visits"), stored);
  }
  visits.Reset();
  EXPECT_FALSE(preferences.Has("visits"));
}

}  // namespace
}  // namespace game
