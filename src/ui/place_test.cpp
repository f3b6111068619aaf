/*
 * Checks places on bare scene objects: how they lead to parts, write on labels and answer presses.
 */
#include "ui/place.h"

#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "engine/canvas/button.h"
#include "engine/canvas/label.h"
#include "testing/harness.h"
#include "ui/ui.h"

namespace game {
namespace {

TEST(Places, LeadToTheirPartsWhileTheyLive) {
  Harness game;
  SceneObject& card = SceneObject::Create("card");
  SceneObject& text = SceneObject::Create("text", &SceneObject::Create("plate", &card));
  const Place place = card;
  EXPECT_EQ(place["plate/text"], &text);
  EXPECT_FALSE(place.Find("plate/icon"));
  EXPECT_THROW(place["plate/icon"], Error);
  // Find itself does not throw for a missing part, but using the nowhere it returns does.
  EXPECT_THROW(place.Find("plate/icon").Hide(), Error);
  card.Destroy();
  EXPECT_FALSE(place);
  EXPECT_THROW(place.Show(), Error);
}

TEST(Places, WriteOnTheirOwnLabelOrOnTheirCaption) {
  Harness game;
  const Place button = SceneObject::Create("button");
  auto& hidden = SceneObject::Create("hidden", button).Add<Label>();
  auto& caption = SceneObject::Create("caption", button).Add<Label>();
  // The hidden label comes first among the children, so the caption gets the text only if inactive
  // ones are passed over.
  Place(hidden.Owner()).Hide();
  button.Write("nowhere");
  button.WriteInside("Play");
  EXPECT_EQ(hidden.text, "");
  EXPECT_EQ(caption.text, "Play");
}

TEST(Places, AnswerAPressOnceAndPulseUnlessTheyAreQuiet) {
  Harness game;
  const Place place = SceneObject::Create("button");
  // This callback is dropped, not kept for the button that is added next.
  place.OnPress([] { FAIL() << "there is no button"; });
  auto& button = place->Add<Button>();
  std::string heard;
  UI::vibrate = [&] { heard += "pulse "; };
  place.OnPress([&] { heard += "first "; });
  place.OnPress([&] { heard += "second "; });
  button.Click();
  place.OnQuietPress([&] { heard += "quiet"; });
  button.Click();
  // The pulse is shared by all places and refers to the local string, so it must be cleared before
  // that string goes.
  UI::vibrate = nullptr;
  EXPECT_EQ(heard, "pulse second quiet");
}

}  // namespace
}  // namespace game
