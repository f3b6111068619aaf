#include "engine/input/event_system.h"

#include <gtest/gtest.h>

#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/scroll_view.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/input/collider_2d.h"
#include "engine/input/input.h"
#include "testing/harness.h"

namespace engine {
namespace {

constexpr Vec2 MIDDLE{667, 375};

// Listener writes down what it hears.
class Listener : public Component,
                 public PointerDownHandler,
                 public PointerUpHandler,
                 public PointerClickHandler,
                 public BeginDragHandler,
                 public DragHandler,
                 public EndDragHandler,
                 public DropHandler {
 public:
  void OnPointerDown(PointerEvent& event) override { Hear("down", event); }
  void OnPointerUp(PointerEvent& event) override { Hear("up", event); }
  void OnPointerClick(PointerEvent& event) override { Hear("click", event); }
  void OnBeginDrag(PointerEvent& event) override { Hear("begin", event); }
  void OnDrag(PointerEvent& event) override {
    if (!heard.ends_with("drag ")) Hear("drag", event);
  }
  void OnEndDrag(PointerEvent& event) override { Hear("end", event); }
  void OnDrop(PointerEvent& event) override { Hear("drop", event); }
  void Hear(const char* what, const PointerEvent& event) {
    heard += std::string(what) + " ";
    hit = event.hit;
  }

  std::string heard;
  Ref<SceneObject> hit;
};

class Poller : public Component {
 public:
  void Update() override {
    downs += Input::Get().ButtonWentDown();
    ups += Input::Get().ButtonWentUp();
  }
  int downs = 0, ups = 0;
};

class EventSystemTest : public testing::Test {
 protected:
  Canvas& AddWindow(int order) {
    SceneObject& object = SceneObject::Create("window");
    object.Add<CanvasScaler>();
    auto& canvas = object.Add<Canvas>();
    canvas.order = order;
    object.Add<Raycaster>();
    return canvas;
  }
  SceneObject& AddImage(SceneObject& parent, Vec2 size = {200, 100}, Vec2 position = {}) {
    auto& image = SceneObject::Create("image", &parent).Add<Image>();
    image.Rectangle().SetSize(size);
    image.Rectangle().SetAnchoredPosition(position);
    return image.Owner();
  }

