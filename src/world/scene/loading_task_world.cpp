/*
 * Builds the script nodes that load a world behind a loading window. The usual sequence runs the
 * caller's first action, waits some ticks, loads the world and then finishes up; the splash screen
 * variant has a shorter sequence with the same ending. The nodes keep a reference to the context,
 * which must outlive them.
 */
#include "world/scene/loading_task_world.h"

#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/scene/world_scene.h"

namespace game {

LoadingTaskWorld::LoadingTaskWorld(const WindowClass& ui_type, WorldSceneContext& context,
                                   const WorldSceneContext::SwitchRequest& request, bool show_progress_bar)
    : LoadingTaskWithUI(ui_type, request.on_loading_complete, {}, show_progress_bar),
      w(context),
      do_behind_ui_before_loading(request.do_in_background_before_loading),
      do_behind_ui(request.do_in_background_after_loading),
      preserved_camera_size(request.preserve_camera_size),
      loading_delay_ticks(request.loading_delay_ticks) {
  on_loading_ui_dismiss = request.on_ui_dismiss;
}

NodePtr LoadingTaskWorld::GetWorkerNode() {
  // Captures the context and the size rather than the task object itself, so the load does not
  // depend on the task's lifetime.
  const auto load = [&context = w, size = preserved_camera_size] { return LoadWithCameraSize(context, size); };
  return Script::Seq(MakeNode<SysScript::DelegateExecOnce>(do_behind_ui_before_loading),
                     MakeNode<SysScript::WaitForTicks>(loading_delay_ticks), MakeNode<SysScript::AwaitAsyncTask>(load),
                     LoadingCompleteNode());
}

// The reference size is everybody's: it is put back however the load ends.
Task<void> LoadingTaskWorld::LoadWithCameraSize(WorldSceneContext& context, float size) {
  // Its destructor restores the value when the coroutine ends or throws. It must be created before
  // the assignment below, or it would save the new size.
  struct ReferenceSize {
    ~ReferenceSize() { WorldScene::REFERENCE_CAM_ORTH_SIZE = prev_ref_cam_size; }
    float prev_ref_cam_size = WorldScene::REFERENCE_CAM_ORTH_SIZE;
  } const restore;
  // A size of 0 or less keeps the current reference. With a reference of 4 and a size of 6, the
  // load sees 6 and the 4 returns afterwards.
  if (size > 0) WorldScene::REFERENCE_CAM_ORTH_SIZE = size;
  co_await context.LoadWorld();
}

NodePtr LoadingTaskWorld::LoadingCompleteNode() {
  // Worked out when the node is built, not when it runs; the loading window's own type is passed
  // in so that it can stay open.
  const auto ui_exceptions = UIExtensions::TypesAllowedDuringLoading({&ui_type});
  return MakeNode<SysScript::DelegateExecOnce>([&context = w, ui_exceptions, then = do_behind_ui] {
    // Windows are closed before the player is created and the caller's action runs, so a window
    // opened by that action is not swept away.
    UI::CloseAllExcept(ui_exceptions);
    context.CreatePlayer();
    if (then) then();
  });
}

LoadingTaskWorldSplashScreen::LoadingTaskWorldSplashScreen(WorldSceneContext& context,
                                                           const WorldSceneContext::SwitchRequest& request)
    : LoadingTaskWorld(WindowClass::Named("UISplashScreen"), context, request, false) {}

NodePtr LoadingTaskWorldSplashScreen::GetWorkerNode() {
  // Leaves out the action before loading, the delay and the preserved camera size, but still ends
  // with LoadingCompleteNode.
  return Script::Seq(MakeNode<SysScript::AwaitAsyncTask>([&context = w] { return context.LoadWorldSplashScreen(); }),
                     LoadingCompleteNode());
}

NodePtr LoadingTaskWorldSplashScreen::GetShutdownNode() {
  return MakeNode<SysScript::DelegateExecOnce>();
}

}  // namespace game
