/*
 * Runs the layered state machine of an animated object and writes the resulting values through its
 * Pose. Each step first takes what Play asked for or the transitions whose conditions are met,
 * then moves each layer's time on and queues the events passed, and finally mixes the layers in
 * WritePose. Animate does this once a frame and leaves its events in the queue; Advance may run
 * through many states in one call and sends its own events before it returns. Play, SetTrigger and
 * SetParameter only note something for the next step.
 */
#include "engine/motion/animator.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "engine/base/log.h"
#include "engine/motion/animator_states.h"
#include "engine/scene/scene.h"

namespace engine {
namespace {

// States that lead to one another without using up time would otherwise keep RunThrough going for
// ever.
constexpr int LONGEST_CHAIN = 1000;  // of states that one Advance runs through

}  // namespace

struct Animator::Layer {
  int state = 0;
  float time = 0;     // seconds in the state
  // It starts below 0 because EventsBetween leaves out its lower bound; from 0, an event at time 0
  // would be lost.
  float passed = -1;  // events up to here were sent
  float weight = 1;
  int next = -1;  // what Play asked for
  float next_time = 0;
  bool moves = true;  // the state's values still change
};

Animator::Animator() = default;
Animator::Animator(const Animator& other) = default;
Animator::~Animator() = default;

void Animator::SetSource(Data source) {
  source_ = std::move(source);
  states_ = AnimatorStates::Of(source_);
  pose_ = states_ ? states_->pose : Pose();
  blend_from_.clear();
  Restart();
}

// Puts each layer into its first state and each parameter back to its first value. Without states
// there are no layers, and the getters rely on that: LayerCount is 0 and StateOn gives null.
void Animator::Restart() {
  layers_.clear();
  parameters_.clear();
  blend_left_ = 0;
  pose_changed_ = true;
  if (!states_) return;
  for (const auto& layer : states_->layers) {
    layers_.emplace_back();
    layers_.back().state = layer.first;
    layers_.back().weight = layer.weight;
  }
  for (const auto& parameter : states_->parameters) parameters_.push_back({parameter.first});
}

void Animator::Rebind() {
  Restart();
  if (!pose_.IsBound()) return;
  // Puts the authored values back while the slots are still bound. Slots with an object keep it
  // through the next Bind, which looks again only for the others.
  for (int i = 0; i < pose_.Count(); ++i) pose_.Write(i, pose_.Authored(i));
  pose_.Unbind();  // finds objects that have come since
}

// A copy starts anew, from the values that its template was authored with.
void Animator::Rebind(const CloneMap& map) {
  pose_.Rebind(map);
  Restart();
}

void Animator::OnEnabled() {
  pose_changed_ = true;
}

// An object that leaves the scene forgets what it was playing; what is set while it is away counts for its
// return.
void Animator::OnDisabled() {
  // Switching off just this component, with its object still active, keeps the state.
  if (!Owner().IsActive() && !keeps_state) Restart();
}

void Animator::Play(NameHash state, int layer, float normalized_time) {
  const int found = states_ ? states_->FindState(layer, state) : -1;
  if (found < 0) return;
  // Only notes the wish, which the next step carries out in Enter; a second Play on the layer
  // before then replaces the first.
  layers_[static_cast<std::size_t>(layer)].next = found;
  layers_[static_cast<std::size_t>(layer)].next_time = normalized_time;
}

bool Animator::HasState(NameHash state, int layer) const {
  return states_ && states_->FindState(layer, state) >= 0;
}

// Does not check the layer, unlike StateOn, so callers must pass one below LayerCount.
Animator::Layer& Animator::On(int layer) {
  return layers_[static_cast<std::size_t>(layer)];
}

const AnimatorState* Animator::StateOn(int layer) const {
  if (layer < 0 || layer >= LayerCount()) return nullptr;
  const auto& states = states_->layers[static_cast<std::size_t>(layer)].states;
  return &states[static_cast<std::size_t>(layers_[static_cast<std::size_t>(layer)].state)];
}

NameHash Animator::CurrentState(int layer) const {
  const AnimatorState* state = StateOn(layer);
  return state ? state->hash : NameHash();
}

NameHash Animator::CurrentTag(int layer) const {
  const AnimatorState* state = StateOn(layer);
  return state ? state->tag : NameHash();
}

float Animator::NormalizedTime(int layer) const {
  const AnimatorState* state = StateOn(layer);
  // Run does not wrap the time of a looping state, so this goes on growing from round to round.
  return state ? layers_[static_cast<std::size_t>(layer)].time / state->TimeUnit() : 0;
}

float Animator::CurrentLength(int layer) const {
  const AnimatorState* state = StateOn(layer);
  return state ? state->length : 0;
}

void Animator::SetTrigger(NameHash name) {
  const int parameter = states_ ? states_->FindParameter(name) : -1;
  // Stores a rising number instead of a flag, so that TakeTransition can tell which trigger was
  // set later; 0 means not set.
  if (parameter >= 0) parameters_[static_cast<std::size_t>(parameter)].set = ++last_trigger_;
}

void Animator::ResetTrigger(NameHash name) {
  const int parameter = states_ ? states_->FindParameter(name) : -1;
  if (parameter >= 0) parameters_[static_cast<std::size_t>(parameter)].set = 0;
}

void Animator::SetParameter(NameHash name, float value) {
  const int parameter = states_ ? states_->FindParameter(name) : -1;
  if (parameter >= 0) parameters_[static_cast<std::size_t>(parameter)].value = value;
}

float Animator::GetFloat(NameHash name) const {
  const int parameter = states_ ? states_->FindParameter(name) : -1;
  return parameter >= 0 ? parameters_[static_cast<std::size_t>(parameter)].value : 0;
}

bool Animator::HasParameter(NameHash name) const {
  return states_ && states_->FindParameter(name) >= 0;
}

int Animator::LayerCount() const {
  return static_cast<int>(layers_.size());
}

int Animator::LayerIndex(std::string_view name) const {
  for (int i = 0; i < LayerCount(); ++i)
    if (states_->layers[static_cast<std::size_t>(i)].name == name) return i;
  return -1;
}

float Animator::LayerWeight(int layer) const {
  return layer >= 0 && layer < LayerCount() ? layers_[static_cast<std::size_t>(layer)].weight : 0;
}

void Animator::SetLayerWeight(int layer, float weight) {
  if (layer < 0 || layer >= LayerCount() || On(layer).weight == weight) return;
  On(layer).weight = weight;
  pose_changed_ = true;
}

void Animator::Animate() {
  if (!states_) return;
  const float seconds = Scenes::Get().clock.delta * speed;
  for (int layer = 0; layer < LayerCount(); ++layer) RunFrame(layer, seconds);
  // Comes after the layers, so a blend begun in this step already moves: 0.2 seconds with a step
  // of 0.05 leaves 0.15, a share of 0.25.
  blend_left_ -= seconds;
  WritePose();
}

void Animator::Advance(float seconds) {
  if (!states_) return;
  // Remembers the length of the queue, so that only events queued by this call are sent at once
  // and earlier ones keep waiting.
  const std::size_t first_event = QueuedAnimationEvents();
  for (int layer = 0; layer < LayerCount(); ++layer) RunThrough(layer, seconds * speed);
  blend_left_ -= seconds * speed;
  WritePose();
  SendAnimationEvents(first_event);
}

// Code polls once a frame for the state that it asked for, so one that was entered stays until the next
// frame. It may only be passed through on the way to what was asked for later: "cancel", then "increment".
void Animator::RunFrame(int layer, float seconds) {
  Layer& now = On(layer);
  bool entered = now.next >= 0;
  if (entered)
    Enter(layer, now.next, now.next_time, 0);
  else
    for (int trigger = 0; TakeTransition(layer, trigger);) entered = true;
  // A state just entered does not move in this frame, but the events at its starting time still
  // have to be sent. The same holds when Run has ended one state and entered the next.
  if (entered || !Run(layer, seconds)) PassEvents(layer, now.time);
}

void Animator::RunThrough(int layer, float seconds) {
  Layer& now = On(layer);
  if (now.next >= 0) Enter(layer, now.next, now.next_time, 0);
  for (int states = 0; states < LONGEST_CHAIN; ++states) {
    // Starts with trigger 0 each time, so any transition that is met may follow, unlike in
    // RunFrame, where a chain needs ever later triggers.
    if (int trigger = 0; TakeTransition(layer, trigger)) continue;
    if (Run(layer, seconds)) return;
  }
}

// Returns true when the layer has used up its time, and false when it entered the following state;
// seconds then holds what is left for that one.
bool Animator::Run(int layer, float& seconds) {
  Layer& now = On(layer);
  const AnimatorState& state = *StateOn(layer);
  // A parameter sets the time of such a state directly, so seconds, speed and events play no part
  // here.
  if (state.time_from >= 0) {
    const float time = parameters_[static_cast<std::size_t>(state.time_from)].value * state.TimeUnit();
    now.moves |= time != now.time;
    now.time = time;
    return true;
  }
  const float to = now.time + seconds * state.speed;
  if (state.then >= 0 && to >= state.length) {
    PassEvents(layer, state.length);
    // Turns the overshoot back into seconds before the state's speed. With length 1, speed 2 and
    // time 0.8, a step of 0.25 reaches 1.3 and leaves 0.15 seconds.
    if (state.speed > 0) seconds = (to - state.length) / state.speed;
    Enter(layer, state.then, 0, state.then_blend);
    return false;
  }
  // Tested before the time moves on, so the step that crosses the end is still drawn: from 0.9 to
  // 1.1 with length 1 counts, the step after it does not.
  now.moves |= state.loops || now.time < state.length;
  PassEvents(layer, to);
  now.time = to;
  return true;
}

// TakeTransition takes the first transition whose condition is met. After a trigger only one that was set later leads
// on.
bool Animator::TakeTransition(int layer, int& trigger) {
  const auto& known = states_->layers[static_cast<std::size_t>(layer)];
  // Transitions from any state go before the state's own, and within each list the written order
  // decides.
  for (const auto* transitions : {&known.from_any, &StateOn(layer)->transitions})
    for (const AnimatorTransition& transition : *transitions) {
      int used = 0;
      if (!IsMet(transition, layer, used) || (trigger != 0 && used <= trigger)) continue;
      // Without a trigger its conditions may stay true, and the state would start anew in each
      // step. With a trigger it may restart itself, since the trigger is spent.
      if (transitions == &known.from_any && transition.to == On(layer).state && used == 0)
        continue;  // is there already
      // Spends the triggers that were used; the values of compared parameters stay.
      for (const AnimatorCondition& condition : transition.conditions)
        parameters_[static_cast<std::size_t>(condition.parameter)].set = 0;
      // INT_MAX lets no trigger count as later, so a transition taken on values alone ends the
      // chain in RunFrame.
      trigger = used > 0 ? used : INT_MAX;
      Enter(layer, transition.to, 0, transition.blend);
      return true;
    }
  return false;
}

// All conditions must hold, and none at all counts as met. The trigger is raised to the latest one
// among the conditions, and stays as passed in if none was set.
bool Animator::IsMet(const AnimatorTransition& transition, int layer, int& trigger) const {
  if (transition.after > 0 && NormalizedTime(layer) < transition.after) return false;
  for (const AnimatorCondition& condition : transition.conditions) {
    const Parameter& parameter = parameters_[static_cast<std::size_t>(condition.parameter)];
    const float value = parameter.value, wanted = condition.value;
    bool met = false;
    switch (condition.kind) {
      case AnimatorCondition::Set: met = parameter.set > 0; break;
      case AnimatorCondition::Equal: met = value == wanted; break;
      case AnimatorCondition::NotEqual: met = value != wanted; break;
      case AnimatorCondition::Less: met = value < wanted; break;
      case AnimatorCondition::LessOrEqual: met = value <= wanted; break;
      case AnimatorCondition::Greater: met = value > wanted; break;
      case AnimatorCondition::GreaterOrEqual: met = value >= wanted; break;
    }
    if (!met) return false;
    trigger = std::max(trigger, parameter.set);
  }
  return true;
}

void Animator::Enter(int layer, int state, float normalized_time, float blend) {
  if (blend > 0 && pose_.IsBound()) {
    blend_from_.resize(static_cast<std::size_t>(pose_.Count()));
    // Starts from what is shown now, which may itself be halfway through a blend, so that nothing
    // jumps. All layers share this one blend, and a later one replaces it.
    for (int i = 0; i < pose_.Count(); ++i) blend_from_[static_cast<std::size_t>(i)] = pose_.Shown(i);
    blend_left_ = blend_length_ = blend;
  }
  Layer& now = On(layer);
  now.state = state;
  now.next = -1;
  now.time = normalized_time * StateOn(layer)->TimeUnit();
  // Entering partway skips the events before that point; entering at the start uses -1, so that
  // events at 0 are sent.
  now.passed = normalized_time > 0 ? now.time : -1;
  pose_changed_ = true;
}

// Rounds of a looping state that pass in one go send their events once.
void Animator::PassEvents(int layer, float to) {
  Layer& now = On(layer);
  const AnimatorState& state = *StateOn(layer);
  const float from = std::exchange(now.passed, to);
  if (state.clip->events.empty()) return;
  const auto send = [&](const AnimationClip::Event& event) { QueueAnimationEvent(Owner(), state.clip, event.name); };
  if (!state.loops || state.length <= 0 || to <= state.length) return state.clip->EventsBetween(from, to, send);
  // Takes the whole rounds off. With length 2, going from 3 to 4.5 takes off 2 and sends the
  // events in (1, 2], then those from 0 to 0.5. The second range ends at the starting point at the
  // latest, so a long step from 3 to 9 sends each event once.
  const float round = std::floor(std::max(from, 0.0f) / state.length) * state.length;
  state.clip->EventsBetween(from < 0 ? from : from - round, std::min(to - round, state.length), send);
  if (to - round > state.length)
    state.clip->EventsBetween(-1, std::min(to - round - state.length, std::max(from, 0.0f) - round), send);
}

// Lower layers first, each over the ones below it by its weight. What no state leads is as authored.
void Animator::WritePose() {
  bool moves = pose_changed_ || blend_left_ > 0;
  // Uses |=, which does not stop at the first true, so the flag of every layer is cleared.
  for (Layer& layer : layers_) moves |= std::exchange(layer.moves, false);
  if (!moves) return;
  if (!pose_.IsBound()) pose_.Bind(Owner(), states_->name);
  pose_changed_ = blend_left_ > 0;  // the last step of a blend shows the new state alone

  // Nobody writes the authored value back, while Keeps leaves the place unwritten, so it holds
  // what was last put there.
  enum Lead : char { Nobody, State, Keeps };
  static std::vector<AnimationValue> values;
  static std::vector<Lead> leads;
  const auto count = static_cast<std::size_t>(pose_.Count());
  leads.assign(count, Nobody);
  values.resize(count);
  for (std::size_t i = 0; i < count; ++i) values[i] = pose_.Authored(static_cast<int>(i));

  for (int index = 0; index < LayerCount(); ++index) {
    const Layer& layer = On(index);
    if (layer.weight <= 0) continue;
    const AnimatorState& state = *StateOn(index);
    // Wraps the time only for sampling: 4.5 seconds in a loop of 2 show the clip at 0.5.
    const float time = state.loops && state.length > 0 ? std::fmod(layer.time, state.length) : layer.time;
    for (std::size_t track = 0; track < state.places.size(); ++track) {
      const int place = state.places[track];
      AnimationValue& value = values[static_cast<std::size_t>(place)];
      const AnimationValue led = state.clip->tracks[track].At(time);
      // With 10 from the layers below, a layer that leads to 20 at weight 0.25 gives 12.5. At full
      // weight any NaN passes through, and Write fills it with the authored number.
      value = layer.weight >= 1 ? led : pose_.Mix(place, value, led, layer.weight);
      leads[static_cast<std::size_t>(place)] = State;
    }
    if (!state.keeps) continue;
    // Marks only places that no state has led so far; a higher layer can still claim them.
    for (int place : states_->layers[static_cast<std::size_t>(index)].places)
      if (leads[static_cast<std::size_t>(place)] == Nobody) leads[static_cast<std::size_t>(place)] = Keeps;
  }

  const float share = blend_left_ > 0 ? 1 - blend_left_ / blend_length_ : 1;
  for (std::size_t i = 0; i < count; ++i) {
    if (leads[i] == Keeps) continue;
    const int place = static_cast<int>(i);
    pose_.Write(place, share < 1 ? pose_.Mix(place, blend_from_[i], values[i], share) : values[i]);
  }
}

}  // namespace engine
