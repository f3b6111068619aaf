#include "engine/canvas/canvas.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "engine/canvas/image.h"
#include "engine/canvas/input_field.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/scroll_view.h"
#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/input/event_system.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "testing/harness.h"

namespace engine {
namespace {

RectTransform& AddBox(SceneObject& parent, Vec2 size, Vec2 position = {}) {
  auto& box = SceneObject::Create("box", &parent).Add<RectTransform>();
  box.SetSize(size);
  box.SetAnchoredPosition(position);
  return box;
}

class CanvasTest : public testing::Test {
 protected:
  Canvas& AddCanvas() {
    SceneObject& object = SceneObject::Create("window");
    object.Add<CanvasScaler>();
    return object.Add<Canvas>();
  }
  ~CanvasTest() override { Screen::Get().Resize(1334, 750); }

  Harness game_;
  Camera& eye_ = *game_.AddInterface().Get<Camera>();
};

// The game frames a part of the board with the window camera; flights read their targets in the same call.
TEST_F(CanvasTest, WindowsStayOnScreenAndTheirWorldPositionsFollowTheCameraAtOnce) {
  const auto& box = AddBox(AddCanvas().Owner(), {80, 80}, {300, 200});
  const auto on_screen = [&] { return eye_.WorldToScreen(box.Placement().Position()).XY(); };
  const Vec2 before = on_screen();
  const Vec3 place = box.Placement().Position();
  EXPECT_NEAR(before.x, 1334 / 2.0 + 300, 0.01);
  EXPECT_NEAR(before.y, 750 / 2.0 + 200, 0.01);

  eye_.Placement().SetPosition({15, 3, -200});
  EXPECT_TRUE(box.Placement().Position() == place + Vec3(15, 3, 0));
  EXPECT_NEAR(on_screen().x, before.x, 0.01);
  eye_.SetSize(9);
  EXPECT_NEAR(on_screen().x, before.x, 0.01);
  EXPECT_NEAR(on_screen().y, before.y, 0.01);
}

TEST_F(CanvasTest, SwitchingOffAndOnAppliesANewReferenceResolutionAtOnce) {
  Canvas& canvas = AddCanvas();
  auto& edge = AddBox(canvas.Owner(), {10, 10});
  edge.SetAnchors({1, 0.5f}, {1, 0.5f});
  canvas.Owner().Get<CanvasScaler>()->reference_resolution = {2668, 1500};
  canvas.Owner().SetActive(false);
  canvas.Owner().SetActive(true);
  EXPECT_FLOAT_EQ(canvas.ScaleFactor(), 0.5f);
  EXPECT_NEAR(edge.Placement().LocalPosition().x, 1334, 0.01);
}

TEST_F(CanvasTest, AnchorsHoldInAnyOrderOfSettingAndWhenTheParentChanges) {
  auto& panel = AddBox(AddCanvas().Owner(), {400, 300});
  auto& corner = AddBox(panel.Owner(), {50, 50}, {-20, -10});
  corner.SetPivot({1, 1});
  corner.SetAnchors({1, 1}, {1, 1});
  EXPECT_TRUE(corner.Placement().LocalPosition().XY() == Vec2(180, 140));
  auto& filling = AddBox(panel.Owner(), {0, 0});
  filling.Fill();
  filling.SetOffsets({10, 20, 30, 40});
  EXPECT_TRUE(filling.Size() == Vec2(360, 240));
  EXPECT_TRUE(filling.WorldCorners()[0] == panel.Placement().PointToWorld({-190, -130}));

  panel.SetSize({600, 500});
  EXPECT_TRUE(corner.Placement().LocalPosition().XY() == Vec2(280, 240));
  EXPECT_TRUE(filling.Size() == Vec2(560, 440));
  corner.Placement().SetLocalPosition({100, 240});  // as a tween does
  EXPECT_TRUE(corner.AnchoredPosition() == Vec2(-200, -10));
}

TEST_F(CanvasTest, ANewParentKeepsEitherTheAnchoredPositionOrThePlaceInTheWorld) {
  Canvas& canvas = AddCanvas();
  auto& small = AddBox(canvas.Owner(), {200, 200}, {-300, 0});
  auto& large = AddBox(canvas.Owner(), {400, 400}, {300, 0});
  auto& icon = AddBox(small.Owner(), {20, 20});
  icon.SetAnchors({0, 0}, {0, 0});
  icon.SetAnchoredPosition({30, 30});
  icon.Owner().SetParent(&large.Owner(), Keep::Local);
  EXPECT_TRUE(icon.AnchoredPosition() == Vec2(30, 30));
  EXPECT_TRUE(icon.Placement().LocalPosition().XY() == Vec2(-170, -170));
  const Vec3 place = icon.Placement().Position();
  icon.Owner().SetParent(&small.Owner(), Keep::World);
  EXPECT_LT((icon.Placement().Position() - place).Length(), 1e-4f);
}

TEST_F(CanvasTest, GroupsPlaceTheirShownItemsAndFittersTakeTheirSize) {
  auto& list = AddBox(AddCanvas().Owner(), {100, 100});
  auto& group = list.Owner().Add<VerticalGroup>();
  group.padding = {10, 5, 10, 5};
  group.spacing = {0, 20};
  list.Owner().Add<SizeFitter>();
  auto& first = AddBox(list.Owner(), {200, 50});
  auto& hidden = AddBox(list.Owner(), {500, 50});
  auto& last = AddBox(list.Owner(), {100, 70});
  hidden.Owner().SetActive(false);
  Canvas::ForceUpdate();
  EXPECT_TRUE(list.Size() == Vec2(220, 150));
  EXPECT_TRUE(first.Placement().LocalPosition().XY() == Vec2(0, 45));
  EXPECT_TRUE(last.Placement().LocalPosition().XY() == Vec2(-50, -35));
}

TEST_F(CanvasTest, AnItemOfAColumnTakesWhatTheOthersLeave) {
  auto& column = AddBox(AddCanvas().Owner(), {100, 300});
  column.Owner().Add<VerticalGroup>().spacing = {0, 10};
  auto& picture = AddBox(column.Owner(), {100, 40});
  picture.Owner().Add<LayoutElement>().takes_rest = true;
  auto& list = AddBox(column.Owner(), {100, 90});
  for (const float height : {90.0f, 210.0f, 500.0f, 90.0f}) {
    list.SetSize({100, height});
    Canvas::ForceUpdate();
    EXPECT_EQ(picture.Size().y, std::max(0.0f, 290 - height));
  }
}

TEST_F(CanvasTest, AProgressBarNeverLeavesItsFrame) {
  auto& frame = AddBox(AddCanvas().Owner(), {200, 20});
  auto& handle = AddBox(frame.Owner(), {0, 0});
  auto& bar = frame.Owner().Add<ScrollBar>();
  bar.handle = &handle;
  const std::pair<float, float> cases[] = {{-0.5f, 0}, {0.25f, 50}, {1.5f, 200}, {std::nanf(""), 0}};
  for (const auto& [size, width] : cases) {
    bar.SetSize(size);
    EXPECT_NEAR(handle.Size().x, width, 0.01) << size;
    EXPECT_NEAR(handle.WorldCorners()[0].x, frame.WorldCorners()[0].x, 1e-4) << size;
  }
}

TEST_F(CanvasTest, AScrollViewFollowsTheFingerAndKeepsItsPositionInZeroToOne) {
  auto& view = AddBox(AddCanvas().Owner(), {300, 200});
  view.Owner().Add<Image>().color.a = 0.01f;
  view.Owner().GetInParents<Canvas>()->Owner().Add<Raycaster>();
  auto& content = AddBox(view.Owner(), {300, 1000});
  auto& scroll = view.Owner().Add<ScrollView>();
  scroll.content = &content;
  scroll.inertia = false;
  scroll.SetVerticalPosition(1);
  EXPECT_TRUE(content.Placement().LocalPosition().XY() == Vec2(0, -400));
  const Vec2 middle{667, 375};
  game_.Drag(middle, middle + Vec2(0, 80));
  game_.Step(0.5f);
  EXPECT_NEAR(scroll.VerticalPosition(), 0.9f,
              0.02f);  // less what the finger moved before it counted as a drag
  scroll.SetVerticalPosition(0);
  game_.Drag(middle, middle + Vec2(0, 80));
  game_.Step(1);
  EXPECT_NEAR(scroll.VerticalPosition(), 0, 1e-4f);  // pulled beyond its end, it comes back
}

TEST_F(CanvasTest, AFlickedListRunsOutByItsRateAndComesBackFromItsEnd) {
  auto& view = AddBox(AddCanvas().Owner(), {300, 400});
  view.Owner().Add<Image>();
  view.Owner().GetInParents<Canvas>()->Owner().Add<Raycaster>();
  auto& scroll = view.Owner().Add<ScrollView>();
  scroll.content = &AddBox(view.Owner(), {300, 5000});
  scroll.deceleration_rate = 0.1f;
  scroll.SetVerticalPosition(1);
  game_.Drag(Vec2{667, 250}, Vec2{667, 500});
  const float flicked = scroll.Velocity().y;
  ASSERT_GT(flicked, 200);
  game_.Step(0.5f);
  EXPECT_NEAR(scroll.Velocity().y / flicked, std::sqrt(0.1f), 0.02f);

  scroll.SetVerticalPosition(0.07f);
  game_.Drag(Vec2{667, 250}, Vec2{667, 500});
  EXPECT_TRUE(game_.StepUntil([&] { return scroll.VerticalPosition() < 0; }, 2));
  game_.Step(1);
  EXPECT_FLOAT_EQ(scroll.VerticalPosition(), 0);
}

TEST_F(CanvasTest, AListenerKeepsAScrollViewFromGoingFurther) {
  auto& view = AddBox(AddCanvas().Owner(), {300, 400});
  auto& scroll = view.Owner().Add<ScrollView>();
  scroll.content = &AddBox(view.Owner(), {300, 1000});
  scroll.on_moved.Add([&scroll](Vec2 position) {
    if (position.y < 0.5f) scroll.SetVerticalPosition(0.5f);
  });
  for (int i = 0; i < 2; ++i) {
    scroll.SetVerticalPosition(0.2f);
    game_.Step();
    EXPECT_FLOAT_EQ(scroll.VerticalPosition(), 0.5f);
  }
}

TEST_F(CanvasTest, OneToggleOfAGroupIsOnAndShowsItsPage) {
  SceneObject& tabs = AddCanvas().Owner();
  tabs.Add<Raycaster>();
  tabs.Add<ToggleGroup>();
  std::string told;
  const auto add_tab = [&](float x, std::string name) -> Toggle& {
    SceneObject& object = AddBox(tabs, {100, 100}, {x, 0}).Owner();
    object.Add<Image>();
    auto& toggle = object.Add<Toggle>();
    toggle.shows = &SceneObject::Create(name);
    toggle.on_changed.Add([&told, name](bool on) { told += (on ? "+" : "-") + name; });
    return toggle;
  };
  Toggle &left = add_tab(-100, "a"), &right = add_tab(100, "b");
  left.SetSilently(true);
  game_.Tap(Vec2{767, 375});
  game_.Tap(Vec2{767, 375});
  EXPECT_EQ(told, "-a+b");
  EXPECT_FALSE(left.shows->IsActive());
  EXPECT_TRUE(right.IsOn() && right.shows->IsActive());
}

TEST_F(CanvasTest, AFieldTakesComposedTextAndTellsEnterFromBack) {
  SceneObject& object = AddBox(AddCanvas().Owner(), {300, 60}).Owner();
  auto& field = object.Add<InputField>();
  field.label = &object.Add<Label>();
  std::vector<std::string> submitted;
  field.on_submitted.Add([&](const std::string& text) { submitted.push_back(text); });
  field.StartEditing();
  Input::Get().Compose("ka");
  game_.Step();
  EXPECT_EQ(field.label->text, "ka");
  EXPECT_EQ(field.Text(), "");
  Input::Get().PressKey(Key::Enter);  // picks the letter
  Input::Get().TypeText("か");
  game_.Step();
  EXPECT_TRUE(field.IsEditing());
  Input::Get().PressKey(Key::Enter);
  game_.Step();

  field.StartEditing();
  Input::Get().TypeText("x");
  Input::Get().PressKey(Key::Back);
  game_.Step();
  EXPECT_EQ(field.label->text, "か");
  EXPECT_EQ(submitted, std::vector<std::string>{"か"});
  EXPECT_TRUE(InputField::TakesBackKey());
  game_.Step();
  EXPECT_FALSE(InputField::TakesBackKey());
}

TEST_F(CanvasTest, OutsideTextBringsNoMarkupIntoASentence) {
  auto& label = AddBox(AddCanvas().Owner(), {900, 60}).Owner().Add<Label>();
  const std::string name = "<size=900><lt></b>";
  label.text = "<b>" + Label::Literal(name) + "</b>";
  EXPECT_EQ(label.CharacterCount(), static_cast<int>(name.size()));
}

TEST_F(CanvasTest, ATapMaySwitchTheEventSystemOff) {
  SceneObject& window = AddCanvas().Owner();
  window.Add<Raycaster>();
  window.Add<Image>();
  EventSystem& events = *EventSystem::Current();
  int taps = 0;
  window.Add<Button>().on_click.Add([&] {
    ++taps;
    events.SetEnabled(false);
  });
  game_.Tap(Vec2{667, 375});
  events.SetEnabled(true);
  game_.Tap(Vec2{667, 375});
  EXPECT_EQ(taps, 2);
}

}  // namespace
}  // namespace engine
