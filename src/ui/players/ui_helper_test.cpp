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
  for (const std::string listener : {"old ", "new "}) {
    const auto submit = [&heard, listener](const std::string& text) { heard.push_back(listener + text); };
    UIHelper::SetupInputPanel(root, "name", "", "Your name", submit, "A", true);
  }
  game.Tap("name");
  for (const char* typed : {"n", "<", "n"}) {
    Input::Get().TypeText(typed);
    game.Step();
  }
  EXPECT_EQ(heard, (std::vector<std::string>{"new An", "new Ann"}));
}

TEST(UIHelper, AFloatingMessageKeepsItsTimeWhenItsTextIsReplaced) {
  TestUi game;
  SceneObject& message = *game.Build(R"({"message": {"layout": "kit/floating_message"}})").Find("message");
  UIHelper::ShowFloatingMessage(message, "text", "first");
  game.Step(0.7f);
  UIHelper::ShowFloatingMessage(message, "text", "second");
  EXPECT_EQ(game.Text("message"), "second");
  game.Step(0.5f);
  EXPECT_FALSE(message.IsActive());
  UIHelper::ShowFloatingMessage(message, "text", "third");
  message.Destroy();
  game.Step(2);
  EXPECT_EQ(game.log.size(), 0u);
}

}  // namespace
}  // namespace game
