#include "engine/drawing/camera.h"

#include <gtest/gtest.h>

#include "engine/device/screen.h"
#include "testing/harness.h"

namespace engine {
namespace {

class CameraTest : public testing::Test {
 protected:
  ~CameraTest() override { Screen::Get().Resize(1334, 750); }

  Harness game_;
  Camera& eye_ = SceneObject::Create("eye").Add<Camera>();
};

TEST_F(CameraTest, PointsCountFromTheBottomLeftWithTheDistanceAsDepth) {
  eye_.Placement().SetPosition({3, 4, -10});
  eye_.SetSize(5);
  EXPECT_TRUE(eye_.WorldToScreen({3, 4, 2}) == Vec3(667, 375, 12));
  EXPECT_NEAR(eye_.WorldToScreen({3, 9, 2}).y, 750, 0.001);
  EXPECT_NEAR(eye_.ViewportToWorld({0, 0, 100}).y, -1, 0.001);
  EXPECT_NEAR(eye_.ViewportToWorld({0, 0, 100}).z, 90, 0.001);
  eye_.viewport = {0.5f, 0, 0.5f, 1};
  EXPECT_NEAR(eye_.WorldToScreen({3, 4, 2}).x, 667 + 333.5, 0.6);
}

// The house is seen from above at an angle; marks go from its camera's view to that of the windows.
TEST_F(CameraTest, AnInclinedViewTellsWhereOnTheFloorAPointLies) {
  eye_.Placement().SetLocalEuler({30, 45, 0});
  eye_.Placement().SetPosition({-20, 20, -20});
  const Vec3 chair{1.5f, 0, -2};
  const Vec3 seen = eye_.WorldToViewport(chair);
  Vec3 hit;
  ASSERT_TRUE(eye_.ViewportToPlane(seen.XY(), {}, {0, 1, 0}, hit));
  EXPECT_LT((hit - chair).Length(), 1e-3f);
  EXPECT_LT((eye_.ViewportToWorld(seen) - chair).Length(), 1e-3f);
  EXPECT_FALSE(eye_.ViewportToPlane(seen.XY(), {}, eye_.Placement().Right(), hit));
  const Vec3 pixel = eye_.WorldToPixels().Point(chair), screen = eye_.WorldToScreen(chair);
  EXPECT_NEAR(pixel.x, screen.x, 0.01);
  EXPECT_NEAR(pixel.y, 750 - screen.y, 0.01);
}

TEST_F(CameraTest, TheAspectFollowsTheScreenUnlessSet) {
  Screen::Get().Resize(800, 600);
  EXPECT_FLOAT_EQ(eye_.Aspect(), 4 / 3.f);
  RenderTexture texture(100, 50);
  eye_.target = &texture;
  EXPECT_FLOAT_EQ(eye_.Aspect(), 2);
  eye_.SetAspect(1.5f);
  EXPECT_FLOAT_EQ(eye_.HalfExtents().x, 7.5f);
}

// Portraits are made like this: a camera that is off draws once, on request.
TEST_F(CameraTest, ACameraThatIsOffDrawsOnRequest) {
  RenderTexture texture(4, 4);
  eye_.target = &texture;
  eye_.background = {0, 1, 0, 1};
  eye_.SetEnabled(false);
  game_.Step();
  EXPECT_EQ(texture.Read().At(1, 1), 0u);
  eye_.Render();
  EXPECT_EQ(texture.Read().At(1, 1), 0xff00ff00u);
}

}  // namespace
}  // namespace engine
