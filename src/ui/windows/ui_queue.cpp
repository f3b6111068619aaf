/*
 * Runs steps one at a time from a shared list. Next takes off the front step and gives it a
 * callback that calls Next on the same list. A plain action calls it on returning; a window step
 * leaves it with the window's close callbacks, or calls it itself if that did not happen.
 */
#include "ui/windows/ui_queue.h"

#include <utility>

#include "core/log.h"

namespace game {
namespace {

class UIQueueAction final : public UIQueue::IAction {
 public:
  explicit UIQueueAction(UIQueue::Action action) : action(std::move(action)) {}
  void Run(UIQueue::Action next) override {
    if (action) action();
    next();
  }

 private:
  UIQueue::Action action;
};

class UIOpenAction final : public UIQueue::IAction {
 public:
  UIOpenAction(const WindowClass& type, UI::BaseUIWindowInitializer action) : type(&type), action(std::move(action)) {}
  UIOpenAction(const ConfUI& conf, UI::BaseUIWindowInitializer action) : ui_conf(conf), action(std::move(action)) {}

  void Run(UIQueue::Action next) override { Open(type, ui_conf, std::move(action), std::move(next)).Forget(); }

 private:
  // Static and with its own copies, because the step may be destroyed while the coroutine still
  // waits.
  static Task<void> Open(const WindowClass* type, ConfUI conf, UI::BaseUIWindowInitializer action,
                         UIQueue::Action next) {
    const auto will_go_on = std::make_shared<bool>(false);
    const UI::BaseUIWindowInitializer init = [action, next, will_go_on](UIWindowBase& window) {
      if (action) action(window);
      if (!UI::GetActiveWindow(window)) return;  // it has closed the window: nobody would call next
      // Added after the action has run, so close callbacks that the action adds come before the
      // next step.
      window.AddCloseCb(next);
      *will_go_on = true;
    };
    try {
      auto opening = type ? UI::OpenAsync(*type, {.init = init}) : UI::OpenAsync(conf, {.init = init});
      co_await opening.ToItsEnd();
    } catch (const Cancelled&) {
      co_return;  // the game begins anew, without the rest of the queue
    } catch (const std::exception& error) {
      Log::Error(std::string("A window of a queue did not open: ") + error.what());
    }
    // Also reached when the action threw: the window may then still be open, but it does not hold
    // next, so the queue advances once.
    if (!*will_go_on) next();
  }

  const WindowClass* type = nullptr;  // or else the record
  ConfUI ui_conf;
  UI::BaseUIWindowInitializer action;
};

}  // namespace

void UIQueue::Add(const WindowClass& type, UI::BaseUIWindowInitializer action) {
  Add(std::make_unique<UIOpenAction>(type, std::move(action)));
}
void UIQueue::Add(const ConfUI& conf, UI::BaseUIWindowInitializer action) {
  Add(std::make_unique<UIOpenAction>(conf, std::move(action)));
}
void UIQueue::Add(Action action) {
  Add(std::make_unique<UIQueueAction>(std::move(action)));
}
void UIQueue::Unshift(const WindowClass& type, UI::BaseUIWindowInitializer action) {
  uis->push_front(std::make_unique<UIOpenAction>(type, std::move(action)));
}

void UIQueue::Next(const std::shared_ptr<Steps>& steps) {
  if (steps->empty()) return;
  // The step leaves the list before it runs, since a plain action calls next inside Run and must
  // find the following step in front. The local keeps it alive until Run returns.
  const std::unique_ptr<IAction> step = std::move(steps->front());
  steps->pop_front();
  step->Run([steps] { Next(steps); });
}

}  // namespace game
