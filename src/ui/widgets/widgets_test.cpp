#include <gtest/gtest.h>

#include <cmath>

#include "engine/canvas/canvas.h"
#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "testing/test_windows.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/animated_counter_label.h"
#include "ui/widgets/location_scaler.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/smooth_counter_text.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/widgets/smooth_progress_text.h"
#include "ui/widgets/sprite_variants.h"
#include "ui/widgets/ui_tooltip.h"

namespace game {
namespace {

TEST(SmoothProgressBar, LeavesRoomAtItsEndsWhenClamped) {
  TestUi game;
  game.Build(R"({"bar": {"layout": "kit/progress_bar"}})");
  auto& bar = LinearSmoothProgressBar::Setup(game.Get("bar"));
  for (const auto& [set, shown] :
       {std::pair{0.01f, 0.03f}, {0.5f, 0.445f}, {0.99f, 0.8811f}, {1.5f, 1.0f}, {NAN, 1.0f}, {0.0f, 0.0f}}) {
    bar.SetProgress(set, false, 0.5f, true);
    EXPECT_NEAR(bar.GetProgress(), shown, 1e-4f);
    EXPECT_EQ(game.IsShown("bar/track/handle"), shown > 0);
  }
  bar.SetNonlinearProgress(0.5f, 2, 4, false);
  EXPECT_FLOAT_EQ(bar.GetProgress(), 0.375f);
}

TEST(SmoothProgressBar, TellsOfTheEndOfEveryGlideWhileItLives) {
  TestUi game;
  game.Build(R"({"bar": {"layout": "kit/progress_bar"}})");
  std::string told;
  auto& bar = LinearSmoothProgressBar::Setup(
      game.Get("bar"), [&] { told += "full "; }, [&] { told += "stop "; });
  bar.SetProgress(0.6f);
  game.Step(0.1f);
  const float shown = bar.GetProgress();
  bar.SetProgress(1.5f);  // completes the first, and goes on from what was shown
  EXPECT_EQ(told, "stop ");
  game.Step();
  EXPECT_NEAR(bar.GetProgress(), shown, 0.08f);
  game.Step(0.6f);
  EXPECT_EQ(told, "stop full stop ");
  bar.SetProgress(0.1f);  // 1 + (0.1 - 1) is more than 0.1
  game.Step(0.6f);
  bar.SetProgress(0.1f);
  bar.SetProgress(1);
  game.Get("bar").Destroy();
  game.Step(0.6f);
  EXPECT_EQ(told, "stop full stop stop ");
}

TEST(NumberedPlaces, FitAListOfAnyLength) {
  const struct {
    const char* parent;
    std::size_t count, shown;
  } cases[] = {{"free", 0, 0}, {"free", 2, 2}, {"free", 5, 3}, {"row", 1, 1}, {"row", 5, 5}, {"nothing", 2, 0}};
  TestUi game;
  game.Build(R"({"free": {"children": {"card_01": {}, "card_02": {}, "card_03": {}, "title": {}}},
                 "row": {"horizontal_group": {}, "children": {"card_01": {}, "card_02": {}}}, "nothing": {}})");
  for (const auto& one : cases) {
    SceneObject& parent = game.Get(one.parent);
    for (int again = 0; again < 2; ++again) EXPECT_EQ(FillPlaces(parent, "card_{0:00}", one.count).size(), one.shown);
    std::size_t active = 0;
    for (int i = 0; i < parent.ChildCount(); ++i) active += parent.Child(i).IsActiveSelf();
    EXPECT_EQ(active, one.shown + (parent.Find("title") ? 1 : 0)) << one.parent << one.count;
  }
}

TEST(NumberedPlaces, GoOnInTheDirectionOfTheirLayout) {
  TestUi game;
  game.Build(R"({"row": {"vertical_group": {}, "children": {"card_2": {}, "card_1": {}}}})");
  FillPlaces(game.Get("row"), "card_{0}", 4);
  std::string order;
  for (int i = 0; i < game.Get("row").ChildCount(); ++i) order += game.Get("row").Child(i).Name() + " ";
  EXPECT_EQ(order, "card_4 card_3 card_2 card_1 ");
}

TEST(NumberedPlaces, MakeRoomInARow) {
  TestUi game;
  game.Build(R"({"row": {"children": {
      "card_1": {"rect": {"position": [-100, 0]}}, "card_2": {"rect": {"position": [100, 0]}},
      "badge_1": {"rect": {"position": [-140, 80]}}, "badge_2": {"rect": {"position": [60, 80]}}}}})");
  SceneObject& row = game.Get("row");
  const auto position = [&](const char* name) {
    return AsComponent<RectTransform>(*row.Find(name)).AnchoredPosition();
  };
  EXPECT_EQ(FillRow(row, {"card_{0}", "badge_{0}"}, 4).size(), 4u);
  EXPECT_TRUE(position("card_1") == Vec2(-150, 0));
  EXPECT_TRUE(position("card_4") == Vec2(150, 0));
  EXPECT_TRUE(position("badge_4") == Vec2(130, 40));
  EXPECT_EQ(row.Find("card_4")->transform.LocalScale().x, 0.5f);
}

