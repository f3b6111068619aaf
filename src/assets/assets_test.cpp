/*
 * Checks lending, preloading and unloading through the public calls, with Harness stepping the
 * frames that loads wait for. The pool is static and outlives each test, so the fixture sets up
 * its scenes before a test and clears it afterwards.
 */
#include "assets/assets.h"

#include <gtest/gtest.h>

#include "assets/async_asset_preload_request.h"
#include "engine/base/error.h"
#include "testing/harness.h"

namespace game {
namespace {

// The destructor's body runs before its members go, so the harness still exists while the pool is
// emptied.
struct Pool : testing::Test {
  Pool() { Assets::Init(); }
  ~Pool() override { Assets::UnloadUnused(0, AssetUnloadMode::Everything); }
  Harness game;
};

TEST_F(Pool, LendsReleasedObjectsAgain) {
  SceneObject* first = Assets::Request("chest");
  SceneObject* second = Assets::Request("chest");
  EXPECT_NE(first, second);
  // The new name shows later that the same instance came back, not a fresh one.
  first->SetName("mine");
  Assets::Release(first);
  EXPECT_FALSE(first->IsActive());
  EXPECT_EQ(first->InScene().Name(), "Assets Pool");
  EXPECT_EQ(Assets::Request("vase")->Name(), "vase(Clone)");
  SceneObject& shelf = SceneObject::Create("shelf");
  EXPECT_EQ(Assets::Request("chest", {.parent = &shelf}), first);  // with all that it had
  EXPECT_EQ(first->Name(), "mine");
  EXPECT_EQ(first->Parent(), &shelf);

  // A second run on the reused lamp would add the suffix twice.
  const Assets::Params params{.preprocess_asset = [](SceneObject& made) { made.SetName(made.Name() + " prepared"); }};
  Assets::Release(Assets::Request("lamp", params));
  EXPECT_EQ(Assets::Request("lamp", params)->Name(), "lamp(Clone) prepared");

  Assets::Release(first);
  first->Destroy();  // behind the pool's back
  // The other chest is still lent and the first one's item is dropped as dead, so a new instance
  // has to be made.
  EXPECT_NE(Assets::Request("chest"), first);
  Assets::Release(&shelf);  // not from the pool: nothing happens
  EXPECT_TRUE(shelf.IsActive());
  EXPECT_EQ(Assets::Request("missing", {.can_be_null = true}), nullptr);
}

TEST_F(Pool, PreloadsWhatIsMissing) {
  Assets::Release(Assets::Request("sound/temp_audio"));
  // One is parked already, so 2 of the 3 are made.
  auto load = Assets::PreloadAsync("sound/temp_audio", AssetType::Layout, 3);
  game.Step();
  game.Step();
  EXPECT_EQ(load.Take(), 2);
  EXPECT_EQ(Assets::CountFreeInPool("sound/temp_audio"), 3);
  EXPECT_EQ(Assets::PreloadAsync("sound/temp_audio", AssetType::Layout, 3).Take(), 0);
  EXPECT_TRUE(Assets::RequestAsync("sound/temp_audio").IsDone());  // without losing a frame
}

TEST_F(Pool, PreloadsAListSixteenAtATime) {
  AsyncAssetPreloadRequest request(std::vector<Assets::PreloadRequest>(20, {.prefab = "sound/temp_audio"}));
  EXPECT_EQ(request.GetProgress(), 0);
  const auto cancel = std::make_shared<CancelSource>();
  auto run = request.Run(cancel);
  // 16 are loading and 4 wait, which makes 20 of 20 still open.
  EXPECT_EQ(request.GetProgress(), 0);  // all of them load or wait
  while (request.GetProgress() == 0) game.Step();
  game.Step();
  EXPECT_TRUE(run.IsDone());
  EXPECT_EQ(request.GetProgress(), 1);
  // The first 16 each saw no free instance and made one; the last 4 found some parked and made
  // none.
  EXPECT_EQ(Assets::CountFreeInPool("sound/temp_audio"), 16) << "those who began together found none";

  AsyncAssetPreloadRequest cancelled(std::vector<std::string>{"a", "b"});
  cancel->Cancel();
  // Each worker sees the cancel before its first load, so the run is done without a frame.
  EXPECT_TRUE(cancelled.Run(cancel).IsDone());
  EXPECT_EQ(Assets::CountFreeInPool("a"), 0);
}

TEST_F(Pool, UnloadsByMark) {
  Assets::PushMark(7);
  const Ref<SceneObject> marked = Assets::Request("marked"), used = Assets::Request("marked");
  Assets::PopMark();
  const Ref<SceneObject> other = Assets::Request("other");
  EXPECT_THROW(Assets::PopMark(), Error);
  Assets::Release(marked.Get());
  Assets::Release(other.Get());
  // Of the two with mark 7 only the released one goes; `other` was made with no mark on the stack.
  Assets::UnloadUnused(7, AssetUnloadMode::Pool);
  EXPECT_TRUE(marked.IsGone());
  EXPECT_TRUE(used && other);
  Assets::UnloadUnused(0, AssetUnloadMode::Pool);
  EXPECT_TRUE(other.IsGone());
  EXPECT_TRUE(used);
}

}  // namespace
}  // namespace game
