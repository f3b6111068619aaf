// Loading tasks do heavy work behind a loading window, one after another: the window covers the screen, the work runs,
// the window goes. All the while the player can tap nothing.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "script/nodes/flow_nodes.h"
#include "ui/windows/input_lock.h"
#include "ui/windows/window_class.h"

namespace game {

class UILoadingHud;

class LoadingTasksManager {
 public:
  class ITask {
   public:
    virtual ~ITask() = default;
    virtual ScriptNodeWrapper ToScript() = 0;
  };

  // The tasks' steps must run in sequence.
  explicit LoadingTasksManager(GameScriptTaskManager& mgr) : mgr(mgr) {}

  void Submit(const std::shared_ptr<ITask>& task);
  bool IsBusy() const { return mgr.IsBusy(); }

  GameScriptTaskManager& mgr;
};

class LoadingTaskWithUI : public LoadingTasksManager::ITask, public std::enable_shared_from_this<LoadingTaskWithUI> {
 public:
  using Action = std::function<void()>;

  // The window's class is that of a loading window.
  explicit LoadingTaskWithUI(const WindowClass& ui_type, Action on_loading_ui_gone = {}, Action on_loading_ui_show = {},
                             bool show_progress_bar = false)
      : ui_type(ui_type),
        show_progress_bar(show_progress_bar),
        on_loading_ui_show(std::move(on_loading_ui_show)),
        on_loading_ui_gone(std::move(on_loading_ui_gone)) {}

  ScriptNodeWrapper ToScript() override;

 protected:
  virtual NodePtr GetShutdownNode();
  virtual NodePtr GetWorkerNode() = 0;

  const WindowClass& ui_type;
  const bool show_progress_bar;
  Action on_loading_ui_show, on_loading_ui_gone, on_loading_ui_dismiss;

 private:
  UILoadingHud* FindUI() const;
  void OpenUI();
  void SetNextLoadingProgress();
  bool UIIsGettingReady() const;
  bool UIIsBlocking() const;

  std::optional<InputLock> untouchable;  // until the window has gone, or the task is given up
};

// LoadingTaskWithUIAsync begins its work, awaits it and completes it.
class LoadingTaskWithUIAsync final : public LoadingTaskWithUI {
 public:
  LoadingTaskWithUIAsync(const WindowClass& ui_type, Action start_work, std::function<bool()> work_is_running,
                         Action on_loading_complete = {}, Action on_loading_ui_gone = {}, Action on_ui_dismiss = {},
                         bool show_progress_bar = false);

 protected:
  NodePtr GetWorkerNode() override;

 private:
  Action start_work;
  std::function<bool()> work_is_running;
  Action on_loading_complete;
};

}  // namespace game