TEST(AnimatedCounterLabel, EndsOnItsValueHoweverLargeThatIs) {
  TestUi game;
  game.Build(R"({"counter": {"text": "0"}})");
  auto& counter = game.Get("counter").Add<AnimatedCounterLabel>();
  for (const std::int64_t value : {7, 3'000'000, 3'000'001, 40'000'000, 39'999'990}) {
    counter.SetValue(double(value));
    game.Step(2);
    EXPECT_EQ(game.Text("counter"), UIExtensions::FmtCoins(value));
  }
}

TEST(SmoothTexts, GlideToRoundedNumbers) {
  TestUi game;
  game.Build(R"({"progress": {"text": ""}, "counter": {"text": ""}})");
  int full = 0;
  SmoothProgressText::Setup(game.Get("progress"), [&] { ++full; }).SetProgress(7, 5);
  auto& counter = SmoothCounterText::Setup(game.Get("counter"));
  counter.SetProgress(2.5f, false);
  EXPECT_EQ(game.Text("counter"), "2");
  counter.SetProgress(100);
  game.Step(0.25f);
  EXPECT_NEAR(std::stoi(game.Text("counter")), 76, 4);
  game.Step(0.3f);
  EXPECT_EQ(game.Text("counter"), "100");
  EXPECT_EQ(game.Text("progress"), "5/5");
  EXPECT_EQ(full, 1);
}

TEST(Tooltip, FollowsItsIconUntilATapAnywhere) {
  TestUi game;
  game.Build(R"({"icon": {"rect": {"position": [200, 50]}}, "tip": {"layout": "kit/tooltip", "active": true}})");
  SceneObject& copy = CloneTpl(game.Get("tip"));  // as a row of a list would have it
  game.Get("tip").Destroy();
  auto& tooltip = AsComponent<UITooltip>(copy);
  tooltip.Text("A gift");
  tooltip.UseArrow(UITooltip::TooltipArrow::up);
  tooltip.Show(&game.Get("icon"));
  UIExtensions::SetX(game.Get("icon"), -100);
  game.Step(0.3f);
  EXPECT_EQ(game.Text("plate/text"), "A gift");
  EXPECT_NEAR(game.ScreenPoint("plate/up").x, game.ScreenPoint("icon").x, 0.1f);
  EXPECT_LT(game.ScreenPoint("plate/up").y, game.ScreenPoint("icon").y);
  game.Tap(Vec2{20, 20});
  game.Step(0.6f);
  EXPECT_FALSE(copy.IsActive());
  tooltip.Show(&game.Get("icon"));
  tooltip.Hide();
  tooltip.Show(&game.Get("icon"));  // by an impatient player
  game.Step(0.6f);
  EXPECT_TRUE(copy.IsActive());
}

TEST(Tooltip, StaysOnTheScreenNextToAnIconAtItsEdge) {
  TestUi game;
  game.Build(R"({"icon": {"children": {"plate": {"rect": {"size": [400, 100]}, "stays_in_view": {}}}}})");
  const auto left_edge_at = [&game](float icon) {
    UIExtensions::SetX(game.Get("icon"), icon);
    game.Step(0.1f);
    return AsComponent<RectTransform>(game.Get("icon/plate")).WorldCorners()[0].x -
           game.Get("icon").transform.Position().x;
  };
  const float unit = -left_edge_at(0) / 200;
  EXPECT_NEAR(left_edge_at(100), -200 * unit, 0.1f * unit);
  EXPECT_GT(left_edge_at(-600), -100 * unit);
  EXPECT_LT(left_edge_at(600), -300 * unit);
}

TEST(CentersFew, HoldsWhatIsTooLittleToScrollInTheMiddle) {
  TestUi game;
  game.Build(R"({
    "shelf": {"rect": {"size": [400, 100]}, "children": {"row": {
      "rect": {"anchor": "left_edge", "pivot": [0, 0.5], "size": [0, 0]},
      "horizontal_group": {"padding": [10, 0, 10, 0]}, "size_fitter": {"height": false}, "centers_few": {},
      "children": {"one": {"rect": {"size": [100, 100]}}, "two": {"active": false, "rect": {"size": [500, 100]}}}}}}
  })");
  game.Step(0.1f);
  EXPECT_NEAR(game.ScreenPoint("shelf/row/one").x, game.ScreenPoint("shelf").x, 0.1f);
  game.Get("shelf/row/two").SetActive(true);
  game.Step(0.1f);
  EXPECT_FLOAT_EQ(AsComponent<RectTransform>(game.Get("shelf/row")).Size().x, 620);
}

