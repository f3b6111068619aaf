/*
 * A task becomes one sequence of script nodes: wait for an earlier window of the same type, open
 * the window, wait until it is fully open, work, close, report. No pointer to the window is kept;
 * the steps look it up by type and cope with finding none. The input lock lasts from OpenUI to the
 * last node.
 */
#include "ui/loading/loading_tasks.h"

#include "ui/loading/ui_loading_fan.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "ui/windows/ui_background_tint.h"

namespace game {

using SysScript::DelegateExecOnce;
using SysScript::DelegateWaitWhile;

void LoadingTasksManager::Submit(const std::shared_ptr<ITask>& task) {
  mgr.Add(task->ToScript());
}

// The steps keep the task. They begin once the window of the task before has gone: it closes while the game goes on.
ScriptNodeWrapper LoadingTaskWithUI::ToScript() {
  // The task must be owned by a shared pointer, or shared_from_this throws. GetWorkerNode and
  // GetShutdownNode are called now, while the sequence is built, so they should only make nodes
  // and leave the work to them.
  const auto self = shared_from_this();
  const auto once = [&](void (LoadingTaskWithUI::*step)()) {
    return MakeNode<DelegateExecOnce>([self, step] { (*self.*step)(); });
  };
  return Script::Seq(MakeNode<DelegateWaitWhile>([self] { return UI::Find(self->ui_type, UI::Closing) != nullptr; }),
                     once(&LoadingTaskWithUI::OpenUI), once(&LoadingTaskWithUI::SetNextLoadingProgress),
                     MakeNode<DelegateWaitWhile>([self] {
                       if (UI::background_tint) UI::background_tint->StayForNext();
                       return self->UIIsGettingReady();
                     }),
                     once(&LoadingTaskWithUI::SetNextLoadingProgress), GetWorkerNode(),
                     once(&LoadingTaskWithUI::SetNextLoadingProgress), GetShutdownNode(),
                     once(&LoadingTaskWithUI::SetNextLoadingProgress), MakeNode<DelegateExecOnce>([self] {
                       // The callback runs while input is still locked; the lock goes after it.
                       if (self->on_loading_ui_gone) self->on_loading_ui_gone();
                       self->untouchable.reset();
                     }));
}

UILoadingHud* LoadingTaskWithUI::FindUI() const {
  return dynamic_cast<UILoadingHud*>(UI::Find(ui_type, UI::Any));
}

void LoadingTaskWithUI::OpenUI() {
  untouchable.emplace();
  // A window that is already there is used as it is: init, and with it the callbacks and the
  // choice of the bar, applies only to one opened here.
  if (FindUI()) return;
  const auto init = [this](UIWindowBase& window) {
    auto& hud = dynamic_cast<UILoadingHud&>(window);
    hud.on_event_open = on_loading_ui_show;
    if (on_loading_ui_dismiss) hud.AddCloseCb(on_loading_ui_dismiss);
    if (auto* fan = dynamic_cast<UILoadingFanBase*>(&hud)) fan->show_progress_bar = show_progress_bar;
  };
  UI::OpenAsync(ui_type, {.init = init}).Forget();
}

void LoadingTaskWithUI::SetNextLoadingProgress() {
  if (auto* fan = dynamic_cast<UILoadingFanBase*>(FindUI())) fan->SetNextLoadingProgress();
}

bool LoadingTaskWithUI::UIIsGettingReady() const {
  const UILoadingHud* hud = FindUI();
  // The window opens asynchronously, so finding none means waiting on. In UIIsBlocking it means
  // the reverse: the window has gone and the task may end.
  return !hud || !hud->is_fully_opened;
}

bool LoadingTaskWithUI::UIIsBlocking() const {
  const UILoadingHud* hud = FindUI();
  return hud && (!hud->anims || hud->anims->IsPlayingBlockingAnim());
}

NodePtr LoadingTaskWithUI::GetShutdownNode() {
  const auto self = shared_from_this();
  return Script::Seq(MakeNode<DelegateExecOnce>([self] {
                       if (UILoadingHud* hud = self->FindUI()) hud->CloseSelf();
                     }),
                     MakeNode<DelegateWaitWhile>([self] { return self->UIIsBlocking(); }));
}

LoadingTaskWithUIAsync::LoadingTaskWithUIAsync(const WindowClass& ui_type, Action start_work,
                                               std::function<bool()> work_is_running, Action on_loading_complete,
                                               Action on_loading_ui_gone, Action on_ui_dismiss, bool show_progress_bar)
    : LoadingTaskWithUI(ui_type, std::move(on_loading_ui_gone), {}, show_progress_bar),
      start_work(std::move(start_work)),
      work_is_running(std::move(work_is_running)),
      on_loading_complete(std::move(on_loading_complete)) {
  on_loading_ui_dismiss = std::move(on_ui_dismiss);
}

NodePtr LoadingTaskWithUIAsync::GetWorkerNode() {
  // work_is_running has to hold from the end of start_work until the work is done, since the first
  // false leads on to on_loading_complete. That runs with the window still up, before the shutdown
  // node.
  return Script::Seq(MakeNode<DelegateExecOnce>(start_work), MakeNode<DelegateWaitWhile>(work_is_running),
                     MakeNode<DelegateExecOnce>(on_loading_complete));
}

}  // namespace game
