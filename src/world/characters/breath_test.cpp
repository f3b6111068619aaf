/*
 * Steps the scene with two figures and counts the frames in which their lids show, first with open
 * eyes and then with those hidden.
 */
#include "world/characters/breath.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/content/layout.h"
#include "testing/harness.h"
#include "world/characters/register_characters.h"

namespace game {
namespace {

// BlinksOf returns the frames of half a minute in which the figure's eyes are shut.
std::set<int> BlinksOf(const Breath& figure, Harness& scene) {
  std::set<int> frames;
  for (int frame = 0; frame < 1800; ++frame, scene.Step())
    if (figure.lids->IsActive()) frames.insert(frame);
  return frames;
}

TEST(Breath, EyesBlinkUnlessAClipHasClosedThem) {
  Harness scene;
  RegisterCharactersAndDecor();
  for (const char* who : {"characters/rire_avatar", "characters/cat_avatar"}) {
    const auto& figure = *MakeLayout(who).Get<Breath>();
    const std::set<int> frames = BlinksOf(figure, scene);
    // Even waits of 5 s leave room for five blinks in 30 s, and the lids show for about five
    // frames of each, so some 25 frames are the least to expect.
    EXPECT_GT(frames.size(), 20u) << who;
    EXPECT_LT(frames.size(), 200u) << who;
    figure.eyes->Find("eyes_open")->SetActive(false);
    EXPECT_TRUE(BlinksOf(figure, scene).empty()) << who;
  }
}

}  // namespace
}  // namespace game