  Harness game_;
  Camera& eye_ = *game_.AddInterface().Get<Camera>();
};

TEST_F(EventSystemTest, EventsGoToTheNearestHandlerAboveTheTopmostHit) {
  SceneObject& sofa = AddImage(AddWindow(0).Owner());
  auto& handler = sofa.Add<Listener>();
  SceneObject& cushion = AddImage(sofa, {50, 50});
  game_.Tap(MIDDLE);
  EXPECT_EQ(handler.heard, "down up click ");
  EXPECT_EQ(handler.hit, &cushion);
}

// The board blocks input by flags of its own.
TEST_F(EventSystemTest, AButtonDoesNotHideTheTapFromThoseWhoPoll) {
  auto& button = AddImage(AddWindow(0).Owner()).Add<Button>();
  auto& poller = SceneObject::Create("board").Add<Poller>();
  int clicks = 0;
  button.on_click.Add([&] { ++clicks; });
  game_.Tap(MIDDLE);
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(poller.downs, 1);
  EXPECT_EQ(poller.ups, 1);
}

TEST_F(EventSystemTest, ARaycasterThatIsOffLetsTheTapThroughToWhatIsBelow) {
  auto& below = AddImage(AddWindow(0).Owner()).Add<Listener>();
  Canvas& upper = AddWindow(1000);
  auto& above = AddImage(upper.Owner()).Add<Listener>();
  game_.Tap(MIDDLE);
  EXPECT_EQ(below.heard, "");
  EXPECT_EQ(above.heard, "down up click ");
  upper.Owner().Get<Raycaster>()->SetEnabled(false);
  game_.Tap(MIDDLE);
  EXPECT_EQ(below.heard, "down up click ");
}

TEST_F(EventSystemTest, WhatHasNoSizeLetsTheTapThrough) {
  auto& below = AddImage(AddWindow(0).Owner()).Add<Listener>();
  SceneObject& shrunk = AddImage(AddWindow(1000).Owner());
  auto& above = AddImage(shrunk).Add<Listener>();
  shrunk.transform.SetLocalScale({0, 0, 1});
  game_.Tap(MIDDLE);
  EXPECT_EQ(above.heard, "");
  EXPECT_EQ(below.heard, "down up click ");
}

TEST_F(EventSystemTest, ADragBeginsBeyondTheThresholdAndTakesTheClickAway) {
  SceneObject& window = AddWindow(0).Owner();
  auto& dragged = AddImage(window, {200, 100}, {-200, 0}).Add<Listener>();
  auto& button = AddImage(dragged.Owner(), {100, 50}).Add<Button>();
  auto& target = AddImage(window, {200, 100}, {200, 0}).Add<Listener>();
  int clicks = 0;
  button.on_click.Add([&] { ++clicks; });
  game_.Drag(MIDDLE + Vec2(-200, 0), MIDDLE + Vec2(-197, 0));
  EXPECT_EQ(clicks, 1);  // a finger is never quite still
  EXPECT_EQ(dragged.heard, "");
  game_.Drag(MIDDLE + Vec2(-200, 0), MIDDLE + Vec2(200, 0));
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(dragged.heard, "begin drag end ");
  EXPECT_EQ(target.heard, "drop ");
}

TEST_F(EventSystemTest, AListThatIsScrolledDoesNotClickTheWindowAroundIt) {
  auto& window = AddImage(AddWindow(0).Owner(), {400, 300}).Add<Listener>();
  AddImage(window.Owner()).Add<ScrollView>();
  game_.Drag(MIDDLE, MIDDLE + Vec2(0, 40));
  EXPECT_EQ(window.heard, "drop ");
  game_.Tap(MIDDLE);
  EXPECT_EQ(window.heard, "drop click ");
}

TEST_F(EventSystemTest, AButtonIsClickedOnlyWhereTheFingerStillLiesOnIt) {
  auto& button = AddImage(AddWindow(0).Owner()).Add<Button>();
  int clicks = 0;
  button.on_click.Add([&] { ++clicks; });
  const auto move = [&](Vec2 to) {
    Input::Get().MovePointer(to);
    game_.Step();
    return button.IsPressed();
  };
  const Vec2 outside = MIDDLE + Vec2(0, 200);
  for (const bool returns : {false, true}) {
    move(MIDDLE);
    Input::Get().PressButton();
    EXPECT_TRUE(move(MIDDLE));
    EXPECT_FALSE(move(outside));
    EXPECT_EQ(move(returns ? MIDDLE : outside), returns);
    Input::Get().ReleaseButton();
    game_.Step();
    EXPECT_EQ(clicks, returns);
  }
}

TEST_F(EventSystemTest, CollidersTakeWhatNoCanvasTakes) {
  SceneObject& chip = SceneObject::Create("chip");
  chip.transform.SetPosition({1, 1, 7});
  auto& handler = chip.Add<Listener>();
  chip.Add<BoxCollider2D>();
  const Vec2 at = eye_.WorldToScreen(chip.transform.Position()).XY();
  game_.Tap(at);
  EXPECT_EQ(handler.heard, "down up click ");
  AddImage(AddWindow(0).Owner(), {1300, 700});
  game_.Tap(at);
  EXPECT_EQ(handler.heard, "down up click ");
}

TEST_F(EventSystemTest, APointFindsTheTopmostActiveColliderOfTheLayersAskedFor) {
  const auto white = Sprite::Make("white", Picture(152, 76, 0xffffffff));
  const auto add = [&](int order) -> Collider2D& {
    SceneObject& object = SceneObject::Create("cell");
    object.transform.SetPosition({5, 5, float(order)});
    auto& picture = object.Add<SpriteRenderer>();
    picture.sprite = white.get();
    picture.order = order;
    return object.Add<BoxCollider2D>();  // takes the bounds of the picture
  };
  Collider2D &lower = add(1), &upper = add(2);
  EXPECT_EQ(Collider2D::Find({5.9f, 5}), &upper);
  EXPECT_EQ(Collider2D::Find({5, 5.6f}), nullptr);
  EXPECT_EQ(upper.Bounds(), Rect(4, 4.5f, 2, 1));
  upper.Owner().SetActive(false);
  EXPECT_EQ(Collider2D::Find({5, 5}), &lower);
  EXPECT_EQ(Collider2D::Find({5, 5}, LayerMask({"m3"})), nullptr);
  // The world stays loaded behind a board and must not answer for it.
  lower.Owner().SetLayer(RenderLayer("m3"));
  upper.Owner().SetActive(true);
  EXPECT_EQ(Collider2D::Find({5, 5}, LayerMask({"m3"})), &lower);
}

TEST_F(EventSystemTest, RemovingListenersKeepsTheAuthoredOnesAndASilentSetterSwapsThem) {
  std::string heard;
  auto& toggle = AddImage(AddWindow(0).Owner()).Add<Toggle>();
  toggle.on_changed.AddAuthored([&](bool) { heard += "authored "; });
  toggle.on_changed.Add([&](bool on) { heard += on ? "on " : "off "; });
  game_.Tap(MIDDLE);
  auto kept = std::exchange(toggle.on_changed, {});
  toggle.Set(false);
  toggle.on_changed = std::move(kept);
  toggle.on_changed.RemoveAdded();
  toggle.Set(true);
  EXPECT_EQ(heard, "authored on authored ");
}

TEST_F(EventSystemTest, AGroupAboveCanSwitchButtonsOff) {
  SceneObject& window = AddWindow(0).Owner();
  auto& button = AddImage(window).Add<Button>();
  int clicks = 0;
  button.on_click.Add([&] { ++clicks; });
  auto& group = window.Add<CanvasGroup>();
  group.interactable = false;
  game_.Tap(MIDDLE);
  EXPECT_EQ(clicks, 0);
  group.interactable = true;
  game_.Tap(MIDDLE);
  EXPECT_EQ(clicks, 1);
}

}  // namespace
}  // namespace engine
