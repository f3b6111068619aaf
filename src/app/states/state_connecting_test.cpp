#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <thread>

#include "analytics/stats_util.h"
#include "assets/asset_loading.h"
#include "assets/files/ext_files.h"
#include "assets/files/hash.h"
#include "engine/base/error.h"
#include "match3/flow/bonus_levels.h"
#include "match3/flow/level_sequence_manager.h"
#include "records/content/dependencies.h"
#include "records/json.h"
#include "records/match3/sequences.h"
#include "records/meta_data.h"
#include "records/net/account_calls.h"
#include "save/configs.h"
#include "testing/game/running_game.h"
#include "testing/servers/loopback_server.h"
#include "testing/servers/scripted_gateway.h"

namespace game {
namespace {

constexpr const char* NEWS = "the cat is back";

// NewerMapping tells what the bundles hold, among them one that the configuration doesn't know.
std::string NewerMapping() {
  ConfAssetsByBundleDistribution mapping;
  mapping.bundles.emplace_back().bundle = "fair";
  std::string bytes;
  MetaData::Save(mapping, bytes);
  return bytes;
}

void Describe(ConfExtFilesManifestItem& item, std::string_view bytes) {
  item.crc = Hash::CRC32(bytes);
  item.size = std::uint32_t(bytes.size());
}

// NewerFiles lists the files that this build has packed, one of them changed, and one more.
ConfExtFilesManifest NewerFiles(const std::filesystem::path& packed) {
  ConfExtFilesManifest manifest;
  std::string error;
  const auto text = ReadFile(packed / "manifest.json");
  if (!text || !FromJson(manifest, *text, error)) throw Error("the packed files have no manifest: " + error);
  manifest.version += ".7";
  ConfExtFilesManifestItem& news = manifest.items.emplace_back();
  news.path = "news.txt";
  Describe(news, NEWS);
  Describe(*std::ranges::find(manifest.items, AssetLoading::MAPPING_REPORT_FILE(), &ConfExtFilesManifestItem::path),
           NewerMapping());
  return manifest;
}

// WaitUntil runs in real time: the servers are on a thread of their own.
template <class Test>
bool WaitUntil(RunningGame& game, const Test& test) {
  for (int i = 0; i < 5000 && !test(); ++i) {
    game.Step();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return test();
}
bool ReachMode(RunningGame& game, GameMode mode) {
  return WaitUntil(game, [&] { return game.game_mode() == mode; });
}

TEST(Connecting, TakesNewFilesBeforeTheGameIsLoadedFromThem) {
  const std::filesystem::path packed = GameFolders().packed / "ext_files";
  const ConfExtFilesManifest newer = NewerFiles(packed);
  std::atomic<int> served = 0;
  LoopbackServer server([&](const LoopbackServer::Request& request) -> LoopbackServer::Reply {
    if (const auto file = request.target.find(newer.version + "/"); file != request.target.npos) {
      ++served;
      const std::string path = request.target.substr(file + newer.version.size() + 1);
      return ServeFile(request, path == AssetLoading::MAPPING_REPORT_FILE() ? NewerMapping()
                                                                            : ReadFile(packed / path).value_or(NEWS));
    }
    if (CodeOf(request.body) != RPC_GET_LATEST_EXTFILES::CODE || request.body.find("platform") != std::string::npos)
      return {.body = ErrorBytes(-1, "?")};
    RPC_RSP_GET_LATEST_EXTFILES latest;
    latest.manifest = newer;
    return {.body = ReplyBytes(RPC_GET_LATEST_EXTFILES::CODE, latest)};
  });
  Settings::RPC_GATEWAY = server.Url();
  Settings::HTTP_EXT_FILES_ROOT = server.Url("/vellum");
  RunningGame game(true, true);
  ASSERT_TRUE(WaitUntil(game, [&] { return served > 0; }));
  game.root().RestartGame();  // as when a player's other game is taken over
  ASSERT_TRUE(ReachMode(game, GameMode::Loading));
  EXPECT_TRUE(ExtFiles::Exists("news.txt"));
  EXPECT_EQ(StatsUtil::conf_bundle_version.Get(), newer.version);
  const Root& root = game.root();
  EXPECT_EQ(&root.m3_levels->bonus_levels->conf, &root.conf->Get<ConfM3BonusLevels>("@bonus_levels"))
      << "the managers still have the files of before";
  ASSERT_FALSE(game.log.empty());
  EXPECT_THAT(game.log.front().text, testing::HasSubstr("Could not sync platform-specific extfiles"));
  EXPECT_THAT(game.log[1].text, testing::HasSubstr("(current bundle: 'fair')"));
  EXPECT_TRUE(ReachMode(game, GameMode::TitleScreen));
}

TEST(Connecting, GoesOnWithTheFilesThatItHas) {
  LoopbackServer server([](const auto&) { return LoopbackServer::Reply{.body = ErrorBytes(-1, "?")}; });
  Settings::RPC_GATEWAY = server.Url();
  for (const auto& [stored, kept] : {std::pair("", "1.0"), {"0.9", "1.0"}, {"1.1", "1.1"}}) {
    RunningGame game(true, true);
    StatsUtil::conf_bundle_version.Update(stored);
    ASSERT_TRUE(ReachMode(game, GameMode::Loading));
    EXPECT_EQ(StatsUtil::conf_bundle_version.Get(), kept) << stored;
  }
}

}  // namespace
}  // namespace game
