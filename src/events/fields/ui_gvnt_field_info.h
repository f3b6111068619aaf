// UIGvntFieldInfo tells the rules of a merge or a mahjong event. Each event's page is a row: its texts by their places.
#pragma once

#include <string>
#include <vector>

#include "engine/input/pointer_events.h"
#include "events/windows/ui_gvnt_base.h"

namespace game {

struct ConfGvntTexts;

class UIGvntFieldInfo final : public UIGvntBase, public PointerClickHandler {
 public:
  struct Line {
    const char* path;                                               // skipped where the layout lacks it
    const char* text;                                               // {0} is what levels give
    std::string (ConfGvntTexts::*text_of_event)() const = nullptr;  // in its place, unless that is empty
    const char* text_when_won = nullptr;                            // in the place of both, if there is one
  };
  struct Row {
    std::vector<Line> lines;
  };

  void SafeStart() override;
  void OnPointerClick(PointerEvent&) override { CloseSelf(); }
  bool OnAndroidBack() override;

  const Row* row = nullptr;
};

}  // namespace game
