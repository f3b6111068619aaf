/*
 * Drives UIHelper through small layouts with typed text, a picture source that answers when told
 * to, and a stepped clock. The picture test swaps the shared UIHelper::pictures for a local fake
 * and gives the old one back at its end, as the fake dies with the test.
 */
#include "ui/players/ui_helper.h"

#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "testing/test_windows.h"

namespace game {
namespace {

TEST(UIHelper, AnInputPanelTellsItsLastListenerOfEveryChange) {
  TestUi game;
  SceneObject& root = game.Build(R"({"name": {"layout": "kit/input"}})");
  std::vector<std::string> heard;
  // Both rounds set up the same panel, so the second listener has to replace the first, not join
  // it.
  for (const std::string listener : {"old ", "new "}) {
    const auto submit = [&heard, listener](const std::string& text) { heard.push_back(listener + text); };
    UIHelper::SetupInputPanel(root, "name", "", "Your name", submit, "A", true);
  }
  game.Tap("name");
  for (const char* typed : {"n", "<", "n"}) {
    Input::Get().TypeText(typed);
    game.Step();
  }
  // The field starts with A and the name check turns away the less-than sign, so three keys give
  // two calls.
  EXPECT_EQ(heard, (std::vector<std::string>{"new An", "new Ann"}));
}

// Rows of a table show one player after the other.
TEST(UIHelper, APictureShowsThePlayerWhoWasAskedForLast) {
  struct LatePictures final : PlayerPictures {
    void RequestOfPlayer(std::uint32_t, EnumPlayerAvatar, Use use) override { asked.push_back(std::move(use)); }
    void Request(const std::string&, EnumPlayerAvatar, Use use) override { asked.push_back(std::move(use)); }
    bool GoldFramesAreShown() const override { return false; }
    std::vector<Use> asked;
  } pictures;
  TestUi game;
  const auto known = std::exchange(UIHelper::pictures, &pictures);
  const Place picture = *game.Build(R"({"picture": {"image": "items/life"}})").Find("picture");
  ProtoGvntPlayerAvatar made_of_a_layout;
  made_of_a_layout.icon_display_mode = EnumIconDisplayMode::InstantiatePrefab;
  made_of_a_layout.avatar.image = "kit/heading";
  const auto coin = Sprite::Find("items/coin"), star = Sprite::Find("items/star");

  UIHelper::DrawAvatar({}, 1, picture, &made_of_a_layout);
  // The item's layout wins even when the number's picture comes in afterwards: the plain image
  // stays off.
  pictures.asked[0](coin);
  EXPECT_FALSE(picture.As<Image>().IsEnabled());
  EXPECT_EQ(picture->ChildCount(), 1);
  UIHelper::DrawAvatar({}, 2, picture);
  UIHelper::DrawAvatar({}, 3, picture);
  // The answers come in reverse: player 2's coin arrives after player 3's star and must be
  // dropped.
  pictures.asked[2](star);
  pictures.asked[1](coin);
  game.Step();
  EXPECT_EQ(picture.As<Image>().sprite, star);
  EXPECT_TRUE(picture.As<Image>().IsEnabled());
  EXPECT_EQ(picture->ChildCount(), 0);
  UIHelper::pictures = known;
}

TEST(UIHelper, AFloatingMessageKeepsItsTimeWhenItsTextIsReplaced) {
  TestUi game;
  SceneObject& message = *game.Build(R"({"message": {"layout": "kit/floating_message"}})").Find("message");
  UIHelper::ShowFloatingMessage(message, "text", "first");
  game.Step(0.7f);
  UIHelper::ShowFloatingMessage(message, "text", "second");
  EXPECT_EQ(game.Text("message"), "second");
  // The clock is now 1.2 seconds past the first message and only 0.5 past the second: hiding is
  // timed from the first.
  game.Step(0.5f);
  EXPECT_FALSE(message.IsActive());
  UIHelper::ShowFloatingMessage(message, "text", "third");
  // The message goes while its hiding is still due, and the time that follows must log nothing.
  message.Destroy();
  game.Step(2);
  EXPECT_EQ(game.log.size(), 0u);
}

}  // namespace
}  // namespace game
