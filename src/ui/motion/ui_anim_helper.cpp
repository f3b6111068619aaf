#include "ui/motion/ui_anim_helper.h"

#include "common/object_tree.h"
#include "engine/scene/scene.h"
#include "script/nodes/flow_nodes.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {
namespace {

using namespace SysScript;

// SharedStep runs a step that somebody else made, and may keep.
class SharedStep final : public BehaviorTreeNode {
 public:
  explicit SharedStep(RunnableNode step) : step(std::move(step)) {}
  void init() override {}
  BHS execute() override { return step->run(); }
  void deinit() override {
    if (step->currStatus == BHS::RUNNING) step->stop();
  }
  void defer() override { step->LeaveBlock(); }

 private:
  RunnableNode step;
};

// StepsOf gives what a playback does beside playing states: rewards fly, and the next window opens.
std::vector<UIAnimHelper::Clip> StepsOf(const UIAnimHelper::Playback& playback) {
  std::vector<UIAnimHelper::Clip> steps;
  for (int i = 0; i < playback.ClipsCount(); ++i) {
    UIAnimHelper::Clip step = playback.ClipAt(i);
    if (!step.explicit_script && !step.routine) {
      if (!step.prepare_action) continue;
      step.explicit_script = MakeNode<builtin::nop>();
    }
    step.state_hash = NameHash(0u);
    steps.push_back(std::move(step));
  }
  return steps;
}

}  // namespace

UIAnimHelper::Playback UIAnimHelper::Playback::Seq(std::vector<Clip> clips) {
  Playback playback;
  playback.sequence = std::make_shared<std::vector<Clip>>(std::move(clips));
  return playback;
}

void UIAnimHelper::Playback::ReplaceClipAt(int index, Clip clip) {
  (sequence ? sequence->at(static_cast<std::size_t>(index)) : single_clip) = std::move(clip);
}

void UIAnimHelper::OnCreated() {
  animator = Owner().Get<Animator>();
  ResetOpenTriggersEverywhere();
}

void UIAnimHelper::Update() {
  tasks.Tick();
  if (input_blocked) combined_input_block_time += Scenes::Get().clock.delta;
}

void UIAnimHelper::PlayThenDo(const Playback& playback, Action action) {
  if (plays_no_more) {
    if (action) action();
    return;
  }
  if (!HasRequiredStates(playback)) {
    std::vector<Clip> steps = IsGone() ? std::vector<Clip>() : StepsOf(playback);
    if (!steps.empty()) return PlayThenDo(Playback::Seq(std::move(steps)), std::move(action));
    if (action) action();
    return;
  }
  tasks.Stop();
  if (IsGone()) {  // with the window that has just been closed by it
    if (action) action();
    return;
  }
  SchedulePlayback(playback, std::move(action));
  tasks.Tick();
}

void UIAnimHelper::SchedulePlayback(const Playback& playback, Action on_complete) {
  auto steps = Script::Seq(MakeNode<DelegateGuard>(nullptr, std::move(on_complete)));
  for (int i = 0; i < playback.ClipsCount(); ++i) {
    const Clip& clip = playback.ClipAt(i);
    if (clip.prepare_action) steps->addChild(MakeNode<DelegateExecOnce>(clip.prepare_action));
    if (clip.returns_tint) steps->addChild(MakeNode<DelegateExecOnce>(UI::RollbackBackgroundTint));
    steps->addChild(ClipToScript(clip));
  }
  tasks.Add(std::move(steps));
}

NodePtr UIAnimHelper::ClipToScript(const Clip& clip) {
  if (clip.explicit_script) return MakeNode<SharedStep>(clip.explicit_script);
  if (clip.routine) return MakeNode<PerformCoroutineTask>(clip.routine, this);
  auto steps = Script::Seq(MakeNode<DelegateExecOnce>([this, clip] { GetAnimator(clip)->Play(clip.state_hash); }));
  if (!clip.fire_and_forget) steps->addChild(clip.blocks_ui ? BlockInputWhile(WaitForClip(clip)) : WaitForClip(clip));
  return steps;
}

NodePtr UIAnimHelper::WaitForClip(const Clip& clip) {
  const auto is_playing = [this, clip] { return IsPlayingClip(clip); };
  auto steps = Script::Seq();
  if (clip.state_hash != NameHash(0u)) steps->addChild(MakeNode<DelegateWaitUntil>(is_playing));
  if (clip.ends_with_event.empty())
    steps->addChild(MakeNode<DelegateWaitWhile>(is_playing));
  else
    steps->addChild(MakeNode<DelegateWaitAnimEvent>(*GetAnimator(clip), clip.ends_with_event));
  return steps;
}

// The input comes back when the wait ends or has lasted too long, whichever is first.
NodePtr UIAnimHelper::BlockInputWhile(NodePtr wait) {
  auto blocked =
      Script::Seq(MakeNode<DelegateGuard>([this] { DisableInput(); }, [this] { ReenableInput(); }),
                  MakeNode<DelegateWaitUntil>([this] { return combined_input_block_time > INPUT_BLOCK_TIMEOUT_SEC; }));
  auto forever = MakeNode<DelegateWaitWhile>([] { return true; });
  return Script::Paral(std::move(wait), Script::Seq(std::move(blocked), std::move(forever)));
}

void UIAnimHelper::DisableInput() {
  if (!block_input || !Owner().IsActive()) return;
  UI::InAnimation(true);
  input_blocked = true;
}

void UIAnimHelper::ReenableInput() {
  if (!input_blocked) return;
  UI::InAnimation(false);
  input_blocked = false;
  combined_input_block_time = 0;
}

bool UIAnimHelper::HasRequiredStates(const Playback& playback) const {
  if (IsGone()) return false;
  for (int i = 0; i < playback.ClipsCount(); ++i) {
    const Clip& clip = playback.ClipAt(i);
    if (clip.state_hash == NameHash(0u)) continue;
    const Animator* on = GetAnimator(clip);
    if (!on || !on->HasState(clip.state_hash)) return false;
  }
  return true;
}

bool UIAnimHelper::IsPlaying(const Playback& playback) const {
  for (int i = 0; i < playback.ClipsCount(); ++i)
    if (IsPlayingClip(playback.ClipAt(i))) return true;
  return false;
}

bool UIAnimHelper::IsPlayingClip(const Clip& clip) const {
  const Animator* on = GetAnimator(clip);
  return on && on->IsIn(clip.state_hash);
}

Animator* UIAnimHelper::GetAnimator(const Clip& clip) const {
  return clip.child_animator.empty() ? animator.Get() : &Place(Owner())[clip.child_animator].As<Animator>();
}

void UIAnimHelper::ResetOpenTriggersEverywhere() {
  for (Animator* each : GetComponentsRecursive<Animator>(Owner())) each->ResetTrigger("open");
}

}  // namespace game
