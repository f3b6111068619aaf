/*
 * Samples the animation at chosen times, in a layout with a drift of 160 and default fades, and
 * checks position, darkness and visibility of the picture.
 */
#include "world/camera/ui_intro_location_pan_animation.h"

#include <gtest/gtest.h>

#include "common/object_tree.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/content/layout.h"
#include "testing/harness.h"
#include "ui/place.h"
#include "world/scene/register_scene.h"

namespace game {
namespace {

TEST(IntroLocationPan, ComesOutOfTheDarkDriftsAndLiftsTheDarkWithoutThePicture) {
  Harness game;
  RegisterWorldScene();
  const Place window = SceneObject::Create("window");
  ApplyLayout(
      window,
      Data::Parse(R"({"intro_location_pan": {"position_end": [160, 0], "position_curve": [[0, 0, 1, 1], [1, 1, 1, 1]]},
    "children": {"root": {"rect": {}, "children": {"backdrop": {}, "location_sliced": {}, "blackout": {"image": {}}}}}})"),
      "pan");
  const struct {
    float t, x, dark;
    bool picture;
  } cases[] = {{-1, 0, 1, true},           {0.1f, 0, 0, true},          {0.5f, 80, 0, true},
               {0.85f, 150, 0.125f, true}, {0.95f, 160, 0.125f, false}, {2, 160, 0, false}};
  for (const auto& c : cases) {
    window.As<UIIntroLocationPanAnimation>().Sample(c.t);
    EXPECT_NEAR(window["root"].As<RectTransform>().AnchoredPosition().x, c.x, 0.01f) << c.t;
    EXPECT_NEAR(window["root/blackout"].As<Image>().color.a, c.dark, 0.001f) << c.t;
    EXPECT_EQ(window["root/location_sliced"]->IsActive(), c.picture) << c.t;
  }
}

}  // namespace
}  // namespace game