TEST(FittingGroups, GrowAndShrinkWithWhatTheyHold) {
  TestUi game;
  game.Build(R"({
    "column": {"rect": {"size": [300, 300]}, "fitting_column": {"largest": 1.5}, "children": {
      "wide": {"active": false, "rect": {"size": [240, 10]}}, "long": {"active": false, "rect": {"size": [10, 600]}},
      "one": {"rect": {"size": [100, 100]}}}},
    "row": {"rect": {"size": [300, 300]}, "fitting_row": {"largest": 0.9}, "children": {
      "long": {"active": false, "rect": {"size": [500, 10]}}, "one": {"rect": {"size": [100, 100]}}}}})");
  const auto scale = [&](const char* group) {
    game.Step(0.1f);
    return game.Get(group).transform.LocalScale().x;
  };
  EXPECT_FLOAT_EQ(scale("column"), 1.5f);
  EXPECT_FLOAT_EQ(scale("row"), 0.9f);
  game.Get("column/wide").SetActive(true);
  EXPECT_FLOAT_EQ(scale("column"), 1.25f);
  game.Get("column/long").SetActive(true);
  EXPECT_FLOAT_EQ(scale("column"), 300.0f / 710);
  game.Get("row/long").SetActive(true);
  EXPECT_FLOAT_EQ(scale("row"), 0.5f);
}

TEST(CrowdsOut, HidesWhatATallColumnWouldCover) {
  TestUi game;
  game.Build(R"({
    "who": {"children": {"says": {"active": false}}},
    "cards": {"rect": {"size": [100, 700]}, "fitting_column": {}, "crowds_out": {"what": ["who", "who/says"], "room": 300},
      "children": {"one": {"rect": {"size": [100, 200]}}, "two": {"active": false, "rect": {"size": [100, 200]}}}}
  })");
  const auto sees = [&](const char* name) {
    const auto* group = game.Get(name).Get<CanvasGroup>();
    return !group || group->alpha > 0;
  };
  game.Step(0.1f);
  EXPECT_TRUE(sees("who"));
  game.Get("cards/two").SetActive(true);
  game.Step(0.1f);
  EXPECT_FALSE(sees("who") || sees("who/says"));
  game.Get("cards/two").SetActive(false);
  game.Step(0.1f);
  EXPECT_TRUE(sees("who"));
  EXPECT_FALSE(game.Get("who/says").IsActive());
}

TEST(SafeArea, IsAPartOfTheScreenOnTheAxesThatConform) {
  TestUi game;
  game.Build(R"({"both": {"safe_area": {}}, "upright": {"safe_area": {"conform_x_axis": false}}})");
  Screen::Get().SetSafeArea({100, 30, 1134, 720});
  game.Step();
  const auto& area = AsComponent<RectTransform>(game.Get("both"));
  EXPECT_NEAR(area.Size().x, 1134, 0.01);
  EXPECT_NEAR(area.Size().y, 720, 0.01);
  EXPECT_NEAR(UI::camera->WorldToScreen(area.WorldCorners()[0]).x, 100, 0.01);
  EXPECT_NEAR(AsComponent<RectTransform>(game.Get("upright")).Size().x, 1334, 0.01);
  Screen::Get().Resize(1334, 750);
}

TEST(LocationScaler, LetsPicturesReachTheEdgesOfAnyScreenAndGrowNoFurther) {
  TestUi game;
  game.Build(R"({"place": {"location_scaler": {}}, "ground": {"location_scaler": {"picture": [1750, 1000]}}})");
  const struct {
    int width, height;
    float place, ground;
  } screens[] = {{1334, 750, 1, 1}, {1024, 768, 1.334f, 1}, {2560, 1080, 1.333f, 1.016f}, {3840, 1080, 1.999f, 1.524f}};
  for (const auto& screen : screens) {
    Screen::Get().Resize(screen.width, screen.height);
    game.Step();
    EXPECT_NEAR(AsComponent<LocationScaler>(game.Get("place")).ScaleFactor, screen.place, 0.001) << screen.width;
    EXPECT_NEAR(AsComponent<LocationScaler>(game.Get("ground")).ScaleFactor, screen.ground, 0.001) << screen.width;
  }
  Screen::Get().Resize(1334, 750);
}

TEST(SpriteVariants, LeaveGroupsWithTooFewOptions) {
  TestUi game;
  game.Build(R"({"card": {"children": {"a": {"image": "items/life"}, "b": {"image": "items/life"}}, "sprite_variants": [
    {"images": ["a"], "options": ["items/life", "items/coin"]}, {"images": ["b"], "options": ["items/star"]}]}})");
  AsComponent<SpriteVariants>(game.Get("card")).SetVariant(1);
  EXPECT_EQ(AsComponent<Image>(game.Get("card/a")).sprite, &Sprite::Load("items/coin"));
  EXPECT_EQ(AsComponent<Image>(game.Get("card/b")).sprite, &Sprite::Load("items/life"));
}

TEST(Slots, ThatShowStayEvenlyAboutTheMiddleOfTheirRow) {
  TestUi game;
  std::vector<SceneObject*> slots;
  for (int i = 0; i < 5; ++i) UIExtensions::SetX(*slots.emplace_back(&SceneObject::Create("slot")), float(100 * i));
  slots[1]->SetActive(false);
  UIExtensions::AlignUISlots(slots);
  std::vector<float> places;
  for (const SceneObject* slot : slots) places.push_back(UIExtensions::GetX(*slot));
  EXPECT_EQ(places, (std::vector<float>{50, 100, 150, 250, 350}));
}

}  // namespace
}  // namespace game
