/*
 * Checks how bundled assets are loaded, waited for, replaced and unloaded, using package files
 * written into a scratch folder. The fixture writes a mapping and configures the loader that
 * Assets shares, and a test delivers a bundle file at the moment it wants the bundle to be there.
 * Asynchronous loads move on as the test steps the game, so the state between two steps can be
 * checked. As the loader and the folders outlive a test, the fixture's destructor puts them back.
 * The last test needs no bundle and covers the choice of atlas compression.
 */
#include "assets/asset_loading.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "assets/assets.h"
#include "assets/bundles/asset_bundle_atlas_compression.h"
#include "assets/bundles/asset_bundle_recompression.h"
#include "assets/files/ext_files.h"
#include "assets/files/hash.h"
#include "assets/resource_sprites.h"
#include "assets/sprite_atlas_cellar.h"
#include "engine/base/error.h"
#include "engine/content/content.h"
#include "engine/content/layout.h"
#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "engine/drawing/material.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/texture.h"
#include "records/content/bundles.h"
#include "records/content/dependencies.h"
#include "records/meta_data.h"
#include "testing/harness.h"
#include "testing/scratch_folder.h"

namespace game {
namespace {

namespace fs = std::filesystem;
// Its 40 by 20 is the size that tests expect of a sprite once its picture has arrived.
constexpr const char* PICTURE = "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"40\" height=\"20\"></svg>";

// Bundles has a bundle "fair" with a tent, its atlas and a material. It is not on the device before it is delivered.
struct Bundles : testing::Test {
  Bundles() {
    kept = GameFolders();
    // Has to precede Configure, which writes the mapping below this folder and reads it back
    // through ExtFiles.
    GameFolders().packed = folder.path;
    ExtFiles::Init("", false, {});
    // Tests rely on this order: bundle_rules[0] is fair. The rule for circus has no entry in the
    // mapping until a test adds one.
    for (const char* bundle : {"fair", "circus"}) conf.bundle_rules.emplace_back().asset_bundle = bundle;
    ConfAssetsByBundle& fair = mapping.bundles.emplace_back();
    fair.bundle = "fair";
    fair.assets = {"fair/tent", "fair/light"};
    fair.atlases = {"Assets/art/_atlases/_on_demand/astc8x8/ui_fair.spriteatlas",
                    "Assets/art/_atlases/_on_demand/default/ui_fair.spriteatlas"};
    fair.atlas_filenames = {"ui_fair"};
    // This is why the delivered file is called fair_default.engine3d, while circus, which doesn't
    // set it, is read from circus.engine3d.
    fair.has_compression_variants = true;
    Configure();
  }
  ~Bundles() override {
    loading.Reset();
    // A loaded bundle survives Reset and would still be open in the next test. It has to go while
    // the folders still point to the scratch folder, since Unload loads from there.
    if (AssetBundleIsLoaded()) Unload();
    GameFolders() = kept;
    ExtFiles::Init("", false, {});
  }

  // Writes the mapping anew each time, so a test that changes it calls this again;
  // loading.Configure alone would read the old file.
  void Configure() {
    std::string bytes;
    MetaData::Save(mapping, bytes);
    WriteFile(folder / "ext_files" / AssetLoading::MAPPING_REPORT_FILE(), bytes);
    loading.Configure(conf);
  }
  fs::path File() const { return folder / "ext_files/bundles/standalone/fair_default.engine3d"; }
  // The tent's JSON is the part that varies, so a test can tell by a position or scale which
  // delivery it got. WriteFile's result is false on success.
  void Deliver(const std::string& tent = "{}") {
    EXPECT_FALSE(WriteFile(File(), Package::Pack({{"layouts/fair/tent.json", tent},
                                                  {"materials/fair/light.json", R"({"blend": "add"})"},
                                                  {"art/fair/flag.svg", PICTURE},
                                                  {"atlases/_on_demand/default/ui_fair.json", R"(["fair/flag"])"}},
                                                 Package::Compression::Small)));
  }
  // Asks the content and not the loader, so the answer holds after Reset too, when the loader
  // knows no bundles.
  bool AssetBundleIsLoaded() const { return HasLayout("fair/tent"); }
  void Unload() {
    loading.Configure(conf);
    // Configure has just made new loaders; this load gives the one for fair its bundle, so that
    // there is something to unload.
    loading.LoadAsset("fair/tent", AssetType::Layout);
    // Stays registered after Unload returns and condemns every bundle until the next Configure.
    loading.RegisterBundleUsageHeuristic([](const auto&) { return AssetLoading::BundleUsage::Unused; });
    loading.UnloadUnusedBundles();
  }

