/*
 * Plays the game against a test gateway to see when the download prompt appears and what follows
 * from each answer: before a story task, on the way home from a level and at albums.
 * PublishBundleOf makes one entity depend on a bundle that isn't on the device yet; the tests call
 * it once the game is at home. Replacing Platform::reachability steers the network that the game
 * believes it has.
 */
#include "app/content/ui_asset_download_prompt.h"

#include <gtest/gtest.h>

#include "app/content/story_dlc_deps.h"
#include "assets/asset_loading.h"
#include "assets/files/hash.h"
#include "common/platform.h"
#include "net/content/dlc_dependencies.h"
#include "progression/collections/collection_dlc_lock.h"
#include "progression/collections/collections_manager.h"
#include "progression/collections/windows/ui_collections.h"
#include "records/content/bundles.h"
#include "records/content/dependencies.h"
#include "records/net/account_calls.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "testing/game/story_player.h"
#include "world/quests/quest_system.h"
#include "world/story/story.h"

namespace game {
namespace {

TEST(DownloadPrompt, GivesExactlyOneAnswer) {
  using enum Platform::Reachability;
  PlayedGame game({.level = 6, .knows_everything = true, .with_server = true});
  game.ComeHome();
  // With a network, two taps must give a single "download". Without one, the taps leave the window
  // open, and only the close button then gives "reject".
  for (const auto& [network, expected] : {std::pair{ViaLocalNetwork, "download"}, {NotReachable, "reject"}}) {
    game.Set(Platform::reachability, [network = network] { return network; });
    std::string answers;
    UIAssetDownloadPrompt::Show([&] { answers += "download"; }, [&] { answers += "reject"; }).Forget();
    game.Await<UIAssetDownloadPrompt>();
    // The point is taken once, so that the second tap hits the same place even if the window is
    // already closing.
    const Vec2 button = game.ScreenPoint("plate_anim/green_btn");
    game.Tap(button);
    game.Tap(button);
    game.Step(2);
    if (network == NotReachable) game.Press("close_btn");
    game.Step(1);
    EXPECT_EQ(answers, expected);
  }
}

// From now on the entity needs a bundle that only the content server has, and that isn't for cellular connections.
void PublishBundleOf(std::uint32_t entity, PlayedGame& game) {
  // Static, because the handlers below capture nothing and still read it after this function has
  // returned.
  static const std::string bytes = "the chapter";
  game.gateway.On<RPC_GET_LATEST_EXTFILES>([](RPC_GET_LATEST_EXTFILES& call) {
    call.rsp.manifest.version = "99.0.0";
    ConfExtFilesManifestItem& item = call.rsp.manifest.items.emplace_back();
    item.path = AssetLoading::BundleFullName("chapter", "");
    // Checksum and size come from the very bytes that are served, so the manifest matches the
    // file.
    item.crc = Hash::CRC32(bytes);
    item.size = std::uint32_t(bytes.size());
  });
  game.gateway.OnWeb("/files", [](const HttpRequest&) { return HttpResponse{.status = 200, .body = bytes}; });

  Root& root = game.root();
  ConfAssetBundleRule& rule = root.conf->Get<ConfAssetBundles>("@global/asset_bundles").bundle_rules.emplace_back();
  rule.asset_bundle = "chapter";
  rule.on_demand = true;
  rule.bg_sync_over_cellular = false;
  root.ResetAssetLoaders();
  root.ConfigureAssetLoaders();
  const auto needs = std::make_shared<GlobalDLCDeps>(ConfGlobalDLCDeps());
  (*needs)[entity] = {"chapter"};
  // StoryDLCDeps resolves all chapters in its constructor, so the entity's needs have to be
  // entered before it is built.
  root.dlc_dependencies->ProvideContext(
      {.global_registry = needs, .story_deps = std::make_shared<StoryDLCDeps>(*needs, *root.main_story)});
  ExtFiles::Init(Gateway::Url("/files"), true, {});
  ExtFiles::OnDemand().RetrieveManifest(root.server_api->client()).Forget();
  // Nobody awaits the manifest, so this step gives the request time to be answered.
  game.Step(1);
}

TEST(DownloadPrompt, StandsBeforeATaskWhoseChapterIsMissing) {
  PlayedGame game({.level = 6, .stock = {{EnumStock::M3_STAR, 5}}, .knows_everything = true, .with_server = true});
  game.Set(Platform::reachability, [] { return Platform::Reachability::ViaLocalNetwork; });
  game.ComeHome();
  PublishBundleOf(game.root().main_story->current_chapter_id, game);
  StoryPlayer player(game);

  player.StartInBook();
  game.Await<UIAssetDownloadPrompt>();
  // The prompt comes before the task is paid for: all 5 stars are still there. Only the second
  // attempt, with the bundle downloaded, spends some.
  EXPECT_EQ(game.Has(EnumStock::M3_STAR), 5);
  game.Press("green_btn");
  game.Step(3);
  game.ComeHome();
  EXPECT_EQ(G::self->dlc_dependencies->GetCurrentStatus("chapter"), EnumDLCBundleStatus::DownloadedOK);

  player.StartInBook();
  player.FinishTask();
  EXPECT_LT(game.Has(EnumStock::M3_STAR), 5);
}

TEST(DownloadPrompt, LetsPlayersHomeFromALevelWithoutTheNetwork) {
  PlayedGame game({.level = 6, .knows_everything = true, .with_server = true});
  game.ComeHome();
  game.ExpectError("there's no such spec");  // of the bundles that all events share
  game.ExpectError("DLC download error");
  constexpr std::uint32_t EVENT = 77;
  PublishBundleOf(EVENT, game);
  game.OpenLevel();
  G::self->dlc_dependencies->RequestExplicitly("chapter");
  // The network goes off right after the request and before the level is won, so the player heads
  // home with the bundle still missing.
  game.Set(Platform::reachability, [] { return Platform::Reachability::NotReachable; });
  game.WinOnBoard();
  game.Press("continue_btn");
  game.Await<UIAssetDownloadPrompt>();
  game.Step(1);
  // Input is locked on the way home, so this tap only works because the close button has
  // ForceKeepInputEnabled.
  game.Tap("plate_anim/close_btn");
  EXPECT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::StoryManaged; }, 10));
}

