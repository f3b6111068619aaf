/*
 * Checks scrolling widgets in built windows: a list that reuses its rows, a scroll to a target and
 * an accordion. Callbacks given to the widgets take the place of a window's code and mark or
 * record what they are asked to fill. The tests then move the scroll view or click headers, step
 * the time and compare rows and positions with numbers that follow from the sizes in the layout.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "testing/test_windows.h"
#include "ui/lists/ui_accordion_widget.h"
#include "ui/lists/ui_slots_recycler.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

struct RecycledList : TestUi {
  RecycledList() {
    Build(R"({"list": {"layout": "kit/list", "values": {"row_step": 100}, "rect": {"size": [600, 560]}, "children": {
      "viewport/content/list": {"vertical_group": {"padding": 0}, "children": {
        "other": {"layout": "kit/row", "id_ref": {}}, "own": {"layout": "kit/row", "id_ref": {}}}}}}})");
    rows = &Get("list").Add<UISlotsRecycler>();
    rows->GetCount = [this] { return count; };
    // The comparison picks child 0 or 1, so rows 3, 13, 23 and so on come from the template own
    // and the others from other.
    rows->GetTplForSlot = [this](int index) -> SceneObject& { return Templates().Child(index % 10 == 3); };
    // The index stored on the row is what Shown reads back, which tells a refilled row from a
    // stale one.
    rows->FillSlotContent = [](SceneObject& row, int index) { UIExtensions::SetIndex(row, std::uint32_t(index)); };
    rows->Init();
    Step();
  }
  SceneObject& Templates() { return Get("list/viewport/content/list"); }
  ScrollView& Scroll() { return AsComponent<ScrollView>(rows->Owner()); }
  std::vector<int> Shown() {
    std::vector<int> shown;
    // Templates and spare rows share this parent with the rows in use, so only active children
    // count.
    for (int i = 0; i < Templates().ChildCount(); ++i)
      if (SceneObject& row = Templates().Child(i); row.IsActive()) shown.push_back(int(UIExtensions::GetIndex(row)));
    std::ranges::sort(shown);
    return shown;
  }

  int count = 100;
  Ref<UISlotsRecycler> rows;
};

TEST(SlotsRecycler, HoldsOnlyTheRowsInSightAndUsesThemAgain) {
  RecycledList list;
  // Rows 0 to 5 cover the 550 units in sight; row 6 is one more, ready below them.
  EXPECT_THAT(list.Shown(), testing::ElementsAre(0, 1, 2, 3, 4, 5, 6));
  list.count = 1000;
  list.rows->BuildContent();
  EXPECT_FLOAT_EQ(list.Scroll().content->Size().y, 100000);
  for (int step = 0; step <= 333; ++step) {
    // The content is 1000 * 100 long and 550 of it shows, so the top travels 99450, about three
    // rows a step. The last step has its top at 99450 and needs rows 994 to 999.
    const float progress = float(step) / 333, top = progress * (100000 - 550);
    list.Scroll().SetVerticalPosition(1 - progress);
    list.Step();
    ASSERT_THAT(list.Shown(), testing::IsSupersetOf({int(top / 100), int((top + 549) / 100)})) << step;
  }
  // The count includes both templates, and stays this low only if rows that leave the view are
  // used again.
  EXPECT_LT(list.Templates().ChildCount(), 20);
  EXPECT_THAT(list.rows->slots[993].go->Name(), testing::StartsWith("own"));
  EXPECT_EQ(list.rows->slots[999].go->transform.LocalPosition(), Vec3(0, -99900));

  list.count = 0;
  list.rows->BuildContent();
  list.Step();
  EXPECT_THAT(list.Shown(), testing::IsEmpty());
}

// With 20000 rows a step of 1 / 20000 moves the content by nearly a whole row of 100, so even so
// small a change of the normalized position must bring in new rows.
TEST(SlotsRecycler, LeavesNoGapInAVeryLongListThatMovesSlowly) {
  RecycledList list;
  list.count = 20000;
  list.rows->BuildContent();
  for (int row = 0; row < 30; ++row) {
    list.Scroll().SetVerticalPosition(1 - float(row) / 20000);
    list.Step();
    ASSERT_THAT(list.Shown(), testing::IsSupersetOf({row, row + 5})) << row;
  }
}

TEST(Scrolling, BringsATargetIntoTheMiddleOfTheView) {
  TestUi game;
  game.Build(R"({"view": {"rect": {"size": [300, 200]}, "scroll_view": {"content": "view/content"}, "children": {
    "content": {"rect": {"size": [300, 1000]}, "children": {"row": {"rect": {"size": [300, 50], "position": [0, -200]}}}}}}})");
  auto& scroll = AsComponent<ScrollView>(game.Get("view"));
  auto& row = AsComponent<RectTransform>(game.Get("row"));
  scroll.SetVerticalPosition(1);
  // The row's middle lies 200 below the middle of the content, 700 from its top. Centred in a view
  // of 200 that means scrolling by 600 of the possible 800, and 1 - 600 / 800 is 0.25. Halfway in
  // time the position is between 1 and 0.25, at 0.625.
  UIExtensions::ScrollTo(scroll, UI::mono.Get(), row, UIExtensions::Axis::Vertical, 0.5f);
  game.Step(0.25f);
  EXPECT_NEAR(scroll.VerticalPosition(), 0.625f, 0.06f);
  game.Step(0.3f);
  EXPECT_NEAR(scroll.VerticalPosition(), 0.25f, 1e-3f);
  EXPECT_EQ(UIExtensions::NormalizeScrollDistance(scroll, UIExtensions::Axis::Horizontal, 40), 0);  // it all shows
}

TEST(Accordion, KeepsOneSectionOpenBetweenItsHeaders) {
  for (const bool is_vertical : {false, true}) {
    SCOPED_TRACE(is_vertical ? "vertical" : "horizontal");
    TestUi game;
    game.Build(
        R"({"view": {"rect": {"size": 500}, "scroll_view": {"content": "view/books", "vertical": false}, "children": {
      "books": {"rect": {"size": 100}, "accordion": {"headers": ["view/books/header"], "content": "view/books/pages"}, "children": {
        "pages": {"rect": {"size": 200}}, "header": {"rect": {"size": 50}, "button": {}}}}}}})");
    auto& books = AsComponent<UIAccordionWidget>(game.Get("books"));
    if (is_vertical) books.direction = UIAccordionWidget::Direction::Vertical;
    std::vector<int> filled;
    books.GetHeadersCount = [] { return 4; };
    books.GetInitialHeaderIndex = [] { return 0; };
    books.CheckCanUnfoldSection = [](SceneObject&, int index) { return index != 3; };
    books.FillSectionContent = [&](SceneObject&, int index) { filled.push_back(index); };
    // Clicks the headers in turn without a step between them, lets the transition finish and
    // returns where the headers stand, as distances from the start in either direction.
    const auto places_after = [&](std::initializer_list<int> taps) {
      for (const int index : taps) AsComponent<Button>(*books.headers[std::size_t(index)]).Click();
      game.Step(0.8f);
      std::vector<long> places;
      for (const auto& header : books.headers) {
        const Vec2 at = AsComponent<RectTransform>(*header).AnchoredPosition();
        places.push_back(std::lround(is_vertical ? -at.y : at.x));
      }
      return places;
    };
    using testing::ElementsAre;
    // Headers are 50 long and the open section 200, so header 1 stands at 50 + 200 while section 0
    // is open.
    EXPECT_THAT(places_after({}), ElementsAre(0, 250, 300, 350));
    EXPECT_THAT(places_after({2, 1}), ElementsAre(0, 50, 100, 350));  // the second comes while it moves
    // CheckCanUnfoldSection refuses section 3, so nothing moves.
    EXPECT_THAT(places_after({3}), ElementsAre(0, 50, 100, 350));
    EXPECT_THAT(places_after({1}), ElementsAre(0, 50, 300, 350));
    // A second click on the open header closes it, and the headers stand together, 50 apart.
    EXPECT_THAT(places_after({1}), ElementsAre(0, 50, 100, 150));
    EXPECT_THAT(places_after({0}), ElementsAre(0, 250, 300, 350));
    // Refused clicks, clicks during a transition and the closing of a section fill nothing.
    EXPECT_THAT(filled, ElementsAre(0, 2, 1, 0));
  }
}

}  // namespace
}  // namespace game
