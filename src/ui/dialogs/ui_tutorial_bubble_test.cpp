/*
 * Drives the tutorial bubble and the lifting of window parts above its shade through a test UI.
 * Each test gets an open bubble from Say, then sends taps or calls TutorialFocus and lets time
 * pass with Step, since opening and fading take time. The bubble's tests look at texts, active
 * parts and clicks; those of TutorialFocus look at which Canvas and Raycaster components come, go
 * or get their order back.
 */
#include "ui/dialogs/ui_tutorial_bubble.h"

#include <gtest/gtest.h>

#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/input/event_system.h"
#include "testing/test_windows.h"
#include "ui/dialogs/tutorial_focus.h"
#include "ui/place.h"
#include "ui/register_ui.h"

namespace game {
namespace {

struct TutorialBubble : testing::Test {
  TutorialBubble() { RegisterUI(); }
  UITutorialBubble& Say(const std::string& text, bool bottom = false) {
    UITutorialBubble::ShowText(text, {}, bottom);
    // ShowText opens a new bubble asynchronously, so it has to be waited for before it can be
    // used.
    game.StepUntil([] { return UI::Find<UITutorialBubble>() != nullptr; });
    game.Step(0.6f);
    return *UI::Find<UITutorialBubble>();
  }
  static Place Part(UITutorialBubble& bubble, const char* path) { return bubble.Part(path); }
  static Place Panel() { return SceneObject::Create("panel", UI::windows_container.Get()); }
  // A part begins with an Image and no Canvas or Raycaster, so whichever of those a test finds on
  // it came from the lifting.
  static SceneObject* PartOf(SceneObject& panel) { return &SceneObject::Create("part", &panel).Add<Image>().Owner(); }