TEST(DownloadPrompt, BringsTheAlbumThatThePlayerHasAskedFor) {
  PlayedGame game({.level = 6, .knows_everything = true, .with_server = true});
  // The bundle's rule forbids background downloads over carrier data, so it takes the player's
  // consent to bring it.
  game.Set(Platform::reachability, [] { return Platform::Reachability::ViaCarrierData; });
  game.ComeHome();
  game.ExpectError("there's no such spec");  // of the bundles that all events share
  constexpr std::uint32_t ALBUM = 77;
  PublishBundleOf(ALBUM, game);
  CollectionDLCLock lock;
  // The check does more than answer: for a missing bundle it also opens the prompt awaited next.
  EXPECT_TRUE(lock.CheckLocked(ALBUM));
  game.Await<UIAssetDownloadPrompt>();
  game.Press("green_btn");
  game.Step(3);
  EXPECT_FALSE(lock.CheckLocked(ALBUM));
}

TEST(DownloadPrompt, StaysAwayFromAlbumsThatAreLocked) {
  PlayedGame game({.level = 30, .knows_everything = true, .with_server = true});
  game.Set(Platform::reachability, [] { return Platform::Reachability::ViaCarrierData; });
  game.ComeHome();
  game.ExpectError("there's no such spec");  // of the bundles that all events share
  CollectionGroup& album = G::self->collections->groups.back();
  album.status = EnumCollectionStatus::locked;
  for (Collection& collection : album.collections) {
    // Level 500 is far above the player's 30, so the configuration agrees with the locked status
    // set here.
    const_cast<ConfCollection&>(collection.conf).min_level = 500;
    collection.SetStatus(EnumCollectionStatus::locked);
  }
  PublishBundleOf(album.id, game);
  UI::OpenAsync<UICollections>().Forget();
  game.Await<UICollections>();
  // That no prompt comes can only be shown by waiting, so StepUntil has to run out without finding
  // one.
  EXPECT_FALSE(game.StepUntil([] { return UI::Exists<UIAssetDownloadPrompt>(); }, 2));
}

}  // namespace
}  // namespace game
