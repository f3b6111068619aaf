// UINotice tells of one thing: a title, a message, perhaps a timer, and a button. Its layout starts from kit/notice.
//
// A notice whose texts never change is a row of this class. Others derive from it, and set their texts after its Start.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "ui/windows/ui_window_base.h"

namespace game {

class TimerView;

class UINotice : public UIWindowBase {
 public:
  // Paths tells where the layout has what, below its panel.
  struct Paths {
    std::string panel = "object_pivot/object_anim";
    std::string title = "title/text";
    std::string message = "message_text";
    std::string button = "green_btn";
    std::string caption = "green_btn/image/text";
    std::string close = "close_btn";  // may be missing
    std::string timer = "time_counter/text";
  };
  struct Row {
    std::string title, message, caption;  // translated when they are shown
    Paths paths;
  };

  void Press();
  void Dismiss();  // by the close button, a tap beside it, or the back key

  void OnCreated() override;
  void Start() override;
  void OnBackgroundClick() override { Dismiss(); }
  bool OnAndroidBack() override;

  const Row* row = nullptr;
  Paths paths;
  struct {
    std::string title, message, caption;
  } own_texts;  // of who opens one that can say different things
  std::function<void()> on_button;
  std::function<std::uint32_t()> seconds_left;  // unset: there is no timer
  bool must_be_pressed = false;                 // for a button that grants: dismissing presses it

 protected:
  void SetTexts(std::string title, std::string message, std::string caption);
  Place PanelPart(const std::string& path) { return Part(paths.panel + "/" + path); }
  virtual void OnButton();      // once; the window has begun to close
  virtual void OnTimeRunOut();  // empties the timer, and the window stays

  Ref<TimerView> timer;

 private:
  void SetupTimer();

  bool is_answered = false;
};

}  // namespace game
