// UIGuide explains a feature in pictures, on one page (kit/guide) or on several, the children of its "pages". A tap
// anywhere turns the page, and closes the window after the last; the back key closes it at once.
//
// A guide whose texts never change is a row of this class. Others derive from it and add theirs in Start.
#pragma once

#include <string>
#include <vector>

#include "engine/input/pointer_events.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIGuide : public UIWindowBase, public PointerClickHandler {
 public:
  struct Text {
    std::string path, source;           // translated when it is shown
    std::int64_t (*count)() = nullptr;  // of a text with a number in it
  };
  struct Row {
    std::vector<Text> texts;
  };

  void Next();

  void Start() override;
  void OnPointerClick(PointerEvent&) override { Next(); }
  void OnBackgroundClick() override { Next(); }
  bool OnAndroidBack() override;

  const Row* row = nullptr;
  std::string continue_path = "continue_btn_anchor/continue_btn_anim/continue_btn";

 protected:
  void SetPlateText(int number, std::string text);  // counted from 1

 private:
  Ref<SceneObject> pages;
  int page = 0;
};

}  // namespace game
