// UIQueue shows one thing after another: each step begins when the window of the step before has closed.
//
// The steps live on until they have run, whatever becomes of the queue object.
#pragma once

#include <deque>
#include <functional>
#include <memory>

#include "ui/ui.h"

namespace game {

class UIQueue {
 public:
  using Action = std::function<void()>;

  class IAction {
   public:
    virtual ~IAction() = default;
    virtual void Run(Action next) = 0;  // calls next once, when it has ended
  };

  // The callback gets the opened window. A window that does not open or is closed before it shows is passed over.
  void Add(const WindowClass& type, UI::BaseUIWindowInitializer action);
  void Add(const ConfUI& conf, UI::BaseUIWindowInitializer action);
  void Add(Action action);
  void Add(std::unique_ptr<IAction> action) { uis->push_back(std::move(action)); }
  void Unshift(const WindowClass& type, UI::BaseUIWindowInitializer action);  // before all that wait

  int Count() const { return int(uis->size()); }  // those that wait
  // `Run` does not look whether something of the queue is under way: call it only when nothing is.
  void Run() { Next(); }
  void Next() { Next(uis); }

 private:
  using Steps = std::deque<std::unique_ptr<IAction>>;
  static void Next(const std::shared_ptr<Steps>& steps);

  std::shared_ptr<Steps> uis = std::make_shared<Steps>();
};

}  // namespace game
