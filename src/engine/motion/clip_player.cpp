/*
 * Moves the playing clips on by the frame's time and writes their weighted mix into one pose.
 * Play, CrossFade and Blend only set times, weights and fades; Animate then moves each playing
 * state, calls Sample, halts what has run out and, once nothing plays, starts the next name in the
 * queue. A state's places tie its clip's tracks to the slots of the pose that all states share.
 */
#include "engine/motion/clip_player.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/scene.h"

namespace engine {

// The copy gets states of its own, all halted, and an empty queue. Their places stay right because
// the pose is copied too.
ClipPlayer::ClipPlayer(const ClipPlayer& other)
    : Component(other),
      plays_automatically(other.plays_automatically),
      default_clip_(other.default_clip_),
      pose_(other.pose_) {
  for (const auto& state : other.states_) {
    states_.push_back(std::make_unique<ClipState>(*state));
    Halt(*states_.back());
  }
}

// The clip must not be null. The returned reference survives later additions, since the vector
// holds pointers to the states.
ClipState& ClipPlayer::AddClip(std::shared_ptr<const AnimationClip> clip, std::string name) {
  if (ClipState* known = Find(name)) return *known;
  ClipState& state = *states_.emplace_back(std::make_unique<ClipState>());
  state.name = std::move(name);
  state.loops = clip->loops;
  for (const auto& track : clip->tracks) state.places.push_back(pose_.Add(track.target));
  state.clip = std::move(clip);
  return state;
}

void ClipPlayer::SetDefaultClip(std::string path) {
  default_clip_ = std::move(path);
  if (auto clip = AnimationClip::Load(default_clip_)) AddClip(std::move(clip), default_clip_);
}

ClipState* ClipPlayer::Find(std::string_view name) const {
  for (const auto& state : states_)
    if (state->name == name) return state.get();
  return nullptr;
}

void ClipPlayer::OnEnabled() {
  if (plays_automatically && !IsPlaying()) Play();
}

void ClipPlayer::Play() {
  if (!states_.empty()) Play(states_.front()->name);
}

bool ClipPlayer::Play(std::string_view name) {
  ClipState* state = Find(name);
  if (!state) return false;
  queue_.clear();
  for (const auto& other : states_)
    if (other.get() != state) Halt(*other);
  Begin(*state, 1, 0);
  return true;
}

void ClipPlayer::Queue(std::string_view name, QueueMode mode) {
  if (!Find(name)) return;
  if (mode == QueueMode::AfterOthers && IsPlaying())
    queue_.emplace_back(name);
  else
    Play(name);
}

void ClipPlayer::CrossFade(std::string_view name, float seconds) {
  ClipState* state = Find(name);
  if (!state) return;
  queue_.clear();
  for (const auto& other : states_) {
    if (other.get() == state || !other->plays) continue;
    Begin(*other, 0, seconds);
    // Begin clears this mark, so it has to be set afterwards.
    other->stops_after_fade = true;
  }
  Begin(*state, 1, seconds);
}

void ClipPlayer::Blend(std::string_view name, float weight, float seconds) {
  if (ClipState* state = Find(name)) Begin(*state, weight, seconds);
}

void ClipPlayer::Begin(ClipState& state, float weight, float fade) {
  // A state that plays already goes on from where it is, and at speed 0 the time belongs to
  // whoever writes it. The -1 lies before the start, so that an event at 0 falls within the first
  // stretch.
  if (!state.plays && state.speed != 0) {
    state.time = 0;
    state.passed = -1;
  }
  state.plays = true;
  state.stops_after_fade = false;
  state.target_weight = weight;
  state.fade_left = fade;
  if (fade <= 0) state.weight = weight;
}

void ClipPlayer::Halt(ClipState& state) {
  state.plays = false;
  state.weight = 0;
  state.time = 0;
}

void ClipPlayer::Stop() {
  queue_.clear();
  for (const auto& state : states_) Halt(*state);
}

void ClipPlayer::Stop(std::string_view name) {
  if (ClipState* state = Find(name)) Halt(*state);
}

bool ClipPlayer::IsPlaying() const {
  return std::any_of(states_.begin(), states_.end(), [](const auto& state) { return state->plays; });
}

bool ClipPlayer::IsPlaying(std::string_view name) const {
  const ClipState* state = Find(name);
  return state && state->plays;
}

void ClipPlayer::Animate() {
  if (!IsPlaying()) return;
  const float delta = Scenes::Get().clock.delta;
  for (const auto& state : states_)
    if (state->plays) Move(*state, delta);
  // The pose is written before anything halts: Sample passes over halted states, and a clip's last
  // moment would be lost.
  Sample();
  for (const auto& state : states_) {
    const bool over = !state->loops && state->speed != 0 && state->time >= state->clip->length;
    if (state->plays && (over || (state->stops_after_fade && state->fade_left <= 0))) Halt(*state);
  }
  if (IsPlaying() || queue_.empty()) return;
  // Play empties queue_ and takes the name as a view, so the names wait in a local list meanwhile.
  auto queue = std::exchange(queue_, {});
  Play(queue.front());
  queue.erase(queue.begin());
  queue_ = std::move(queue);
}

void ClipPlayer::Move(ClipState& state, float delta) {
  if (state.fade_left > 0) {
    // Taking a share of what is left makes the fade even: from 0 to 1 in 0.3 s at 0.1 s a frame,
    // the shares 1/3, 1/2 and 1 give 0.33, 0.67 and 1.
    const float step = std::min(delta / state.fade_left, 1.0f);
    state.weight += (state.target_weight - state.weight) * step;
    state.fade_left -= delta;
  }
  if (state.speed == 0) return;
  const float length = state.clip->length;
  const float to = state.time + delta * state.speed;
  const auto send = [&](const AnimationClip::Event& event) { QueueAnimationEvent(Owner(), state.clip, event.name); };
  state.clip->EventsBetween(state.passed, to, send);
  state.time = state.passed = to;
  if (!state.loops || length <= 0 || to < length) return;
  // With a length of 2, a move from 1.9 to 2.2 has sent the events up to the end; time becomes 0.2
  // and the new round sends its own from the start.
  state.time = state.passed = std::fmod(to, length);
  state.clip->EventsBetween(-1, state.time, send);
}

// Each value is the average of the states that lead it, by their weights.
void ClipPlayer::Sample() {
  if (!pose_.IsBound()) pose_.Bind(Owner(), Owner().Name());
  // All players share these to keep the memory, so Sample must not run on two threads at once. Old
  // values remain in them until a weight above 0 marks a place as written.
  static std::vector<AnimationValue> values;
  static std::vector<float> weights;
  values.resize(static_cast<std::size_t>(pose_.Count()));
  weights.assign(values.size(), 0);
  for (const auto& state : states_) {
    if (!state->plays || state->weight <= 0) continue;
    for (std::size_t track = 0; track < state->places.size(); ++track) {
      const int place = state->places[track];
      AnimationValue& value = values[static_cast<std::size_t>(place)];
      float& weight = weights[static_cast<std::size_t>(place)];
      const AnimationValue led = state->clip->tracks[track].At(state->time);
      weight += state->weight;
      // The first state is taken whole. Weights of 1, 1 and 2 then mix in with shares 1/2 and 2/4,
      // which leaves 1/4, 1/4 and 1/2.
      value = weight == state->weight ? led : pose_.Mix(place, value, led, state->weight / weight);
    }
  }
  for (std::size_t i = 0; i < values.size(); ++i)
    if (weights[i] > 0) pose_.Write(static_cast<int>(i), values[i]);
}

}  // namespace engine
