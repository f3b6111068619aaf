/*
 * Runs whole games to check what happens when downloaded content is missing, late or unreadable.
 * The fixture makes a running game expect a bundle called "fair" whose file isn't there; a test
 * then asks for something from it, directly or through a feature such as avatars or rooms, and may
 * deliver the file afterwards. The tests without the fixture start a game of their own and look at
 * compression, low memory and broken files. Much of the work is done in later frames, so a test
 * has to step the game before it looks at the result.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "account/player_avatar_sprites.h"
#include "analytics/remote_switch.h"
#include "app/title/ui_title_screen.h"
#include "assets/assets.h"
#include "assets/bundles/asset_bundle_atlas_compression.h"
#include "assets/files/ext_files.h"
#include "common/fence.h"
#include "engine/content/content.h"
#include "engine/device/program.h"
#include "engine/drawing/sprite.h"
#include "records/content/bundles.h"
#include "records/content/dependencies.h"
#include "records/meta_data.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "records/shared/player_avatars.h"
#include "records/world/locations.h"
#include "save/configs.h"
#include "script/modules/environment.h"
#include "testing/game/running_game.h"
#include "world/festival/festival_zone_registry.h"
#include "world/festival/festive_decor_state.h"
#include "world/locations/location.h"
#include "world/locations/room_lazy_loader.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsNull;
using testing::NotNull;

// The game knows a bundle that hasn't come yet.
struct MissingBundle : testing::Test {
  // The game must reach the title screen first, as the rule is added to the configuration it has
  // loaded. Rule and mapping both have to be in place before the loaders are configured again.
  MissingBundle() {
    EXPECT_TRUE(game.ReachTitleScreen());
    ConfAssetBundleRule& rule =
        game.root().conf->Get<ConfAssetBundles>("@global/asset_bundles").bundle_rules.emplace_back();
    rule.asset_bundle = "fair";
    rule.on_demand = true;
    // The loader counts the bundle as in use only while location 7 is shown or loading; the first
    // test relies on the player being elsewhere.
    rule.used_in_location = {7};
    mapping.bundles.emplace_back().bundle = "fair";
    mapping.bundles[0].assets = {"fair/tent"};
    mapping.bundles[0].atlas_filenames = {"fair/flag"};
    PublishMapping();
    // Resetting drops the old subscriptions. Without it, ConfigureAssetLoaders would add a second
    // set, and each missing bundle would be handled twice.
    game.root().ResetAssetLoaders();
    game.root().ConfigureAssetLoaders();
  }
  // The list stays in a member, so that a test can change it and publish it again.
  void PublishMapping() {
    std::string bytes;
    MetaData::Save(mapping, bytes);
    Write(AssetLoading::MAPPING_REPORT_FILE(), bytes);
  }
  // The package holds the flag but not the tent. It only puts the file in its place: no sync event
  // is raised, so a test that needs one has to send it.
  void Deliver() {
    constexpr const char* FLAG = "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"40\" height=\"20\"></svg>";
    Write(AssetLoading::BundleFullName("fair", ""), Package::Pack({{"art/fair/flag.svg", FLAG}}));
  }
  // WriteFile returns something that tests as true when it fails, hence the EXPECT_FALSE.
  void Write(const std::string& file, const std::string& bytes) {
    EXPECT_FALSE(WriteFile(game.folder / "ext_files" / file, bytes));
  }

  RunningGame game;
  ConfAssetsByBundleDistribution mapping;
};

// Follows the bundle all the way: asked for, delivered, taken up in the world and unloaded again.
TEST_F(MissingBundle, IsAskedForAndShownInTheWorldWhenItComes) {
  DLCDependencies& content = *game.root().dlc_dependencies;
  // Allowed to be null, the request returns at once, but the root still remembers the bundle and
  // asks for it explicitly. The status on the next line shows that.
  EXPECT_EQ(Assets::Request("fair/tent", {.can_be_null = true}), nullptr);
  EXPECT_EQ(content.GetCurrentStatus("fair"), EnumDLCBundleStatus::RequestedMissingInManifest);
  const Ref<Sprite> flag = &Sprite::Load("fair/flag");
  game.Step(0.2f);
  Deliver();
  // Complete is one of the events that count, but OnDLCSyncEvent then waits for the StoryManaged
  // mode before it tells the loader. So the flag has no texture yet after the next step.
  content.OnSyncEvent(DLCDependencies::SyncEvent::Complete, 1, "");
  game.Step(0.2f);
  EXPECT_FALSE(flag->HasTexture()) << "the title screen doesn't need it";
  game.Tap(RunningGame::PLAY);
  game.Tap(RunningGame::PLAY);
  ASSERT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::StoryManaged && flag->HasTexture(); }));
  // Unloading asks the root's heuristic about the bundle, which lists location 7 alone and so
  // comes out as unused.
  Assets::UnloadUnused(0, AssetUnloadMode::Bundles);
  EXPECT_TRUE(flag.IsGone()) << "the player is in no location that needs it";
}

// Others may have won their picture in an event that this player has never seen.
TEST_F(MissingBundle, LeavesAPlayerWithoutPictureUntilItComes) {
  auto& listed = game.root().conf->Get<ConfPlayerAvatarImages>("@dev/player_avatars").avatars.emplace_back();
  listed.id = EnumPlayerAvatar::Bp00Test;
  listed.image = "fair/flag";
  std::vector<Sprite*> pictures;
  // Two players with the same picture ask in the same frame, and both must get an answer, even if
  // it is null. The list is cleared first, so each round shows its own answers only.
  const auto ask_for_two_players = [&] {
    pictures.clear();
    for (int i = 0; i < 2; ++i)
      game.root().player_avatars->RetrieveSprite(listed.id, "", [&](Sprite* sprite) { pictures.push_back(sprite); });
    game.Step(0.2f);
  };
  ask_for_two_players();
  EXPECT_THAT(pictures, ElementsAre(IsNull(), IsNull()));
  Deliver();
  // A failed attempt must not be remembered: the same id is asked for again and now finds its
  // picture.
  ask_for_two_players();
  EXPECT_THAT(pictures, ElementsAre(NotNull(), NotNull()));
}

// The house opens with the theme that the player has chosen for the square.
TEST_F(MissingBundle, LeavesTheFestivalSquareBareUntilItComes) {
  auto& theme = game.root().conf->Get<ProtoGeoSocietyLocationTheme>("@festival/theme/square_harvest");
  theme.root_prefab = "fair/tent";
  GeoSocietyLocationManager& square = *game.root().festival_zones->Get(theme.zone);
  // Makes sure that the square is in the location, as otherwise missing visuals would prove
  // nothing.
  ASSERT_TRUE(square.IsAttachedToLocation());
  auto showing = square.SelectThemeAsync(&theme);
  ASSERT_TRUE(game.StepUntil([&] { return showing.IsDone(); }));
  // The task has to end without an error and still leave the visuals not ready; Take would throw
  // what went wrong inside.
  EXPECT_NO_THROW(showing.Take());
  EXPECT_FALSE(square.IsThemeVisualsReady());
}

// A room's own prefab and another room's placeholder both lead to the missing bundle, so both ways
// of loading are tried.
TEST_F(MissingBundle, LeavesRoomsOutUntilItComes) {
  auto& rooms = game.root().conf->Get<ProtoLocation>("@locations/mansion").prefabs;
  // The name is set to give the test something to find: the loader is looked up below as
  // "kitchen_lazy_loader".
  rooms[2].instance_name = "kitchen";
  rooms[2].prefab = rooms[3].hidden_placeholder = "fair/tent";
  // The title screen was reached with the old records, so the game starts again with the changed
  // ones.
  game.root().RestartGame();
  ASSERT_TRUE(game.ReachTitleScreen());
  // Entering the area is called by hand, which spares the test a walk to the room.
  game.Get("kitchen_lazy_loader").Get<Location::RoomLazyLoader>()->OnActiveAreaEnter();
  game.Step(0.2f);
  EXPECT_FALSE(game.root().fatal_stop);
}

// The piece is selected before the game is entered, so the house has to open with a choice that it
// can't show.
TEST_F(MissingBundle, OpensTheHouseWithoutAFestivePiece) {
  auto& wreath = game.root().conf->Get<ProtoFestiveDecor>("@item/festive/wreath_winter");
  wreath.prefab = "fair/tent";
  FestiveDecorState::SetSelectedDecor(wreath.slot, wreath.id, false);
  game.Tap(RunningGame::PLAY);
  game.Tap(RunningGame::PLAY);
  EXPECT_TRUE(game.StepUntil([&] { return game.game_mode() == GameMode::StoryManaged; }));
}

// Levels go on to count for the event that wanted to show it.
TEST_F(MissingBundle, LeavesNobodyOut) {
  // Without can_be_null the request fails, so Try returns false. The fence must still not count
  // this as a reason to shut the event out.
  Fence fence("races");
  EXPECT_FALSE(fence.Try("a level's windows", [] { Assets::Request("fair/tent"); }));
  EXPECT_FALSE(fence.IsOut());
}

// The configuration and the list of what the bundles hold are downloaded apart, and one of them may fail to come.
TEST_F(MissingBundle, DoesNotStopAGameWhoseConfigurationDoesNotKnowIt) {
  // The unknown bundle goes in front, so the list reads zoo, fair. If the loader gave up at the
  // first name without a rule, it would lose fair as well, which the last expectation checks.
  mapping.bundles.insert(mapping.bundles.begin(), ConfAssetsByBundle())->bundle = "zoo";
  PublishMapping();
  game.root().RestartGame();
  EXPECT_TRUE(game.ReachTitleScreen());
  EXPECT_FALSE(Assets::loader().IsFromResources("fair/tent", AssetType::Layout))
      << "what the configuration knows is there";
}

TEST(RootContent, AsksTheMakerForTheCompression) {
  RunningGame game;
  game.Step();
  // The value is stored where the mock switch looks it up, and comes back through the function
  // that ConfigureAssetLoaders has installed.
  Preferences::Get().SetString(MockRemoteSwitch::MakeKey("dlc_fallback_compression"), "lowres");
  EXPECT_EQ(AssetBundleAtlasCompression::GetFallbackCompression(), "lowres");
}

TEST(RootContent, LetsGoOfWhatNobodyUsesWhenMemoryRunsShort) {
  RunningGame game;
  ASSERT_TRUE(game.ReachTitleScreen());
  constexpr const char* PAGE = UITitleScreen::BOOK_PAGE_PREFAB;
  // Requested and released at once, the page lies free in the pool, which is what trimming is
  // meant to remove.
  Assets::Release(Assets::Request(PAGE));
  // This only queues the trimming. The page is still there right after the call and goes in the
  // next step, when the queue is worked off.
  OnLowMemory();
  EXPECT_GT(Assets::CountFreeInPool(PAGE), 0) << "who works at this moment may come back to it";
  game.Step();
  EXPECT_EQ(Assets::CountFreeInPool(PAGE), 0);
}

// Spoils the downloaded configuration, scripts, dictionary and dependency list, and expects the
// game to start from the packed ones.
TEST(DownloadedFiles, GiveWayToThePackedOnesWhenTheyCantBeRead) {
  RunningGame game;
  // The files are replaced while no game is running, so that the next launch is the first to read
  // them.
  game.Quit();
  // The dictionary spoilt below is the English one, so the game has to start in English to come
  // across it.
  game.Set(Settings::GAME_I18N_DEFAULT_LANGUAGE, EnumLanguage::en);
  Preferences::Get().DeleteAll();
  const std::vector<std::string> files{ConfigsExtensions::BUNDLE_FILE, ScriptEnvironment::BundlePath,
                                       "ext_config/dict.en.bytes", AssetLoading::SysFileFullName("dlc_deps.bytes")};
  for (const std::string& file : files)
    ASSERT_FALSE(WriteFile(ExtFiles::Lookup(file).PathOverride(file), "half a page"));
  game.Launch();
  EXPECT_TRUE(game.ReachTitleScreen());
  // A full configuration and a translated button show that the packed files were really read, and
  // not just that the start went through.
  EXPECT_GT(game.root().conf->Count(), 100);
  EXPECT_EQ(game.Text(RunningGame::PLAY), "Play");
  // Falling back must leave a trace: the log has to name every spoilt file.
  for (const std::string& file : files)
    EXPECT_THAT(game.log, testing::Contains(testing::Field(&LogEvent::text, testing::HasSubstr(file))));
}

}  // namespace
}  // namespace game
