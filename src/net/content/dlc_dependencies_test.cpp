/*
 * Checks what DLCDependencies reports, downloads and remembers, by running its tasks through
 * frames against a few served files. The fixture configures `deps`, gives it a resolver whose
 * needs are a plain list, and fetches the remote manifest before a test begins. Network state is a
 * variable that tests switch at will. Windows writes what a player would see into `said`, and its
 * `on_error` hook lets a test change the conditions between a failed attempt and whatever follows
 * it.
 */
#include "net/content/dlc_dependencies.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "assets/asset_loading.h"
#include "common/platform.h"
#include "records/content/bundles.h"
#include "records/save/state.h"
#include "records/world/presentation.h"
#include "testing/servers/content_server.h"

namespace game {
namespace {

using Status = EnumDLCBundleStatus;
using SyncStatus = DLCDependencies::SyncStatus;
using SyncEvent = DLCDependencies::SyncEvent;
using testing::Contains;
using testing::Not;

struct Windows : DLCDependencies::IWindows {
  void OpenSplashScreen() override { said += "open "; }
  void CloseSplashScreen() override { said += "close "; }
  void PostDownloadProgressSplashScreen(SyncEvent, float, const std::string&) override {}
  void ShowLongLoadingIndicator(bool) override {}
  void CloseLongLoadingIndicator() override {}
  Task<void> HandleStorageFullError() override { co_return; }
  // The hook runs before the task ends, so whoever awaits the window goes on under the changed
  // conditions.
  Task<void> HandleGenericError() override {
    said += "error ";
    if (on_error) on_error();
    co_return;
  }
  void PromptDownload(std::function<void()> download, std::function<void()>) override { download(); }
  std::function<void(const ExtFiles::SyncResult&)> StartMeasurement(EnumDownloadType) override {
    return [](const auto&) {};
  }

  std::string said;
  std::function<void()> on_error;
};

// The resolver's two other methods fall back on this one, so `names` answers for present, incoming
// and later needs alike.
struct Needs : ISideActivityDLCResolver {
  void ResolveDependencies(BundleNames& out_list) const override { AppendNames(out_list, names); }
  BundleNames names;
};

// The player has come to a chapter that needs "zoo", and has not begun it.
struct NewChapter : IStoryDLCDeps {
  std::int32_t GetEarliestChapterIndex(std::string_view) const override { return -1; }
  void ResolveChapterDependencies(std::uint32_t, BundleNames&) const override {}
  void GetAllChaptersDependencies(BundleNames&) const override {}
  void ResolveEssentials(bool at_game_start, BundleNames& out_list) const override {
    if (!at_game_start) AppendNames(out_list, {"zoo"});
  }
};

// These tests have three bundles on demand, of which "fair" is needed by an event; the last is not for cellular
// connections.
struct DLCDependenciesTest : ExtFilesTest {
  DLCDependenciesTest() {
    Start();
    for (const char* name : {"fair", "ui_event_shared", "zoo"}) {
      ConfAssetBundleRule& rule = conf.bundle_rules.emplace_back();
      rule.asset_bundle = name;
      rule.on_demand = true;
      // The text sets the size: "bundle fair" has 11 bytes and "bundle ui_event_shared" 22, which
      // the progress fractions below rely on.
      files[AssetLoading::BundleFullName(name, "")] = std::string("bundle ") + name;
      content[std::string(name) + ".engine3d"] = std::string("bundle ") + name;
    }
    // Index 2 is "zoo", by the order of the list above.
    conf.bundle_rules[2].bg_sync_over_cellular = false;
    remote = Manifest("1.0.5", files);
    deps.Configure(conf, client, true);
    needs->names = {"fair"};
    DLCDependencies::Context context;
    context.activities[static_cast<std::size_t>(DLCDependencies::Activity::Gvnt)] = needs;
    deps.ProvideContext(std::move(context));
    // Files are judged against the freshest manifest known, so this one has to arrive before a
    // test asks what is missing.
    auto refresh = ExtFiles::OnDemand().RetrieveManifest(client);
    EXPECT_TRUE(frames.Until([&] { return refresh.IsDone(); }));
  }
  // The replaced function is global and captures this fixture, so it must not outlive it.
  ~DLCDependenciesTest() override { Platform::reachability = reachability; }

