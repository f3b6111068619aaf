#include "save/game_data.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/harness.h"
#include "engine/preferences.h"
#include "save/local_persistent.h"
#include "save/save_files_for_tests.h"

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

// Servers that answer when the test says so.
struct Cloud : ICloudSave {
  engine::Task<SaveRemoteResult> SaveRemote(DataGame& now, DataGame& last, bool delta) override {
    log += delta ? "delta " : "whole ";
    coins = now.items.at(0).amount;
    last_coins = last.items.empty() ? -1 : last.items[0].amount;
    while (is_silent) co_await engine::NextFrame{};
    co_return answer;
  }
  std::string log;
  std::int32_t coins = 0, last_coins = 0;
  bool is_silent = false;
  SaveRemoteResult answer;
};

struct GameDataTest : testing::Test {
  engine::Harness game;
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
  // What the next start of the program finds.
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
  EXPECT_EQ(first.persist_error.ToString(), "NO_FILE()");
  EXPECT_EQ(coins.loads, 1);
  coins.amount = 5;
  EXPECT_TRUE(data.SaveLocal().IsOk());
  EXPECT_EQ(CoinsOnDisk(), 5);
}

}  // namespace
}  // namespace game