  TestUi game;
};

TEST_F(TutorialBubble, SpeaksOnWithAnotherFaceAndPlate) {
  UITutorialBubble& bubble = Say("one");
  EXPECT_EQ(bubble.Part("tutorial_anchor/tutorial_anim/plate_02/text").As<Label>().text, "one");
  const Vec3 place = Part(bubble, "tutorial_anchor")->transform.LocalPosition();
  UITutorialBubble* told = nullptr;
  // The same offset is given twice to show that offsets don't add up: the anchor ends 5 from its
  // first place, not 10.
  for (int twice = 0; twice < 2; ++twice)
    UITutorialBubble::ShowText("two", [&](UITutorialBubble& shown) { told = &shown; }, false,
                               EnumTutorialBubbleAvatar::Joe, true, {5, 0});
  // The callback gets the bubble that was open already, so no second one was made.
  EXPECT_EQ(told, &bubble);
  EXPECT_EQ(bubble.Part("tutorial_anchor/tutorial_anim/plate_03/text").As<Label>().text, "two");
  EXPECT_FALSE(Part(bubble, "tutorial_anchor/tutorial_anim/plate_02")->IsActiveSelf());
  EXPECT_TRUE(Part(bubble, "tutorial_anchor/tutorial_anim/plate_01/avatar_joe")->IsActiveSelf());
  EXPECT_FALSE(Part(bubble, "tutorial_anchor/tutorial_anim/plate_01/avatar")->IsActiveSelf());
  EXPECT_EQ(Part(bubble, "tutorial_anchor")->transform.LocalPosition(), place + Vec3(5, 0));
}

TEST_F(TutorialBubble, AnswersOneTap) {
  UITutorialBubble& bubble = Say("tap");
  int clicks = 0;
  bubble.on_click = [&] { ++clicks; };
  game.Tap("tutorial_anim/plate_02");
  // The first tap used up on_click, so this one finds nothing to call.
  game.Tap("tutorial_anim/plate_02");
  EXPECT_EQ(clicks, 1);
}

TEST_F(TutorialBubble, LetsATapAnywhereGoOnOnlyWhenItSaysSo) {
  UITutorialBubble& bubble = Say("tap");
  int clicks = 0;
  bubble.on_click = [&] { ++clicks; };
  // The tap in the middle must not count while the continue button is closed, even with a shape
  // shown.
  bubble.ShowFocus("board", {}, Vec3::One());
  const Vec2 middle{667, 375};
  game.Tap(middle);
  EXPECT_EQ(clicks, 0);
  bubble.SetTapToContinueActivate(true);
  // The trigger starts an animation, and the button takes the tap once that has had time to play.
  game.Step(0.5f);
  game.Tap(middle);
  EXPECT_EQ(clicks, 1);
}

TEST_F(TutorialBubble, DimsAllButOneShapeOrNothing) {
  UITutorialBubble& bubble = Say("look");
  bubble.ShowFocus("board", {1, 2}, Vec3::One());
  EXPECT_TRUE(Part(bubble, "background/board")->IsActiveSelf());
  EXPECT_FALSE(Part(bubble, "background/off")->IsActiveSelf());
  // After HideMask neither the shape nor the full shade is active, whereas ShowFocus leaves one of
  // them on.
  bubble.HideMask();
  EXPECT_FALSE(Part(bubble, "background/board")->IsActiveSelf() || Part(bubble, "background/off")->IsActiveSelf());
}

TEST_F(TutorialBubble, LiftsPartsOfWindowsAboveTheShade) {
  UITutorialBubble& bubble = Say("here");
  const Place panel = Panel();
  SceneObject* first = PartOf(panel);
  SceneObject* second = PartOf(panel);
  SceneObject* late = PartOf(panel);
  const int order = bubble.Owner().Get<Canvas>()->order;

  // The null between the parts is skipped and takes up no order. With the bubble at 10, the shade
  // gets 7, first 8 and second 9, all below the bubble.
  TutorialFocus::Create(bubble, {first, nullptr, second});
  // The shade is put in front of the panel's other children, so it is child 0. The Ref lets the
  // test see later that it was destroyed.
  const Ref<SceneObject> shade = &panel->Child(0);
  EXPECT_EQ(shade->Get<Canvas>()->order, order - 3);
  EXPECT_EQ(first->Get<Canvas>()->order, order - 2);
  EXPECT_EQ(second->Get<Canvas>()->order, order - 1);
  EXPECT_EQ(TutorialFocus::active(), first);
  TutorialFocus::Add(bubble, *late);
  // A part removed by itself loses both components at once, with no step in between.
  TutorialFocus::Remove(*late);
  EXPECT_FALSE(late->Get<Canvas>() || late->Get<Raycaster>());
  // When the active part is destroyed, the next one that is still there takes its place.
  first->Destroy();
  EXPECT_EQ(TutorialFocus::active(), second);

  TutorialFocus::Destroy();
  // The shade fades first, so the parts aren't lowered yet; that has happened by the end of the
  // one-second step.
  EXPECT_FALSE(TutorialFocus::DestroyedGraphicRaycaster());
  game.Step(1);
  EXPECT_TRUE(TutorialFocus::DestroyedGraphicRaycaster());
  EXPECT_TRUE(shade.IsGone());
  EXPECT_FALSE(second->Get<Canvas>());
}

// Parts that are dimmed take no taps.
TEST_F(TutorialBubble, KeepsTheNextPartLiftedWhileTheLastShadeFades) {
  UITutorialBubble& bubble = Say("this, then that");
  const Place panel = Panel();
  SceneObject* first = PartOf(panel);
  SceneObject* both = PartOf(panel);
  SceneObject* second = PartOf(panel);
  TutorialFocus::Create(bubble, {first, both});
  TutorialFocus::Destroy();
  // After 0.1 seconds the first shade is still fading, so the next focus begins while the last one
  // is ending.
  game.Step(0.1f);
  TutorialFocus::Create(bubble, {both, second});
  game.Step(1);
  EXPECT_FALSE(first->Get<Raycaster>());
  // The part that is in both sets must keep its Raycaster when the first shade ends, while first,
  // which is in the old set alone, loses its own.
  EXPECT_TRUE(both->Get<Raycaster>() && second->Get<Raycaster>());
  EXPECT_EQ(TutorialFocus::active(), both);
  TutorialFocus::Destroy();
  game.Step(1);
  EXPECT_TRUE(TutorialFocus::DestroyedGraphicRaycaster());
  // The three parts made above are all the panel has left, so both shades are gone.
  EXPECT_EQ(panel->ChildCount(), 3) << "a shade is left";
}

TEST_F(TutorialBubble, LeavesALiftedWindowItsOwnCanvas) {
  UITutorialBubble& bubble = Say("a window");
  const Place window = Panel();
  // The window has a Canvas and a Raycaster before it is lifted, so lowering it must restore the
  // order and not remove them.
  window->Add<Canvas>().order = 3;
  window->Add<Raycaster>();
  // The second round starts 0.1 seconds after the first was ended. The order to go back to must
  // still be 3, not the raised one.
  for (int twice = 0; twice < 2; ++twice) {
    TutorialFocus::Create(bubble, window);
    EXPECT_GT(window->Get<Canvas>()->order, 3);
    TutorialFocus::Destroy();
    game.Step(0.1f);
  }
  game.Step(1);
  ASSERT_TRUE(window->Get<Canvas>() && window->Get<Raycaster>());
  EXPECT_EQ(window->Get<Canvas>()->order, 3);
}

TEST_F(TutorialBubble, LowersWhatOutlivesTheShade) {
  UITutorialBubble& bubble = Say("both");
  const Place closed = Panel(), open = Panel();
  SceneObject* left = PartOf(open);
  TutorialFocus::Create(bubble, {PartOf(closed), left});
  // This destroys the first part along with its panel, while the part in the other panel lives on.
  closed->Destroy();
  game.Step(0.1f);
  TutorialFocus::Destroy();
  // No step is needed here: with the closed panel gone, the lowering is done as soon as Destroy
  // returns.
  EXPECT_TRUE(TutorialFocus::DestroyedGraphicRaycaster());
  EXPECT_FALSE(left->Get<Canvas>());
}

}  // namespace
}  // namespace game
