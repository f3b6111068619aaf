// These flow nodes open a window, or wait until one is closed.
#pragma once

#include <functional>

#include "script/runtime/behavior_tree.h"
#include "ui/ui.h"

namespace game::SysScript {

// UIOpen succeeds once the opening has come to an end, whether the window is there or not.
template <class T>
class UIOpen final : public BehaviorTreeTerminalNode {
 public:
  explicit UIOpen(std::function<void(T&)> open_cb = nullptr, bool wait_other_ui = true, bool send_stats = true)
      : open_cb(std::move(open_cb)), wait_other_ui(wait_other_ui), send_stats(send_stats) {}
  void init() override {
    if (send_stats) UI::NeedSendStats();
    open_ui_task = UI::OpenAsync<T>({.init = open_cb, .wait_other_ui = wait_other_ui});
  }
  BHS execute() override { return open_ui_task.IsDone() ? BHS::SUCCESS : BHS::RUNNING; }

 private:
  std::function<void(T&)> open_cb;
  bool wait_other_ui;
  Task<void> open_ui_task;
  bool send_stats;
};

template <class T>
class UIWaitClose final : public BehaviorTreeTerminalNode {
 public:
  explicit UIWaitClose(bool wait_close_animation) : window_state_mask(wait_close_animation ? UI::Any : UI::Open) {}
  BHS execute() override { return UI::Find<T>(window_state_mask) ? BHS::RUNNING : BHS::SUCCESS; }

 private:
  UI::WindowState window_state_mask;
};

}  // namespace game::SysScript
