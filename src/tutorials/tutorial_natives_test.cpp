/*
 * Runs small scripts through the tutorials' native functions against a simulated UI and looks at
 * the bubble that results. The fixture registers the windows, adds a script that opens a bubble,
 * widens it by 7 and suspends, and ticks its task once, which leaves it waiting for the bubble.
 * The UI moves on with game.Step and the script with tasks.Tick, so a bubble that has opened
 * changes nothing in the script before the next tick.
 */
#include "tutorials/tutorial_natives.h"

#include <gtest/gtest.h>

#include "engine/canvas/rect_transform.h"
#include "script/natives/core_natives.h"
#include "testing/test_scripts.h"
#include "testing/test_windows.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/natives/scene_natives.h"
#include "ui/natives/ui_natives.h"
#include "ui/place.h"
#include "ui/register_ui.h"

namespace game {
namespace {

// A lesson that says something and waits.
struct SpokenLesson : testing::Test {
  SpokenLesson() {
    RegisterUI();
    scripts.Add({vexa::Module("lessons").Function(
        "speak", {},
        {vexa::Call("TutorialBubbleExpand", vexa::Call("TutorialShowBubble", "so"), 7), vexa::Call("suspend")})});
    tasks.Add(vexa::Reference("lessons", "speak"));
    tasks.Tick();
  }
  ~SpokenLesson() { tasks.Stop(); }

  TestUi game;
  TestScripts scripts{&DiagnosticNatives(), &VectorNatives(), &SceneNatives(), &UINatives(), &TutorialNatives()};
  ScriptTaskManager tasks;
};

// A bubble that stayed would lie over everything and take all taps.
TEST_F(SpokenLesson, LeavesNoBubbleWhenItIsStoppedAsThatOpens) {
  ASSERT_TRUE(game.StepUntil([] { return UI::Find<UITutorialBubble>() != nullptr; }));
  tasks.Stop();
  game.Step(2);
  EXPECT_FALSE(UI::Find<UITutorialBubble>(UI::Any));
}

// Closing all windows takes away the bubble that the script awaits. The task must then end instead
// of waiting for ever, and leave input enabled.
TEST_F(SpokenLesson, EndsWhenItsBubbleWillNotCome) {
  UI::CloseAllImmediately();
  game.Step(1);
  tasks.Tick();
  EXPECT_FALSE(tasks.IsBusy());
  EXPECT_TRUE(UI::input_enabled());
}

TEST_F(SpokenLesson, WidensTheBubbleAndItsTextAlike) {
  ASSERT_TRUE(game.StepUntil([] { return UI::Find<UITutorialBubble>() != nullptr; }));
  const Place plate = UI::Find<UITutorialBubble>()->Part("tutorial_anchor/tutorial_anim/plate_02");
  const auto width = [](SceneObject& object) { return object.Get<RectTransform>()->LocalRect().width; };
  // Both widths are read before the tick that lets the script go on to TutorialBubbleExpand, so
  // they are those without the 7.
  const float outer = width(plate), inner = width(*plate->Find("text"));
  tasks.Tick();
  EXPECT_FLOAT_EQ(width(plate), outer + 7);
  EXPECT_FLOAT_EQ(width(*plate->Find("text")), inner + 7);
}

TEST_F(SpokenLesson, MayOfferAButtonThatEndsIt) {
  tasks.Stop();
  scripts.Add({vexa::Module("tour").Function(
      "look", {}, {vexa::Call("TutorialWaitBubbleClickClose", vexa::Call("TutorialShowBubble", "so"))})});
  game.Step(2);
  tasks.Add(vexa::Reference("tour", "look"));
  // The condition ticks the tasks and yields false, so StepUntil runs to its limit of 2 while
  // script and UI move on together.
  game.StepUntil([&] { return tasks.Tick(), false; }, 2);
  ASSERT_TRUE(tasks.IsBusy());
  game.Tap("backwards_btn");
  tasks.Tick();
  EXPECT_FALSE(tasks.IsBusy());
  game.Step(1);
  EXPECT_FALSE(game.IsShown("backwards_btn"));
}

}  // namespace
}  // namespace game
