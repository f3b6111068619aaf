/*
 * Poses a character from the nodes of a cutscene's timeline and fades it to an idle clip when they
 * end. For each sample, PrepareForSample clears the two states, Play takes the nodes in turn, the
 * newer as current and the one before as previous, and Sample applies the pose. If no node was
 * played, Sample hands over to Idle, and from then on Update moves time forward itself. Node
 * positions are in frames, 30 to the second, while clip times are in seconds.
 */
#include "world/characters/animation_player.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "assets/assets.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"
#include "world/cutscenes/model/cutscene_nodes.h"

namespace game {
namespace {

constexpr float CLIP_FRAMES_PER_SECOND = 30;

// Runs up to the length and back again: with a length of 2, an elapsed time of 3 lies 3 into the
// period of 4 and gives 2 - 1 = 1. The clamp catches rounding at the ends of the period.
float PingPongTime(float elapsed, float length) {
  const float period = 2 * length;
  const float within = std::clamp(elapsed - period * std::floor(elapsed / period), 0.0f, period);
  return length - std::abs(within - length);
}

// TimeInClip returns where in its clip a node stands, so many seconds after its start.
float TimeInClip(const CutsceneTimelineAnimation& node, float local, float length) {
  const float elapsed = std::abs(node.speed) * std::min(local, node.finish / CLIP_FRAMES_PER_SECOND);
  float time = 0;
  switch (node.mode) {
    case CutsceneWrapMode::ONCE: time = std::min(elapsed, length); break;
    case CutsceneWrapMode::LOOP: time = std::fmod(elapsed, length); break;
    case CutsceneWrapMode::PINGPONG: time = PingPongTime(elapsed, length); break;
    // The whole clip is stretched over the node's duration, so only the sign of the speed matters
    // here. A node without duration shows the end of the clip.
    case CutsceneWrapMode::SCALE: {
      const auto duration = float(node.duration_in_seconds());
      time = length * (duration > 0 ? Clamp01(local / duration) : 1);
      break;
    }
  }
  return node.speed < 0 ? length - time : time;
}

}  // namespace

std::shared_ptr<const AnimationClip> RequestClip(const std::string& path) {
  auto clip = Assets::LoadRawAsset<AnimationClip>(path);
  if (!clip) ReportOnce(LogKind::Warning, "The clip " + path + " is missing: who should play it stands still");
  return clip;
}

// When the clip cannot be loaded the player simply gets no state of that name, so callers have to
// look the state up before they use it.
void EnsureClip(ClipPlayer& player, const std::string& path) {
  if (path.empty() || player.Find(path)) return;
  if (auto clip = RequestClip(path)) player.AddClip(std::move(clip), path);
}

AnimationPlayer::AnimationClipState AnimationPlayer::AnimationClipState::FromClip(Clip clip) {
  return {.is_null = false,
          .clip = clip,
          .clip_name = clip->name,
          .length = clip->length,
          .finish = clip->length * CLIP_FRAMES_PER_SECOND,
          .blend_in = CutsceneTimelineAnimation::DefaultBlendIn(),
          .blend_out = CutsceneTimelineAnimation::DefaultBlendOut()};
}

void AnimationPlayer::AnimationClipState::Follow(const CutsceneTimelineAnimation& node, float at) {
  const float cut = (node.offset_from_begin + node.offset_from_end) / CLIP_FRAMES_PER_SECOND;
  is_null = false;
  clip = node.clip;
  clip_name = node.clip_name;
  // Offsets trim the clip at both ends: 2 seconds with 15 frames off each leave 1 second,
  // beginning at 0.5. At least one frame remains, which keeps the length above zero for the
  // divisions in TimeInClip.
  length = std::max(1 / CLIP_FRAMES_PER_SECOND, node.clip->length - cut);
  time = TimeInClip(node, at - node.start / CLIP_FRAMES_PER_SECOND, length);
  start = node.start;
  finish = node.finish;
  blend_in = node.blend_in;
  blend_out = node.blend_out;
  clip_state = nullptr;
  mode = node.mode;
  offset = node.offset_from_begin / CLIP_FRAMES_PER_SECOND;
}

void AnimationPlayer::Initialize() {
  simple_animation = &Owner().GetOrAdd<ClipPlayer>();
  simple_animation->plays_automatically = false;
}

void AnimationPlayer::AddClip(Clip clip, const std::string& name) {
  if (!simple_animation) Initialize();
  simple_animation->AddClip(std::move(clip), name).speed = 0;  // it waits for its node
}

void AnimationPlayer::AddIdle(const std::string& path) {
  if (path.empty()) return;
  Initialize();
  EnsureClip(*simple_animation, path);
  if (const ClipState* state = GetState(path)) idle = AnimationClipState::FromClip(state->clip);
}

void AnimationPlayer::Restart() {
  current = previous = {};
  SetEnabled(true);
  Idle();
}

void AnimationPlayer::PrepareForSample(bool force) {
  // While the player is idling, both states are kept, because a fade may still be running on them;
  // force drops them all the same.
  if (!update || force) current.is_null = previous.is_null = true;
}

void AnimationPlayer::Play(const CutsceneTimelineAnimation& node, float time) {
  if (!node.clip) return;
  if (time < 0) time = float(Scenes::Get().clock.time);
  // The swap comes before Follow, which overwrites current; SetupBlend then needs the new start
  // and curves, and PlayAnimation needs the finished blend.
  if (!current.is_null) std::swap(current, previous);
  current.Follow(node, time);
  SetupBlend(time);
  current.clip_state = PlayAnimation(current);
  update = false;
}

void AnimationPlayer::Sample() {
  if (update) return;
  if (!current.is_null) return simple_animation->Sample();
  // PrepareForSample only set the flag, so the last clip is still stored here. Clearing the flag
  // brings it back as the pose from which Idle fades.
  current.is_null = !current.clip;
  Idle();
}

void AnimationPlayer::Idle() {
  update = true;
  // A looping clip just goes on, and without an idle clip the last state stays.
  if ((current.clip && current.clip->loops) || idle.is_null) return;
  previous = std::exchange(current, idle);
  // Idle is placed on the timeline so that it overlaps the end of the last clip by the fade time;
  // SetupBlend then derives just that length.
  current.start = previous.finish - TO_IDLE_BLEND_TIME * CLIP_FRAMES_PER_SECOND;
  current.finish = current.start + idle.length * CLIP_FRAMES_PER_SECOND;
  to_idle_time = 0;
}

void AnimationPlayer::StandAfter(const CutsceneTimelineAnimation& last) {
  if (!last.clip) return Idle();
  AddClip(last.clip, last.clip_name);
  // Following the node at its finish gives the pose in which it ends, without playing it; Idle
  // fades from there.
  current.Follow(last, last.finish / CLIP_FRAMES_PER_SECOND);
  previous.is_null = true;
  Idle();
}

// The blend lasts as long as the two clips overlap on the timeline.
void AnimationPlayer::SetupBlend(float time) {
  if (previous.is_null) return blend.playing_clip_name.clear();
  blend.playing_clip_name = previous.clip_name;
  blend.playing_clip_state = previous.clip_state;
  blend.blend_in = current.blend_in;
  blend.blend_out = previous.blend_out;
  // If the previous clip ends at frame 60 and this one starts at 45, the blend lasts 0.5 seconds.
  blend.blend_length = (previous.finish - current.start) / CLIP_FRAMES_PER_SECOND;
  blend.new_clip_start = current.start / CLIP_FRAMES_PER_SECOND;
  blend.current_time = time;
}

float AnimationPlayer::GetWeight(float time, float start, const Curve& curve, double length) {
  const auto& keys = curve.Keys();
  // Clips that merely touch, or have a gap between them, give a length of zero or less: the new
  // clip then counts in full. Otherwise the curve is read in proportion, so 0.25 seconds into a
  // blend of 0.5 is the middle of its keys.
  if (length < 0.001 || keys.size() < 2) return 1;
  return curve.At((keys.back().time - keys.front().time) * std::abs(time - start) / float(length));
}

ClipState* AnimationPlayer::PlayAnimation(const AnimationClipState& state) {
  // One state holds only one time, so a clip that blends into itself needs a second state under
  // another name.
  const bool into_itself = blend.IsValid() && blend.playing_clip_name == state.clip_name;
  ClipState* played = into_itself ? GetState(state.clip_name + "(Blend)") : GetState(state.clip_name);
  if (!played) return nullptr;
  played->time = state.offset + state.time;
  // The time is set by hand for each sample, so the state must not advance on its own.
  played->speed = 0;
  if (!blend.IsValid()) {
    Play(played->name);
    return played;
  }
  const auto weight = [this](const Curve& curve) {
    return GetWeight(blend.current_time, blend.new_clip_start, curve, blend.blend_length);
  };
  if (blend.playing_clip_state) blend.playing_clip_state->weight = weight(blend.blend_out);
  Blend(played->name, weight(blend.blend_in), 0);
  return played;
}

void AnimationPlayer::Update() {
  if (!update || current.is_null) return;
  if (previous.is_null)
    PlayIdle();
  else
    BlendToIdle();
  simple_animation->Sample();
}

void AnimationPlayer::PlayIdle() {
  const bool goes_on = current.mode == CutsceneWrapMode::LOOP || current.clip->loops;
  // A clip that does not loop keeps its time and holds its pose.
  if (goes_on && current.length > 0) current.time = std::fmod(current.time + Scenes::Get().clock.delta, current.length);
  blend.playing_clip_name.clear();
  PlayAnimation(current);
}

// The fade has a clock of its own: the time within the last clip says nothing of where on the timeline that ended.
void AnimationPlayer::BlendToIdle() {
  const float delta = Scenes::Get().clock.delta;
  previous.time += delta;
  to_idle_time += delta;
  blend.playing_clip_name.clear();
  // The previous clip is played first, with the blend cleared, so that SetupBlend finds its state
  // and the next call can lower its weight.
  previous.clip_state = PlayAnimation(previous);
  SetupBlend(current.start / CLIP_FRAMES_PER_SECOND + to_idle_time);
  current.clip_state = PlayAnimation(current);
  const bool has_faded = !previous.clip_state || previous.clip_state->weight <= 0;
  // Once previous is dropped, the next Update goes to PlayIdle. A previous clip without a state
  // has nothing to fade and ends this at once.
  if (has_faded || to_idle_time >= TO_IDLE_BLEND_TIME) previous.is_null = true;
}

}  // namespace game
