/*
 * Plays small animation graphs in a built window and checks what they leave behind. PlayedGraph
 * puts the steps of a test into a layout, finds the AnimationEx made from it and adds its tree to
 * a task manager of its own. Run then advances the window and the tasks together, frame by frame.
 */
#include "ui/graphs/animation_ex.h"

#include <gtest/gtest.h>

#include "script/runtime/task_manager.h"
#include "testing/test_windows.h"

namespace game {
namespace {

struct PlayedGraph : TestUi {
  explicit PlayedGraph(const std::string& steps) {
    Build(R"({"list": {"animation_graphs": {"swap": {
      "objects": {"plate": "plate", "label": "label", "goal": null, "unset": null}, "strings": {"word": "done"},
      "steps": )" +
          steps + R"(}},
      "children": {"plate": {"rect": {"size": 50}}, "label": {"text": ""}, "goal": {"rect": {"position": [0, 76]}}}}})");
    graph = AnimationEx::Find(Get("list"), "swap");
    // The layout declares goal as null, so it gets its object here, before a step looks it up;
    // unset stays null.
    graph->SetObjectBinding("goal", &Get("goal"));
    tasks.Add(graph->node.BuildVexaNode(graph->bindingsProvider));
  }
  void Run(float seconds) {
    for (float time = 0; time < seconds; time += FRAME) {
      Step();
      tasks.Tick();
    }
  }

  Ref<AnimationEx> graph;
  ScriptTaskManager tasks;
};

TEST(AnimationGraph, MovesACopyAndGoesOnWhenTheFirstOfAGroupEnds) {
  PlayedGraph game(R"({"Seq": [
    {"CloneObject": {"obj": "plate", "binding_name": "copy"}},
    {"Paral": [{"Wait": {"duration": 2}},
               {"MoveObject": {"duration": 1, "obj": "copy", "from_obj": "plate", "to_obj": "goal"}}]},
    {"DestroyObject": {"obj": "copy"}},
    {"SetText": {"obj": "label", "text": "word"}}]})");
  game.Run(0.5f);
  const Ref<SceneObject> copy = game.graph->bindingsProvider->ResolveObject("copy");
  // Half of the 1 second move from 0 to 76 gives 38; the margin allows for whole frames.
  EXPECT_NEAR(copy->transform.LocalPosition().y, 38, 3);
  EXPECT_EQ(game.Text("label"), "");
  // By 1.05 seconds the move has ended but the Wait of 2 has not, so the last two steps run only
  // if the group ends with its first.
  game.Run(0.55f);
  EXPECT_TRUE(copy.IsGone());
  EXPECT_FALSE(game.graph->bindingsProvider->FindObjectBinding("copy"));
  EXPECT_EQ(game.Text("label"), "done");
  EXPECT_EQ(game.log.size(), 0u);
}

// A table's row flies over the table, and may fill the place that it leaves.
TEST(AnimationGraph, KeepsTheSizeOfWhatStaysInPlace) {
  PlayedGraph game(R"({"Seq": [
    {"SetObjectParent": {"obj": "goal", "parent": "plate", "world_position_stays": true}}]})");
  auto& goal = AsComponent<RectTransform>(game.Get("goal"));
  // A filling rect takes its size from its parent, so the plate of 50 would change it if the step
  // did not restore the size.
  goal.Fill();
  const Vec2 size = goal.Size();
  game.Run(0.1f);
  EXPECT_EQ(goal.Owner().Parent(), &game.Get("plate"));
  EXPECT_EQ(goal.Size(), size);
}

TEST(AnimationGraph, SkipsStepsThatLackSomethingAndOutlivesItsWindow) {
  // The move stops at unset, so unknown is not looked up and logs nothing, and its 9 seconds do
  // not pass.
  PlayedGraph game(R"({"Seq": [
    {"MoveObject": {"duration": 9, "obj": "plate", "from_obj": "unset", "to_obj": "unknown"}},
    {"TriggerAnimator": {"animator_object": "plate", "trigger_name": "go"}},
    {"ChangeSclaseObject": {}},
    {"Wait": {}},
    {"SetObjectActive": {"obj": "plate", "active": true}}]})");
  game.Run(0.5f);
  // The Wait lasts 1 second by default, so the window goes in the middle of it and plate no longer
  // resolves afterwards.
  game.Get("list").Destroy();
  game.Run(0.6f);
  EXPECT_FALSE(game.tasks.IsBusy());
  std::string errors;
  for (const LogEvent& event : game.log) errors += event.text + "\n";
  for (const char* expected : {"Support type ChangeSclaseObject", "Empty object binding path unset",
                               "Game object at path plate has no Animator", "Empty object binding path plate"})
    EXPECT_NE(errors.find(expected), errors.npos) << errors;
  EXPECT_EQ(game.log.size(), 4u);
}

}  // namespace
}  // namespace game
