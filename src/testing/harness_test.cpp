/*
 * Checks the harness from end to end on a small window: a tap starts work on another thread, whose
 * result shows up in the button's text, and a cover then keeps a second tap from getting through.
 */
#include "testing/harness.h"

#include <gtest/gtest.h>

#include "engine/base/task.h"
#include "engine/canvas/button.h"
#include "engine/canvas/label.h"
#include "engine/content/layout.h"

namespace engine {
namespace {

Task<void> CountOnWorker(Ref<Label> label) {
  label->text = "working";
  const int sum = co_await OnWorker([] { return 41 + 1; });
  // The label may have been destroyed while the worker ran, so the reference is tested again.
  if (label) label->text = std::to_string(sum);
}

TEST(Harness, TapsLikeAPlayerAndReadsWhatIsShown) {
  Harness game;
  game.AddInterface();
  auto& window = SceneObject::Create("window");
  ApplyLayout(window, Data::Parse(R"({
    "canvas": {}, "canvas_scaler": {}, "raycaster": {},
    "children": {
      "panel/buy_btn": {"rect": {"size": [200, 80], "position": [300, 100]}, "image": {}, "button": {},
                        "children": {"txt": {"text": "Buy"}}},
      "cover": {"active": false, "image": {}}
    }
  })"),
              "window");
  auto& button = *window.Find("panel/buy_btn")->Get<Button>();
  button.on_click.Add([&] { CountOnWorker(window.GetInChildren<Label>()).Forget(); });
  EXPECT_EQ(game.Text("buy_btn"), "Buy");
  game.Tap("window/panel/buy_btn");
  // The tap's own frames suffice, because each step first finishes the workers.
  EXPECT_EQ(game.Text("buy_btn/txt"), "42");
  window.Find("panel/buy_btn/txt")->Get<Label>()->text = "Buy";
  window.Find("cover")->SetActive(true);
  game.Tap("buy_btn");
  // The cover now takes the tap, so no count starts and the text stays.
  EXPECT_EQ(game.Text("buy_btn"), "Buy");
  EXPECT_TRUE(game.log.empty());
  window.Destroy();  // what hung on the camera lets go of it
  game.Step();
  EXPECT_EQ(game.Find("window"), nullptr);
}

}  // namespace
}  // namespace engine
