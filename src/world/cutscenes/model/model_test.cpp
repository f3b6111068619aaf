/*
 * Checks the cutscene model together with the code that plays it: paths, curve conversion, object
 * lookup, camera blends and the saving of decor. Tests that work with scene objects create a
 * Harness first.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/drawing/camera.h"
#include "records/save/state.h"
#include "testing/harness.h"
#include "world/cutscenes/cutscene_camera_focus.h"
#include "world/cutscenes/cutscene_decor_manager.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/cutscenes/cutscene_utils.h"
#include "world/cutscenes/model/animation_curve_extension.h"
#include "world/cutscenes/model/vertex_path.h"

namespace game {
namespace {

VertexPath PathThrough(std::initializer_list<Vec3> corners) {
  CutscenePath path;
  for (auto to = corners.begin() + 1; to != corners.end(); ++to) {
    CutscenePathCurve& line = path.AddNew();
    // Doubled control points make the curve a straight line, but its pace in t is uneven: slow at
    // the ends and fast in the middle.
    line.p0 = line.p1 = to[-1];
    line.p2 = line.p3 = *to;
  }
  return path.ToVertexPath();
}

float Apart(Vec3 a, Vec3 b) {
  return (a - b).Length();
}

TEST(VertexPath, IsFollowedAtAnEvenPaceInEitherDirectionOfTime) {
  VertexPath path = PathThrough({{0, 0, 0}, {0, 0, 0}, {3, 0, 0}, {3, 0, 1}});  // its first curve has no length
  // The path is 0 + 3 + 1 = 4 long, so 0.5 lies 2 along it and 0.25 lies 1 along it. The last
  // entry goes back in time, which makes the search start afresh.
  const std::pair<float, Vec3> spots[] = {{0, {}}, {0.5f, {2, 0, 0}}, {1, {3, 0, 1}}, {0.25f, {1, 0, 0}}};
  for (const auto& [time, spot] : spots) EXPECT_LT(Apart(path.EvaluatePosition(time), spot), 1e-4f) << time;
}

TEST(VertexPath, TurnsWhatItLeadsAlongTheWayAndKeepsItLevel) {
  Harness game;
  Transform& walker = SceneObject::Create("walker").transform;
  // The direction (4, 3, 0) is levelled to (4, 0, 0) and then reversed, because move_back is set.
  PathThrough({{0, 0, 0}, {4, 3, 0}}).EvaluateTransform(0, walker, true, true, true);
  EXPECT_LT(Apart(walker.Forward(), {-1, 0, 0}), 1e-4f);

  walker.SetPosition({7, 0, 0});
  VertexPath().EvaluateTransform(0.5f, walker, false, true, true);
  EXPECT_EQ(walker.Position().x, 7);
}

TEST(AnimationCurve, TakesTheWeightsThatCountAndJumpsWhereASlopeIsInfinite) {
  std::vector<ConfAnimationCurveKey> keys(2);
  keys[1].time = keys[1].value = 1;
  keys[0].out_weight = keys[1].in_weight = 1;
  using AnimationCurveExtension::ToAnimationCurve;
  // The weights do not count yet, so this is plain 3t^2 - 2t^3 at t = 0.392.
  EXPECT_NEAR(ToAnimationCurve(keys).At(0.392f), 0.3405f, 1e-4f);
  keys[0].weighted_mode = keys[1].weighted_mode = 3;
  // With both weights at 1, time 0.392 falls at curve parameter 0.2, as 3 * 0.64 * 0.2 + 0.008 =
  // 0.392. The value there is 3 * 0.04 - 2 * 0.008 = 0.104.
  EXPECT_NEAR(ToAnimationCurve(keys).At(0.392f), 0.104f, 1e-4f);
  keys[0].out_tangent = INFINITY;
  EXPECT_EQ(ToAnimationCurve(keys).At(0.9f), 0);
}

TEST(CutscenePlayer, AnEasingThatSwingsBeyondTheEndKeepsToThePath) {
  Harness game;
  SceneObject& walker = SceneObject::Create("walker");
  CutsceneTimelineTransform node;
  node.mode = CutsceneTransformApplyMode::PATH;
  node.path_easing_curve = Curve({{0, 0}, {0.8f, 1.2f}, {1, 1}});
  CutscenePathCurve& line = node.path.AddNew();
  line.p2 = line.p3 = {4, 0, 0};
  // The easing gives 1.2 at 0.8, past the end of the path. The walker must stand at the end, x =
  // 4, moved by the offset of 9 in z, and stay there frame after frame.
  for (int frame = 0; frame < 3; ++frame) CutscenePlayer::ApplyTransform(walker, node, 0.8f, {0, 0, 9});
  EXPECT_LT(Apart(walker.transform.Position(), {4, 0, 9}), 1e-4f);

  CutsceneTimelineTransform nowhere;
  nowhere.mode = CutsceneTransformApplyMode::PATH;
  CutscenePlayer::ApplyTransform(walker, nowhere, 0.5f, {0, 0, 9});
  EXPECT_LT(Apart(walker.transform.Position(), {4, 0, 9}), 1e-4f);
}

TEST(CutsceneUtils, APathStartsAtTheFirstRootThatIsActive) {
  Harness game;
  // Two roots share a name, and the first is switched off, so the lookup must pass it over. The
  // second lamp is off as well but is still found.
  SceneObject::Create("lamp", &SceneObject::Create("house")).Parent()->SetActive(false);
  SceneObject& lamp = SceneObject::Create("lamp", &SceneObject::Create("house"));
  lamp.SetActive(false);
  EXPECT_EQ(CutsceneUtils::FindGameObject("house/lamp"), &lamp);
  EXPECT_EQ(CutsceneUtils::FindGameObject("house"), lamp.Parent());
  EXPECT_EQ(CutsceneUtils::FindGameObject(""), nullptr);
}

TEST(CutsceneCameraFocus, TheCameraArrivesAtTheEndOfABlendAndIsThenLeftAlone) {
  Harness game;
  Camera& camera = SceneObject::Create("camera").Add<Camera>();
  auto& focus = SceneObject::Create("focus").Add<CutsceneCameraFocus>();
  focus.target_camera(camera);
  float now = 0;
  BlendingGuide guide([&] { return now; });
  guide.transition_duration = 0.6f;
  focus.BlendFrom({8, 0, 0}, guide);
  const auto x_at = [&](float time) { return now = time, game.Step(), camera.Placement().Position().x; };
  // Half of the time eases to 1 - 0.5 * 0.5 = 0.75, which leaves a quarter of the 8.
  EXPECT_NEAR(x_at(0.3f), 2, 1e-4f);
  EXPECT_EQ(x_at(0.7f), 0);
  camera.Placement().SetPosition({5, 0, 0});
  // The blend is over, so a position set from outside must survive the next step.
  EXPECT_EQ(x_at(0.8f), 5);
}

TEST(CutsceneDecorManager, SavesWhatIsStillInTheWorld) {
  CutsceneDecorManager decor;
  decor.SaveCutsceneDecor(2, 9, false);
  for (const std::uint32_t id : {3, 4, 5}) decor.SaveCutsceneDecor(id, id + 7, true);
  decor.SaveCutsceneDecor(4, 20, false);
  DataGame state;
  decor.Save(state);
  ASSERT_EQ(state.cutscene_decor.size(), 2u);
  EXPECT_EQ(state.cutscene_decor[1].id, 2u);

  CutsceneDecorManager loaded;
  loaded.Load(state);
  EXPECT_EQ(loaded.GetCutsceneId(5), 12u);
  // The last call for 4 passed false, so it yields 0 after loading, while 5 keeps 5 + 7 = 12.
  EXPECT_EQ(loaded.GetCutsceneId(4), 0u);
}

}  // namespace
}  // namespace game
