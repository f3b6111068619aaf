/*
 * Two small migrations append their names to a shared string, which shows what ran and in which
 * order. The other test compares version numbers with the text stored in a state.
 */
#include "save/client_state_migrations.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "save/configs.h"
#include "save/version_upgrades.h"

namespace game {
namespace {

std::string ran;
constexpr ClientStateMigrations::Migration MIGRATIONS[] = {
    {"one", [](DataGame&, Configs&) { ran += "one "; }},
    {"two", [](DataGame& state, Configs&) { ran += "two ", state.player.name = "mended"; }},
};

TEST(ClientStateMigrations, RunOnceInAPlayersLife) {
  Configs conf;
  DataGame state;
  const auto load = [&] {
    ran.clear();
    ClientStateMigrations migrations(conf, MIGRATIONS);
    migrations.Load(state);
    // The second Load runs nothing, since the object remembers the hashes from the first.
    migrations.Load(state);
    migrations.Save(state);
    return ran;
  };
  EXPECT_EQ(load(), "one two ");
  EXPECT_EQ(state.player.name, "mended");
  ASSERT_EQ(state.migrations.size(), 2u);
  EXPECT_EQ(state.migrations[1].id, 2u);
  EXPECT_EQ(load(), "");

  // Losing the hash of "one" makes it run again, while the unknown 5 is kept: 5, "two" and "one"
  // make three.
  state.migrations[0].hash = 5;  // of one that this version doesn't have
  EXPECT_EQ(load(), "one ");
  EXPECT_EQ(state.migrations.size(), 3u);
  EXPECT_EQ(load(), "");
}

TEST(VersionUpgrades, CompareTheBuildWithWhatSavedTheState) {
  DataGame state;
  EXPECT_EQ(RunOnClientVersionUpgrade(state).GetLastSavedVersion(), 0);
  state.player.client_version = "1.23.4";
  // 1 * 1,000,000 + 23 * 100 + 4.
  EXPECT_EQ(RunOnClientVersionUpgrade(state).GetLastSavedVersion(), 1'002'304);
  EXPECT_EQ(RunOnClientVersionUpgrade(state).GetCurrentVersion(), std::int32_t(Settings::VERSION_CODE()));
  EXPECT_TRUE(RunUpgrade().Check([] {}));
}

}  // namespace
}  // namespace game
