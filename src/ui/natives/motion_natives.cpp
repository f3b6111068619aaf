// Animators, tweens and sounds for scripts.
#include <algorithm>

#include "engine/base/error.h"
#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene.h"
#include "records/match3/elements.h"
#include "records/match3/script_kinds_enums.h"
#include "script/nodes/animation_event_listener.h"
#include "ui/natives/scene_natives.h"
#include "ui/sound/sound.h"

namespace game {
namespace {

constexpr float LONGEST_TRANSITION = 3;  // seconds until the awaited state plays
// Sounds that scripts start through SoundPlayOnce play at this one point, wherever the script's
// object is.
constexpr Vec3 SOUND_POSITION{1, 1, 1};

// Returns null for an object without an animator; callers choose whether that fails or does
// nothing.
Animator* AnimatorOf(Object& agent) {
  return SceneObjectOf(agent).Get<Animator>();
}

// Script_AnimPlay fires the trigger and waits for the state with the tag: for its end (1), for its being left (-1), or
// not at all (0).
Wait<> Script_AnimPlay(Object* agent, std::string trigger, std::string layer_name, std::string tag, float limit,
                       bool skip_prev_anim) {
  const Ref<Animator> animator(agent ? AnimatorOf(*agent) : nullptr);
  if (!animator) co_await Fail{};
  // A layer name with an index below 0 falls back to layer 0.
  const int layer = std::max(animator->LayerIndex(layer_name), 0);
  const NameHash awaited = tag.empty() ? trigger : tag;
  // Serves three loops: the first lets an earlier run of the same state end, so that it isn't
  // taken for the new one, the second waits for the new run to start and the third for it to be
  // over.
  const auto is_playing = [&] { return animator->CurrentTag(layer) == awaited; };

  while (animator && !skip_prev_anim && is_playing()) co_await NextTick{};
  if (!animator) co_await Fail{};
  // An animator without this parameter ends the call as a success, with no trigger fired.
  if (!animator->HasParameter(trigger)) co_return;
  animator->SetTrigger(trigger);
  if (limit == 0) co_return;
  co_await NextTick{};

  // Counts game clock time; a state that hasn't begun after more than 3 seconds makes the wait
  // fail, so a wrong tag can't hold the script for good.
  for (float waited = 0; animator && !is_playing(); waited += Scenes::Get().clock.delta) {
    if (waited > LONGEST_TRANSITION) co_await Fail{};
    co_await NextTick{};
  }
  while (animator && is_playing() && (limit == -1 || animator->NormalizedTime(layer) <= limit)) co_await NextTick{};
  // With limit 0.5 the loop above ends when NormalizedTime passes 0.5, with -1 when the state is
  // left. Leaving the state early ends it too, as a success; losing the animator is a failure.
  if (!animator) co_await Fail{};
}

// Script_AnimWaitEvent fails for a target that can't raise the event, and for one that goes before it has.
Wait<> Script_AnimWaitEvent(Object& target, std::string event_name) {
  const Ref<AnimationEventListner> anim = SceneObjectOf(target).Get<AnimationEventListner>();
  if (!anim) co_await Fail{};
  // Once caught, the event stays caught, even if others follow before the next tick.
  bool caught_event = false;
  const Subscription listening =
      anim->on_event.Subscribe([&](const std::string& name) { caught_event = caught_event || name == event_name; });
  while (!caught_event) {
    if (!anim) co_await Fail{};
    co_await NextTick{};
  }
}

bool Script_AnimIsTag(Object& agent, std::string tag, std::string layer) {
  const Animator* animator = AnimatorOf(agent);
  return animator && animator->CurrentTag(std::max(animator->LayerIndex(layer), 0)) == tag;
}
// Accepts a null agent, which the other setters don't, and does nothing without an animator.
void Script_AnimSetTrigger(Object* agent, std::string trigger) {
  if (Animator* animator = agent ? AnimatorOf(*agent) : nullptr) animator->SetTrigger(trigger);
}
void Script_AnimCancel(Object& agent) {
  Script_AnimSetTrigger(&agent, "cancel");
}
void Script_AnimResetTrigger(Object& agent, std::string trigger) {
  if (Animator* animator = AnimatorOf(agent)) animator->ResetTrigger(trigger);
}
void Script_AnimSetFloat(Object& agent, std::string name, float val) {
  if (Animator* animator = AnimatorOf(agent)) animator->SetFloat(name, val);
}
void Script_AnimSetInteger(Object& agent, std::string name, std::int32_t val) {
  if (Animator* animator = AnimatorOf(agent)) animator->SetInteger(name, val);
}
// A parameter the animator lacks is passed over here, whereas SetFloat and SetInteger get the name
// unchecked.
void Script_AnimSetBool(Object& agent, std::string name, bool val) {
  Animator* animator = AnimatorOf(agent);
  if (animator && animator->HasParameter(name)) animator->SetBool(name, val);
}

// Waits on the tween's id, so it ends when the tween is no longer active, whether it arrived or
// was stopped.
Wait<> Script_TweenMove(Object& agent, Vec3 dest, float time, bool local, TweenFuncType ease_func) {
  const TweenOptions options{.easing = EasingOf(int(ease_func))};
  SceneObject& moved = SceneObjectOf(agent);
  Tweens& tweens = Tweens::Get();
  const int tween = local ? tweens.MoveLocalTo(moved, dest, time, options) : tweens.MoveTo(moved, dest, time, options);
  while (tweens.IsActive(tween)) co_await NextTick{};
}
Wait<> Script_TweenScale(Object& agent, Vec3 scale, float time, TweenFuncType ease_func) {
  Tweens& tweens = Tweens::Get();
  const int tween = tweens.ScaleTo(SceneObjectOf(agent), scale, time, {.easing = EasingOf(int(ease_func))});
  while (tweens.IsActive(tween)) co_await NextTick{};
}

void Script_SoundPlayOnce(std::string prefab) {
  Sound::PlayOnceAt(prefab, SOUND_POSITION);
}
// An empty list gives an empty string, and no index is drawn. For three clips Range(0, 3) has to
// yield 0, 1 or 2, so its upper bound must stay exclusive.
std::string Script_SoundRandomClip(std::vector<std::string> clips) {
  return clips.empty() ? "" : clips[std::size_t(Random::Shared().Range(0, int(clips.size())))];
}
// Each entry is a set of sounds, and one of them is drawn at random. With three entries, index 3
// or more plays nothing, while -1 is an error.
void Script_SoundRandomPlayOnceByArrayIndex(std::vector<const M3ConfSounds*> clips, std::int32_t index) {
  if (index < 0) throw Error("No sounds at " + std::to_string(index));
  if (std::size_t(index) >= clips.size()) return;
  const std::string clip = Script_SoundRandomClip(native::Required(clips[std::size_t(index)]).sounds);
  if (!clip.empty()) Script_SoundPlayOnce(clip);
}

}  // namespace

// Values after the names are defaults for the last parameters: AnimPlay with just agent and
// trigger plays on Base Layer, waits for a tag equal to the trigger and returns after one play.
const NativeList& MotionNatives() {
  static const NativeList natives{
      Fn("AnimPlay", Script_AnimPlay, {"agent:Component", "trigger", "layer", "tag", "limit", "skip_prev_anim"},
         "Base Layer", "", 1, false),
      Fn("AnimIsTag", Script_AnimIsTag, {"agent:Component", "tag", "layer"}, "", "Base Layer"),
      Fn("AnimCancel", Script_AnimCancel, {"agent:Component"}),
      Fn("AnimSetTrigger", Script_AnimSetTrigger, {"agent:Component", "trigger"}),
      Fn("AnimResetTrigger", Script_AnimResetTrigger, {"agent:Component", "trigger"}),
      Fn("AnimSetFloat", Script_AnimSetFloat, {"agent:Component", "name", "val"}),
      Fn("AnimSetInteger", Script_AnimSetInteger, {"agent:Component", "name", "val"}),
      Fn("AnimSetBool", Script_AnimSetBool, {"agent:Component", "name", "val"}),
      Fn("AnimWaitEvent", Script_AnimWaitEvent, {"target:Component", "event_name"}),
      Fn("TweenMove", Script_TweenMove, {"agent:Component", "dest", "time", "local", "ease_func"}, true,
         TweenFuncType::Linear),
      Fn("TweenScale", Script_TweenScale, {"agent:Component", "scale", "time", "ease_func"}, TweenFuncType::Linear),
      Fn("SoundPlayOnce", Script_SoundPlayOnce, {"prefab"}),
      Fn("SoundRandomPlayOnceByArrayIndex", Script_SoundRandomPlayOnceByArrayIndex, {"clips", "index"}),
      Fn("SoundRandomClip", Script_SoundRandomClip, {"clips"}),
  };
  return natives;
}

}  // namespace game