  Harness game;
  const ScratchFolder folder;
  Folders kept;
  ConfAssetBundles conf;
  ConfAssetsByBundleDistribution mapping;
  AssetLoading& loading = Assets::loader();
  Subscription quiet = ListenToLog([](const LogEvent&) {});
};

TEST_F(Bundles, LoadWithTheirFirstAssetAndGoWhenNobodyNeedsThem) {
  Deliver();
  EXPECT_FALSE(loading.AssetBundleIsLoaded(conf.bundle_rules[0]));
  EXPECT_TRUE(loading.LoadAsset("fair/tent", AssetType::Layout));
  EXPECT_TRUE(loading.AssetBundleIsLoaded(conf.bundle_rules[0]));
  EXPECT_EQ(Assets::LoadRawAsset<Material>("fair/light")->blend, Blend::Add);
  EXPECT_FALSE(loading.LoadAsset("fair/light", AssetType::Layout)) << "there is none of this type";
  EXPECT_TRUE(loading.IsFromResources("elsewhere", AssetType::Layout));
  // The name does resolve to the loader of fair, but LoadAsset passes it on as a Relative path,
  // and a bare atlas name would need AssetPathMode::Filename.
  EXPECT_THROW(loading.LoadAsset("ui_fair", AssetType::SpriteAtlas), Error) << "atlases are known by name only";

  // Two say nothing against it, the third does.
  using Usage = AssetLoading::BundleUsage;
  std::vector<Usage> answers{Usage::Undefined, Usage::InUse, Usage::InUse};
  // The heuristics refer to the elements of answers, so changing answers[2] below changes the
  // verdict without registering again. The vector must not grow meanwhile. The references die with
  // the test, and the fixture's destructor drops the heuristics first thing.
  for (const Usage& answer : answers) loading.RegisterBundleUsageHeuristic([&answer](const auto&) { return answer; });
  loading.UnloadUnusedBundles();
  EXPECT_TRUE(AssetBundleIsLoaded());
  answers[2] = Usage::Unused;
  loading.UnloadUnusedBundles();
  EXPECT_FALSE(AssetBundleIsLoaded());
  EXPECT_TRUE(loading.LoadAsset("fair/tent", AssetType::Layout)) << "the next request loads it again";
}

TEST_F(Bundles, OpenForAPictureThatIsWantedByItsPath) {
  // Without this entry the path would resolve to resources, and the picture would not open the
  // bundle.
  mapping.bundles[0].atlas_filenames.push_back("fair/flag");
  Configure();
  Deliver();
  const Ref<Sprite> flag = FindSpriteFromResource("fair/flag");
  ASSERT_TRUE(game.StepUntil([&] { return flag->HasTexture(); }));
  game.Step(0.1f);
  EXPECT_TRUE(loading.IsFromResources("fair/flag", AssetType::Layout)) << "a layout of this name is another thing";
}

TEST_F(Bundles, OpenForALayoutThatTakesAfterOneOfTheirs) {
  ConfAssetsByBundle& circus = mapping.bundles.emplace_back();
  circus.bundle = "circus";
  circus.assets = {"circus/ring"};
  Configure();
  // The ring sets no position of its own, so the 7 below can only come from the tent, which means
  // that loading circus/ring has opened fair as well.
  Deliver(R"({"position": [7, 0, 0]})");
  WriteFile(folder / "ext_files/bundles/standalone/circus.engine3d",
            Package::Pack({{"layouts/circus/ring.json", R"({"layout": "fair/tent"})"}}));
  SceneObject* ring = Assets::Request("circus/ring");
  EXPECT_EQ(ring->transform.LocalPosition().x, 7);
  Assets::Destroy(ring);
}

TEST_F(Bundles, LoadFromAFasterCopyWhileThatIsWholeAndOfTheSameVersion) {
  GameFolders().temporary = folder / "temporary";
  const std::string path = "bundles/standalone/fair_default.engine3d";
  // The manifest carries the checksum of the file just written, so a tent with other content
  // counts as another version, and a copy made of the previous one is no longer accepted.
  const auto publish = [&](const std::string& tent) {
    Deliver(tent);
    WriteFile(folder / "ext_files/manifest.json", R"({"version": "1", "items": [{"path": ")" + path + R"(", "crc": )" +
                                                      std::to_string(*Hash::CRC32File(File())) + "}]}");
    ExtFiles::Init("", false, {});
  };
  const auto optimize = [&] {
    auto optimizing = loading.OptimizeAssetBundles();
    EXPECT_TRUE(game.StepUntil([&] { return optimizing.IsDone(); }, 600));
    return AssetBundleRecompression::GetRecompressedPath(path);
  };
  publish("{}");
  EXPECT_FALSE(optimize()) << "its rule does not ask for it";

  for (const auto target : {EnumAssetBundleCompression::LZ4ChunkBased, EnumAssetBundleCompression::Uncompressed}) {
    // There is no new Configure before optimize, so the loader has to see this change through its
    // rule: it must refer to the rule in conf, not to a copy.
    conf.bundle_rules[0].recompress_into = target;
    // The target's number goes into the scale, so each round has its own content and comparing the
    // text shows that the copy was made from this round's file.
    const std::string tent = R"({"layer": "UI", "scale": )" + std::to_string(int(target)) + "}";
    publish(tent);
    // In the second round the copy of the first still belongs to the older version, so it must not
    // be offered.
    EXPECT_FALSE(AssetBundleRecompression::GetRecompressedPath(path));
    const auto copy = optimize();
    ASSERT_TRUE(copy);
    EXPECT_EQ(Package::Read(*copy)->Get("layouts/fair/tent.json"), tent);
    EXPECT_TRUE(loading.LoadAsset("fair/tent", AssetType::Layout));
    // The content is found below the copy's path, which proves that the bundle was opened from
    // there and not from the delivered file.
    EXPECT_THAT(FindContent("layouts", "fair/tent"), testing::StartsWith(*copy));
    Unload();
  }

  WriteFile(AssetBundleRecompression::GetDstPath(path), "damaged");
  EXPECT_FALSE(AssetBundleRecompression::GetRecompressedPath(path));
  // Now the source itself can't be unpacked. The failure is logged and not thrown, so optimize
  // just finds no copy, and no valid summary may remain.
  WriteFile(File(), "no bundle");
  EXPECT_FALSE(optimize());
  EXPECT_FALSE(AssetBundleRecompression::LoadSummary(path).IsValid());
}

TEST_F(Bundles, MayGoWhileALocationHasItsPicturesInTheCellar) {
  mapping.bundles[0].atlas_filenames.push_back("fair/flag");
  Configure();
  Deliver();
  // Opens the bundle, so that Find below has a flag to find.
  loading.LoadAsset("fair/tent", AssetType::Layout);
  SceneObject& location = SceneObject::Create("location");
  auto& flag = location.Add<SpriteRenderer>();
  flag.sprite = Sprite::Find("fair/flag");
  auto& cellar = SceneObject::Create("world").Add<SpriteAtlasCellar>();

  // The first round brings the sprites back from the cellar under the number 7 they were shelved
  // with, the second through the location alone. Unload empties the renderer's sprite each time,
  // so neither can pass by what was left over.
  for (const bool by_location : {true, false}) {
    cellar.ShelvePrepare(7);
    cellar.ShelveSprites(location);
    Unload();
    EXPECT_FALSE(flag.sprite);
    by_location ? cellar.RestoreSprites(7) : MissingSpriteRecovery::RecoverMissingSprites(location);
    ASSERT_TRUE(flag.sprite);
    // The sprite is there at once but its picture loads later, so its size has to be waited for.
    EXPECT_TRUE(game.StepUntil([&] { return flag.sprite->Size() == Vec2(40, 20); }, 600));
    game.Step(0.1f);
  }
}

TEST_F(Bundles, SeveralWaitForOneLoadAndWhoCannotWaitEndsIt) {
  Deliver();
  auto first = loading.LoadAssetAsync("fair/tent", AssetType::Layout);
  auto second = loading.LoadAssetAsync("fair/light", AssetType::Material);
  // Both loads have been started, but no step has been made, so nothing is open yet.
  EXPECT_FALSE(AssetBundleIsLoaded());
  // Finishes the bundle load that the two tasks are waiting for, instead of waiting for them.
  EXPECT_TRUE(loading.LoadAsset("fair/tent", AssetType::Layout));
  ASSERT_TRUE(game.StepUntil([&] { return first.IsDone() && second.IsDone(); }));
  EXPECT_TRUE(first.Take() && second.Take());

  // A caller who gives up while the asset loads leaves nothing behind that others wait for.
  Unload();
  // Removes the heuristic that Unload left behind and starts from new loaders.
  loading.Configure(conf);
  auto third = loading.LoadAssetAsync("fair/tent", AssetType::Layout);
  // Cancelled before the first step, so the load has begun but can't have finished. The fourth
  // must still get its asset.
  third.Cancel();
  auto fourth = loading.LoadAssetAsync("fair/tent", AssetType::Layout);
  ASSERT_TRUE(game.StepUntil([&] { return fourth.IsDone(); }));
  EXPECT_TRUE(fourth.Take());
}

TEST_F(Bundles, MissingOnesAreReportedAndWaitedFor) {
  int told = 0;
  const auto remembering = loading.OnMissingAssetBundleDetectedInSyncCall.Subscribe(
      [&](const std::string& asset, const std::string& bundle) {
        // Counts a report only if both names are right. The asset is named by its full path with
        // extension, as AssetFullPath builds it.
        told += asset == "Assets/_Delivery/fair/tent.prefab" && bundle == "fair";
      });
  EXPECT_THROW(Assets::Request("fair/tent"), Error) << "no stand-in for what is only not here yet";
  EXPECT_EQ(Assets::Request("fair/tent", {.can_be_null = true}), nullptr);
  EXPECT_EQ(told, 2);
  // Nobody listens to OnMissingAssetBundleDetected yet, so ResolveMissingAssetBundle proceeds at
  // once, the second try finds no file either, and the load ends with an empty asset.
  auto without_listener = loading.LoadAssetAsync("fair/tent", AssetType::Layout);
  ASSERT_TRUE(game.StepUntil([&] { return without_listener.IsDone(); }));
  EXPECT_FALSE(without_listener.Take());

  std::function<void()> go_on;
  const auto resolving = loading.OnMissingAssetBundleDetected.Subscribe(
      [&](const std::string&, const std::string&, const std::function<void()>& proceed) { go_on = proceed; });
  auto waiting = Assets::PreloadAsync("fair/tent", AssetType::Layout, 2);
  ASSERT_TRUE(game.StepUntil([&] { return go_on != nullptr; }));
  Deliver();
  game.Step(1);
  // The file is there by now, but the load goes on only when the listener calls proceed.
  EXPECT_FALSE(waiting.IsDone());
  go_on();
  ASSERT_TRUE(game.StepUntil([&] { return waiting.IsDone(); }));
  EXPECT_EQ(waiting.Take(), 2);
  Assets::UnloadUnused(0, AssetUnloadMode::Pool);
}

TEST_F(Bundles, TakeANewFileWithTheNextRequest) {
  // Shifts the first file's time an hour before or after that of the second. With +1 the new file
  // looks older, so a changed file has to be noticed by a different time, not by a later one.
  for (const int hours : {-1, 1}) {  // the clock may be set back between the two files
    Deliver(R"({"position": [1, 0, 0]})");
    fs::last_write_time(File(), fs::last_write_time(File()) + std::chrono::hours(hours));
    const Ref<SceneObject> old_tent = Assets::Request("fair/tent");
    const Ref<SpriteAtlas> atlas = loading.PreloadAtlasSync("ui_fair");
    ASSERT_TRUE(atlas);
    EXPECT_TRUE(atlas->GetSprite("flag"));
    loading.Configure(conf);  // the game begins anew, its bundles stay loaded
    // Begins while the old file is in place and ends after it was replaced; it must succeed either
    // way.
    auto on_its_way = loading.LoadAssetAsync("fair/light", AssetType::Material);
    Deliver(R"({"position": [2, 0, 0]})");
    const SceneObject* new_tent = Assets::Request("fair/tent");
    EXPECT_EQ(new_tent->transform.LocalPosition().x, 2);
    EXPECT_TRUE(old_tent && atlas) << "what was made of the old one stays";
    ASSERT_TRUE(game.StepUntil([&] { return on_its_way.IsDone(); }));
    EXPECT_TRUE(on_its_way.Take());
    Assets::Destroy(old_tent.Get());
  }
}

TEST_F(Bundles, PicturesAreShownAsSoonAsTheirBundleIsHere) {
  ConfAssetsByBundle& circus = mapping.bundles.emplace_back();
  circus.bundle = "circus";
  // Only the ring is packed below. The mapping promises circus/lost, but the bundle won't have it.
  circus.atlas_filenames = {"circus/ring", "circus/lost"};
  Configure();
  const Ref<Sprite> ring = &Sprite::Load("circus/ring");
  EXPECT_FALSE(ring->HasTexture());
  EXPECT_EQ(ring->Drawn({20, 20}).Pixels().At(10, 10), 0u) << "nothing is seen before";
  // Gives the request time to find its bundle missing, so that it is the notification below that
  // brings the picture.
  game.Step(0.2f);
  WriteFile(folder / "ext_files/bundles/standalone/circus.engine3d", Package::Pack({{"art/circus/ring.svg", PICTURE}}));
  loading.NotifyAssetBundlesRefreshed();
  ASSERT_TRUE(game.StepUntil([&] { return ring->HasTexture(); }));
  EXPECT_EQ(ring->Size().x, 40);
  EXPECT_EQ(Sprite::Find("circus/ring"), ring.Get());
  // The bundle is loaded now, so request_absent_picture returns false for a picture it lacks, and
  // something visible is drawn instead of the empty pixels of one still awaited.
  EXPECT_NE(Sprite::Load("circus/lost").Drawn({20, 20}).Pixels().At(10, 10), 0u) << "everybody sees what will not come";
  loading.RegisterBundleUsageHeuristic([](const auto&) { return AssetLoading::BundleUsage::Unused; });
  game.Step();
  loading.UnloadUnusedBundles();
  EXPECT_TRUE(ring.IsGone());
}

TEST_F(Bundles, AreConfiguredByAMappingThatFitsTheRules) {
  // The rules know only fair and circus, so this entry makes FillBundleLoaderMapping throw after
  // it has mapped fair.
  mapping.bundles.emplace_back().bundle = "zoo";
  try {
    Configure();
    FAIL();
  } catch (const Error& error) {
    EXPECT_NE(std::string(error.what()).find("(current bundle: 'zoo')"), std::string::npos) << error.what();
  }
}

TEST_F(Bundles, AtlasesComeWhenTheirBundleIsHereAndTheirRoomIsOpen) {
  bool is_locked = true;
  loading.RegisterAtlasLateBindingFilter([&](const std::string&) {
    return is_locked ? AssetLoading::AssetFilterStatus::ShouldDeferLoading
                     : AssetLoading::AssetFilterStatus::ShouldLoad;
  });
  int outdated = 0, bound = 0, announced = 0;
  const auto listening = loading.OnAtlasBound.Subscribe(
      [&](const std::string& name, const SpriteAtlas&) { announced += name == "ui_fair"; });
  loading.RequestLateBindingAtlas("ui_fair", [&](SpriteAtlas&) { ++outdated; });
  // Replaces the callback of the line before, so outdated stays 0 to the end.
  loading.RequestLateBindingAtlas("ui_fair", [&](SpriteAtlas&) { ++bound; });
  const auto settle = [&] {
    game.Step(0.2f);
    game.StepUntil([&] { return !loading.DeferredRequestProcessingIsInProgress(); });
  };
  Deliver();
  loading.NotifyAssetBundlesRefreshed();  // it waits for something else
  // This is the right notification, but the filter still answers ShouldDeferLoading, so the
  // request goes on waiting.
  loading.NotifyGameplayAssetRequirementsChanged();
  settle();
  EXPECT_EQ(bound, 0);
  is_locked = false;
  loading.NotifyGameplayAssetRequirementsChanged();
  settle();
  EXPECT_EQ(bound, 1);
  EXPECT_EQ(announced, 1);
  EXPECT_EQ(outdated, 0);

  auto preload = loading.PreloadAtlas("ui_fair");
  // Taken without a step: the second call returns 0 at once and doesn't wait for the first.
  EXPECT_EQ(loading.PreloadAtlas("ui_fair").Take(), 0) << "it is on its way";
  // Asked for while the preload is still running, this request has to be served as well, which
  // raises bound from 1 to 2.
  loading.RequestLateBindingAtlas("ui_fair", [&](SpriteAtlas&) { ++bound; });
  ASSERT_TRUE(game.StepUntil([&] { return preload.IsDone(); }));
  EXPECT_EQ(preload.Take(), 1);
  game.Step();
  EXPECT_EQ(bound, 2);
  // The Configure within Unload keeps the preload cache, so the missing entry below is due to the
  // unloading alone.
  Unload();
  EXPECT_EQ(loading.AtlasPreloadCacheCheck("ui_fair"), nullptr) << "it went with its bundle";
}

TEST(AssetBundleAtlasCompression, TakesWhatIsForcedAndRefusesWhatTheMakerMayNotChoose) {
  using Compression = AssetBundleAtlasCompression;
  EXPECT_EQ(Compression::GetCompressionForDevice(), "default");
  Preferences::Get().SetString("AssetBundleAtlasCompression_FORCE_COMPRESSION", "lowres");
  EXPECT_EQ(Compression::GetCompressionVariant({}), "lowres");
  // The forced value would otherwise win over the remote switch tested next, and preferences
  // outlast the test.
  Preferences::Get().Delete("AssetBundleAtlasCompression_FORCE_COMPRESSION");
  // Of the three answers only lowres is taken over; an empty one and astc8x8 both end as default.
  for (const auto& [value, expected] : {std::pair{"lowres", "lowres"}, {"", "default"}, {"astc8x8", "default"}}) {
    Compression::remote_compression_switch = [value = value](std::string_view) { return std::string(value); };
    EXPECT_EQ(Compression::GetFallbackCompression(), expected) << value;
  }
  // The switch is static and would go on answering in later tests.
  Compression::remote_compression_switch = nullptr;
}

}  // namespace
}  // namespace game
