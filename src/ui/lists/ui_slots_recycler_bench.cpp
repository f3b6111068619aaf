// This bench measures the time that a frame takes for a list of a thousand rows that scrolls fast, without drawing.
#include <memory>
#include <string>

#include "testing/test_windows.h"
#include "tools/bench/bench.h"
#include "ui/lists/ui_slots_recycler.h"
#include "ui/place.h"

namespace {

using namespace game;

// LongList builds a window with a list of 1,000 rows and puts a recycler on it. Members are
// initialised in the order of their declaration, so game has to stay above window, which is built
// from it.
struct LongList {
  LongList() {
    auto& rows = scroll().Owner().Add<UISlotsRecycler>();
    rows.GetCount = [] { return 1000; };
    rows.GetTplForSlot = [row = window["list/viewport/content/list/row"]](int) -> SceneObject& { return row; };
    rows.FillSlotContent = [](Place row, int index) { row["text"].Write(std::to_string(index)); };
    rows.Init();
  }
  ScrollView& scroll() { return window["list"].As<ScrollView>(); }

  TestUi game;
  Place window = game.Build(R"({"list": {"layout": "kit/list", "children": {
    "viewport/content/list/row": {"layout": "kit/row", "children": {"text": {"layout": "kit/text"}}}}}})");
  int frame = 0;
};

Bench scrolling("a frame of a list of 1,000 rows that scrolls", [](Bench& bench) {
  auto list = std::make_shared<LongList>();
  bench.ours([list] {
    // Each frame moves by 1/800 = 0.00125 of the way, more than the 1/1000 below which UpdateSlots
    // does nothing; every 800th frame jumps back to 0.
    list->scroll().SetVerticalPosition(static_cast<float>(++list->frame % 800) / 800);
    list->game.Step();
  });
});

}  // namespace
