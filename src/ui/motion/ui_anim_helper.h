// UIAnimHelper plays animator states on a window or widget and waits for them, one playback at a time. While it waits
// for a clip that blocks the interface, windows take no input.
//
// Waits end when a state is left, so every state that is played here needs one that follows it.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/motion/animator.h"
#include "engine/scene/component.h"
#include "script/runtime/task_manager.h"

namespace game {

class UIAnimHelper final : public Component {
 public:
  using Action = std::function<void()>;

  // Clip is a state to play, or else a routine to run, or else a step made before.
  struct Clip {
    Clip() = default;
    Clip(NameHash state) : state_hash(state) {}
    Clip(RunnableNode step) : explicit_script(std::move(step)) {}

    std::function<Task<void>()> routine;
    NameHash state_hash{0u};     // 0: none
    std::string child_animator;  // by name below the helper; empty: its own
    bool blocks_ui = true;
    Action prepare_action;      // just before it starts
    bool returns_tint = false;  // the tint goes back to the window below, just before it starts
    RunnableNode explicit_script;
    bool fire_and_forget = false;  // nothing waits for it
    std::string ends_with_event;   // or else it ends when the state is left
  };

  // Playback is one clip or several. Copies share the sequence.
  struct Playback {
    Playback() = default;
    Playback(NameHash state) : single_clip(state) {}
    Playback(Clip clip) : single_clip(std::move(clip)) {}
    Playback(RunnableNode step) : single_clip(std::move(step)) {}
    static Playback Seq(std::vector<Clip> clips);

    int ClipsCount() const { return sequence ? int(sequence->size()) : 1; }
    const Clip& ClipAt(int index) const { return sequence ? sequence->at(std::size_t(index)) : single_clip; }
    void ReplaceClipAt(int index, Clip clip);

    Clip single_clip;
    std::shared_ptr<std::vector<Clip>> sequence;
  };

  // `Play` stops what plays now. Without the states that it needs nothing is played, and the action follows at once.
  void Play(const Playback& playback) { PlayThenDo(playback, nullptr); }
  void PlayThenDo(const Playback& playback, Action action);
  // SchedulePlayback plays after what plays now.
  void SchedulePlayback(const Playback& playback, Action on_complete = nullptr);

  bool IsPlaying(const Playback& playback) const;
  bool IsPlayingClip(const Clip& clip) const;
  bool IsPlayingAnything() const { return tasks.IsBusy(); }
  bool IsBusy() const { return tasks.IsBusy(); }
  bool HasRequiredStates(const Playback& playback) const;
  Animator* GetAnimator(const Clip& clip) const;
  void ResetOpenTriggersEverywhere();

  Ref<Animator> animator;
  float INPUT_BLOCK_TIMEOUT_SEC = 2;  // no clip keeps the input longer
  bool input_blocked = false;
  float combined_input_block_time = 0;
  bool block_input = true;
  bool plays_no_more = false;  // the window closes: whatever played now would cut that short

  void OnCreated() override;
  void OnDisabled() override { ReenableInput(); }  // nobody would, while it is hidden
  void OnDestroyed() override { tasks.Stop(); }
  void Update() override;

 private:
  NodePtr ClipToScript(const Clip& clip);
  NodePtr WaitForClip(const Clip& clip);
  NodePtr BlockInputWhile(NodePtr wait);
  void DisableInput();
  void ReenableInput();

  ScriptTaskManager tasks{true};
};

}  // namespace game
