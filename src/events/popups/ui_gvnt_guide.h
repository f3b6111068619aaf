// UIGvntGuide explains an event in a few pictures. A tap anywhere closes it. The guides of the quest boards are rows,
// which speak of their event's currency; the others add texts of their own.
#pragma once

#include <string>
#include <vector>

#include "engine/input/pointer_events.h"
#include "events/windows/ui_gvnt_base.h"

namespace game {

class UIGvntGuide : public UIGvntBase, public PointerClickHandler {
 public:
  struct Text {
    std::string path, source;  // translated when it is shown; {0} is the currency
  };
  struct Row {
    std::string title_path;  // for the event's title, unless the texts have another
    std::string currency_path;
    std::vector<Text> texts;
  };

  void SafeStart() override;
  void OnPointerClick(PointerEvent&) override { CloseSelf(); }
  bool OnAndroidBack() override;

  const Row* row = nullptr;

 protected:
  virtual void SetTexts() {}
  std::string continue_path = "continue_btn_anchor/continue_btn_anim/continue_btn";

 private:
  void FillRow();
  void OnPlayClick();
};

// UIGvntInfoCurrencyByDifficulty tells what won levels pay, by their difficulty.
class UIGvntInfoCurrencyByDifficulty final : public UIGvntGuide {
 public:
  static constexpr const char* NAME = "UIGvntInfoCurrencyByDifficulty";

 private:
  void SetTexts() override;
};

class UIGvntInfoCollectingM3Marker final : public UIGvntGuide {
 public:
  static constexpr const char* NAME = "UIGvntInfoCollectingM3Marker";

 private:
  void SetTexts() override;
};

}  // namespace game
