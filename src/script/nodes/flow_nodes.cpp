/*
 * Carries out the longer-running nodes of game flows: timed waits, awaited tasks, a looping move
 * and nodes written as coroutines. A node that answers RUNNING is executed again later, so it
 * keeps its progress in members. The task manager also hands newly added nodes the component on
 * which they start routines.
 */
#include "script/nodes/flow_nodes.h"

#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace game {

void GameScriptTaskManager::Add(const ScriptNodeWrapper& wrapper) {
  ScriptTaskManager::Add(wrapper);
  // PerformCoroutineTask::init starts its routine on this component, so it has to be set before
  // the task first runs.
  if (!tasks.empty()) tasks.back()->accept(env);  // it may be one that is just being stopped
}

void GameScriptTaskManager::Env::visit(BehaviorTreeNode& node) {
  if (auto* task = dynamic_cast<ICoroutineTask*>(&node)) task->SetRuntime(owner);
}

namespace SysScript {

// The time of the current tick counts at once, and reaching the duration exactly still waits. With
// 1 second and ticks of 0.5, the totals 0.5 and 1.0 give RUNNING and 1.5 gives SUCCESS.
BHS WaitForSec::execute() {
  total_time += Scenes::Get().clock.delta;
  return total_time <= duration ? BHS::RUNNING : BHS::SUCCESS;
}

BHS AwaitAsyncTask::execute() {
  if (!task.IsDone()) return BHS::RUNNING;
  try {
    // There is no result to use; Take is called because it throws the error of a failed task.
    task.Take();
    return BHS::SUCCESS;
  } catch (...) {
    ReportException(std::current_exception(), "a task that a script flow awaited");
    return BHS::FAILURE;
  }
}

// Members are initialised in the order of their declaration, so init_pos and init_scale must stay
// declared before the members copied from them.
ChangeTransformInLoop::ChangeTransformInLoop(SceneObject& object, float duration, Condition IsNeedToLoop, Vec3 end_pos,
                                             Vec3 end_scale)
    : duration(duration),
      init_pos(object.transform.LocalPosition()),
      start_pos(init_pos),
      end_pos(end_pos),
      init_scale(object.transform.LocalScale()),
      start_scale(init_scale),
      end_scale(end_scale),
      shown_pos(init_pos),
      object_(&object),
      IsNeedToLoop(std::move(IsNeedToLoop)) {}

BHS ChangeTransformInLoop::execute() {
  // Code that places the object anew in each frame puts it back to where it was at first; any other move ends this one.
  const Vec3 position = object_ ? object_->transform.LocalPosition() : Vec3();
  if (!object_ || (position != shown_pos && position != init_pos)) return BHS::SUCCESS;
  if (total_time <= duration) {
    if (!IsNeedToLoop()) {
      Show(init_pos, init_scale);
      return BHS::SUCCESS;
    }
    // Stepping before the time is added makes a leg begin exactly at its start.
    Step();
    total_time += Scenes::Get().clock.delta;
    return BHS::RUNNING;
  }
  // The last step may fall short of the end, so the end is set outright. A loop that is no longer
  // wanted stops here, without the jump back that it makes in mid-leg.
  Show(end_pos, end_scale);
  if (!IsNeedToLoop()) return BHS::SUCCESS;
  std::swap(start_pos, end_pos);
  std::swap(start_scale, end_scale);
  total_time = 0;
  growing_change = !growing_change;
  return BHS::RUNNING;
}

// The way out follows t * t and the way back 2t - t * t, which is the same motion in reverse: at t
// = 0.5 they have covered 0.25 and 0.75 of their legs.
void ChangeTransformInLoop::Step() {
  const float t = duration > 0 ? total_time / duration : 1;
  const float fraction = growing_change ? t * t : -t * (t - 2);
  Show(start_pos == end_pos ? shown_pos : start_pos + (end_pos - start_pos) * fraction,
       start_scale == end_scale ? object_->transform.LocalScale() : start_scale + (end_scale - start_scale) * fraction);
}

void ChangeTransformInLoop::Show(Vec3 position, Vec3 scale) {
  object_->transform.SetLocalPosition(position);
  object_->transform.SetLocalScale(scale);
  shown_pos = position;
}

void ChangeTransformInLoop::deinit() {
  duration = total_time = 0;
  start_pos = end_pos = start_scale = end_scale = {};
  object_ = nullptr;
  IsNeedToLoop = nullptr;
}

void DelegateWaitAnimEvent::init() {
  event_reached = false;
  auto& listener = animator->Owner().GetOrAdd<AnimationEventListner>();
  // The callback holds this, so deinit has to leave the event before the node goes away.
  listening = listener.on_event.Subscribe([this](const std::string& name) {
    if (name == desired_event) event_reached = true;
  });
}

void DelegateWaitAnimEvent::deinit() {
  listening.Leave();
  animator = nullptr;
  desired_event.clear();
}

// Resumes the innermost routine until one yields a status. Nested steps are pushed and started
// within the same call, and when they run out the routine below goes on.
BHS IEnumeratorNode::execute() {
  while (!routine_stack.empty()) {
    if (!routine_stack.back().Next()) {
      routine_stack.pop_back();
      continue;
    }
    auto& step = routine_stack.back().Step();
    if (!step.nested) return step.status;
    // Moving the steps out also empties step.nested; otherwise the next plain status from this
    // routine would be taken for nested steps again.
    const std::unique_ptr<NodeSteps> nested = std::move(step.nested);
    routine_stack.push_back(std::move(*nested));
  }
  return BHS::FAILURE;
}

}  // namespace SysScript
}  // namespace game