  // The lambda reads `network` at each call, so a test's assignment takes effect at once, even
  // while a task is running.
  std::function<Platform::Reachability()> reachability =
      std::exchange(Platform::reachability, [this] { return network; });
  Platform::Reachability network = Platform::Reachability::ViaCarrierData;
  std::map<std::string, std::string> files;
  ConfAssetBundles conf;
  std::shared_ptr<Windows> windows = std::make_shared<Windows>();
  std::shared_ptr<Needs> needs = std::make_shared<Needs>();
  DLCDependencies deps{windows};
};

TEST_F(DLCDependenciesTest, BringsWhatTheFeaturesNeedAndTriesAgainUntilItIsHere) {
  EXPECT_FALSE(deps.CheckEssentialsAtGameStart());
  EXPECT_EQ(deps.CheckEssentials(DLCDependencies::Activity::Gvnt), SyncStatus::MissingCanSyncNow);
  // One bundle that may not come over cellular decides the answer for the whole list; "fair" alone
  // could come now.
  EXPECT_EQ(deps.CheckRemoteFilesInSync({"fair", "zoo"}), SyncStatus::MissingNeedWiFi);
  ConfCameraBoundsDeps bounds;
  EXPECT_EQ(deps.GetAvailableCameraBounds(bounds), EnumCameraBoundsStage::Default) << "no stage keeps the house small";
  // A stage counts only once its bundles are here. With "fair" missing the answer falls to Intro,
  // and at the end of the test the same stage gives Default.
  bounds.stages.emplace_back().dlc_deps = {"fair"};
  bounds.stages[0].bounds_stage = EnumCameraBoundsStage::Default;
  EXPECT_EQ(deps.GetAvailableCameraBounds(bounds), EnumCameraBoundsStage::Intro);

  network = Platform::Reachability::NotReachable;
  auto without = deps.SyncEssentialWithUI();
  ASSERT_TRUE(frames.Until([&] { return without.IsDone(); }));
  EXPECT_EQ(std::exchange(windows->said, ""), "open error close ") << "only an event needs it, which can wait";

  ConfDLCHotfix hotfix;
  hotfix.require_for_everyone = {"fair"};
  deps.ProvideHotfixConfig(hotfix);
  // Now that everyone needs "fair", a failure is followed by another attempt. The first one fails
  // offline, this hook restores the connection, and the second succeeds, hence a single "error" in
  // `said`.
  windows->on_error = [&] { network = Platform::Reachability::ViaCarrierData; };
  // How often progress is told depends on how many frames a file takes, so it is kept apart from the steps.
  std::vector<SyncEvent> steps;
  std::vector<float> progress;
  std::map<std::string, float> reached;
  const auto listening = deps.OnSyncEvent.Subscribe([&](SyncEvent event, float fraction, const std::string& file) {
    // Only Progress passes this line, and the checks below hold it between Started and Optimize.
    if (event != SyncEvent::Progress) return steps.push_back(event);
    EXPECT_THAT(steps, Contains(SyncEvent::Started));
    EXPECT_THAT(steps, Not(Contains(SyncEvent::Optimize)));
    progress.push_back(fraction);
    // Later fractions overwrite earlier ones, so what stays is the point at which each file ended.
    reached[file] = fraction;
  });
  auto sync = deps.SyncEssentialWithUI();
  ASSERT_TRUE(frames.Until([&] { return sync.IsDone(); }));
  EXPECT_EQ(windows->said, "open error close ");
  // The offline attempt gives Error without Started. FileDownloaded is expected once, although two
  // files come.
  EXPECT_EQ(steps, (std::vector{SyncEvent::Error, SyncEvent::Started, SyncEvent::FileDownloaded, SyncEvent::Optimize,
                                SyncEvent::Complete}));
  EXPECT_TRUE(std::ranges::is_sorted(progress));
  // Fractions are of the whole download, not of one file: "fair" ends at 11 / 33, and the shared
  // bundle at (11 + 22) / 33 = 1.
  EXPECT_EQ(reached, (std::map<std::string, float>{{AssetLoading::BundleFullName("fair", ""), 11.f / 33},
                                                   {AssetLoading::BundleFullName("ui_event_shared", ""), 1.f}}))
      << "the files have 11 and 22 bytes";
  EXPECT_EQ(deps.GetCurrentStatus("fair"), Status::DownloadedOK);
  EXPECT_TRUE(deps.CheckEssentialsAtGameStart());
  EXPECT_EQ(deps.GetAvailableCameraBounds(bounds), EnumCameraBoundsStage::Default);
  EXPECT_FALSE(deps.SyncIsInProgress());
}

TEST_F(DLCDependenciesTest, LetsPlayersGoBackWhenANewChapterDoesNotCome) {
  deps.ProvideContext({.story_deps = std::make_shared<NewChapter>()});
  network = Platform::Reachability::NotReachable;
  // The connection is back after the error, yet `said` shows one error and "zoo" is still not
  // here: a chapter not yet begun does not hold the player in a loop.
  windows->on_error = [&] { network = Platform::Reachability::ViaCarrierData; };
  auto sync = deps.SyncEssentialWithUI();
  ASSERT_TRUE(frames.Until([&] { return sync.IsDone(); }));
  EXPECT_EQ(windows->said, "open error close ");
  EXPECT_NE(deps.GetCurrentStatus("zoo"), Status::DownloadedOK) << "its tasks ask for it again";
}

TEST_F(DLCDependenciesTest, LetsPlayersOnWithAnOlderBundleWhenTheNewOneDoesNotCome) {
  // WriteFile answers with an error, so false means that it was written. The content does not
  // match the manifest, which makes the bundle outdated rather than absent.
  ASSERT_FALSE(WriteFile(ExtFiles::OnDemand().PathOverride(AssetLoading::BundleFullName("fair", "")), "older"));
  ConfDLCHotfix hotfix;
  hotfix.require_for_everyone = {"fair"};
  deps.ProvideHotfixConfig(hotfix);
  EXPECT_FALSE(deps.CheckEssentialsAtGameStart());
  network = Platform::Reachability::NotReachable;
  // The network stays off and no hook restores it, so this ends only because an older file is
  // enough to go on after one error.
  auto sync = deps.SyncEssentialWithUI();
  ASSERT_TRUE(frames.Until([&] { return sync.IsDone(); }));
  EXPECT_EQ(windows->said, "open error close ");
}

TEST_F(DLCDependenciesTest, GivesUpWhatWasAwaitedBeforeARestart) {
  network = Platform::Reachability::NotReachable;
  windows->on_error = [&] {
    // Configuring anew while the error window is awaited plays the restart; the old task must then
    // end without closing the splash.
    deps.Configure(conf, client, true);
    network = Platform::Reachability::ViaCarrierData;
  };
  auto sync = deps.SyncEssentialWithUI();
  ASSERT_TRUE(frames.Until([&] { return sync.IsDone(); }));
  EXPECT_EQ(windows->said, "open error ") << "the splash belongs to the game that starts";

  deps.RequestExplicitly("fair");
  auto check = deps.TrySyncAllInBackground();
  // The reset comes while the background task is under way. The connection is up by now, so it is
  // the reset that keeps "fair" from arriving.
  deps.Reset();
  ASSERT_TRUE(frames.Until([&] { return check.IsDone(); }));
  EXPECT_NE(deps.GetCurrentStatus("fair"), Status::DownloadedOK);
}

TEST_F(DLCDependenciesTest, RemembersWhatWasAskedForAndBringsItInTheBackground) {
  deps.RequestExplicitly(BundleNames{"zoo", "unknown"});
  EXPECT_EQ(deps.GetCurrentStatus("zoo"), Status::RequestedWaiting);
  EXPECT_EQ(deps.GetCurrentStatus("unknown"), Status::RequestedMissingInConfig);
  DataGame state;
  deps.Save(state);
  // A second object plays the next start of the game; it knows of "zoo" only through the saved
  // state.
  DLCDependencies later{windows};
  later.Configure(conf, client, true);
  later.Load(state);
  EXPECT_EQ(later.GetCurrentStatus("zoo"), Status::RequestedWaiting);

  // ASSERT_TRUE leaves just this lambda when it fails, not the test around it.
  const auto sync = [&] {
    auto task = later.TrySyncAllInBackground();
    ASSERT_TRUE(frames.Until([&] { return task.IsDone(); }));
  };
  sync();
  EXPECT_NE(later.GetCurrentStatus("zoo"), Status::DownloadedOK) << "not over a cellular connection";
  network = Platform::Reachability::ViaLocalNetwork;
  sync();
  EXPECT_EQ(later.GetCurrentStatus("zoo"), Status::DownloadedOK);

  // Both objects look at the same files on disk, so `deps` finds the bundle that `later` has
  // downloaded.
  later.Save(state);
  deps.Load(state);
  EXPECT_EQ(deps.GetCurrentStatus("zoo"), Status::DownloadedOK);
  // The saved state still says DownloadedOK. Loading must compare it with the disk and put the
  // bundle back among those awaited.
  fs::remove(ExtFiles::OnDemand().PathOverride(AssetLoading::BundleFullName("zoo", "")));
  deps.Load(state);
  EXPECT_EQ(deps.GetCurrentStatus("zoo"), Status::RequestedWaiting) << "another device has other files";
}

}  // namespace
}  // namespace game
