#include "engine/motion/animator_states.h"

#include <algorithm>
#include <charconv>
#include <map>

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/content/content.h"

namespace engine {
namespace {

// STAND_IN moves nothing, but whatever code waits for comes about.
constexpr const char* STAND_IN = R"({
  "start": "opened",
  "states": {
    "open": {"length": 0.2, "events": [[0.2, "open"], [0.2, "fully_opened"]], "then": "opened"},
    "opened": {},
    "close": {"length": 0.15, "events": [[0.15, "close"], [0.15, "closed"]], "then": "closed"},
    "closed": {}
  },
  "on": {"open": "open", "close": "close", "cancel": "opened"}
})";

std::string_view Trimmed(std::string_view text) {
  while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
  while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
  return text;
}

// Reader fills the AnimatorStates it refers to. Parameters and layers are only ever appended, so
// an index that was handed out stays right while reading goes on.
class Reader {
 public:
  explicit Reader(AnimatorStates& into) : into_(into) {}

  void Read(const Data& data) {
    // The declared parameters come first, because ReadCondition asks for their kind, and a name
    // that a condition met earlier would get a second entry here.
    for (const auto& [name, value] : data["parameters"].Members()) {
      const bool is_trigger = value.IsText() && value.Text() == "trigger";
      if (!is_trigger && !value.IsNumber() && !value.IsBool())
        throw Error("parameter " + name + " can't be " + value.Print());
      into_.parameters.push_back({name, static_cast<float>(value.Number()), is_trigger});
    }
    ReadLayer(data, "Base Layer");
    for (const auto& [name, layer] : data["layers"].Members()) ReadLayer(layer, name);
  }

 private:
  void ReadLayer(const Data& data, const std::string& name) {
    const int index = static_cast<int>(into_.layers.size());
    into_.layers.push_back({});
    // This reference holds only while nothing else is added to into_.layers; the calls below add
    // parameters and places in the pose, but no layers.
    AnimatorStates::Layer& layer = into_.layers.back();
    layer.name = name;
    if (data["weight"].IsNumber()) layer.weight = static_cast<float>(data["weight"].Number());
    // All states are read before any target is looked up, so that "then" and "on" may name a state
    // further down, or the state itself.
    for (const auto& [state_name, state] : data["states"].Members())
      layer.states.push_back(ReadState(state, state_name));
    if (layer.states.empty()) throw Error("layer " + name + " has no states");
    for (const auto& state : layer.states)
      for (int place : state.places)
        if (std::count(layer.places.begin(), layer.places.end(), place) == 0) layer.places.push_back(place);

    if (!data["start"].IsNone()) layer.first = StateNumber(index, data["start"]);
    layer.from_any = ReadTransitions(data["on"], index);
    for (auto& state : layer.states) {
      const Data& source = data["states"][state.name];
      state.transitions = ReadTransitions(source["on"], index);
      const Data& then = source["then"];
      if (then.IsNone()) continue;
      state.then = StateNumber(index, then.IsRecord() ? then["to"] : then);
      state.then_blend = static_cast<float>(then["blend"].Number());
    }
  }

  AnimatorState ReadState(const Data& data, const std::string& name) {
    AnimatorState state;
    state.name = name;
    state.hash = state.tag = name;
    if (data["tag"].IsText()) state.tag = data["tag"].Text();
    if (const Data& file = data["clip"]; file.IsText()) {
      state.clip = AnimationClip::Load(file.Text());
      if (!state.clip) throw Error("there is no animation " + file.Text());
    } else {
      state.clip = AnimationClip::Read(data, into_.name + "." + name);
    }
    state.length = data["length"].IsNumber() ? static_cast<float>(data["length"].Number()) : state.clip->length;
    state.loops = data["loop"].IsBool() ? data["loop"].Bool() : state.clip->loops;
    state.keeps = data["keep"].Bool();
    if (data["speed"].IsNumber()) state.speed = std::max(0.0f, static_cast<float>(data["speed"].Number()));
    if (data["time"].IsText()) state.time_from = ParameterNumber(data["time"].Text(), false);
    // places runs parallel to the clip's tracks: places[i] is where tracks[i] goes in the pose.
    for (const auto& track : state.clip->tracks) state.places.push_back(into_.pose.Add(track.target));
    return state;
  }

  // ReadTransitions reads {"life < 2 && !flower": "damaged", "cancel": {"to": "idle", "blend": 0.1, "after": 0.5}}.
  std::vector<AnimatorTransition> ReadTransitions(const Data& data, int layer) {
    std::vector<AnimatorTransition> transitions;
    for (const auto& [when, target] : data.Members()) {
      AnimatorTransition transition;
      std::string_view rest = when;
      while (true) {
        // For "life < 2 && !flower" the first round cuts off "life < 2 " and the second, finding
        // no further "&&", takes all of " !flower". An "&&" at either end leaves an empty piece,
        // which ReadCondition refuses.
        const std::size_t end = rest.find("&&");
        transition.conditions.push_back(ReadCondition(Trimmed(rest.substr(0, end))));
        if (end == rest.npos) break;
        rest.remove_prefix(end + 2);
      }
      transition.to = StateNumber(layer, target.IsRecord() ? target["to"] : target);
      transition.blend = static_cast<float>(target["blend"].Number());
      transition.after = static_cast<float>(target["after"].Number());
      transitions.push_back(std::move(transition));
    }
    return transitions;
  }

  AnimatorCondition ReadCondition(std::string_view text) {
    using Condition = AnimatorCondition;
    // The signs of two characters must come first. Were "<" tried before "<=", "life <= 2" would
    // be cut into "life " and "= 2", which is no number.
    static constexpr std::pair<std::string_view, Condition::Kind> comparisons[] = {
        {"==", Condition::Equal},          {"!=", Condition::NotEqual}, {"<=", Condition::LessOrEqual},
        {">=", Condition::GreaterOrEqual}, {"<", Condition::Less},      {">", Condition::Greater}};
    for (const auto& [sign, kind] : comparisons) {
      const std::size_t at = text.find(sign);
      if (at == text.npos) continue;
      const std::string_view number = Trimmed(text.substr(at + sign.size()));
      float value = 0;
      const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), value);
      // The number must use up the whole text: "life < 2x" stops at the x, leaves the loop and
      // ends in the error below.
      if (error != std::errc() || end != number.data() + number.size()) break;
      return {kind, ParameterNumber(Trimmed(text.substr(0, at)), false), value};
    }
    if (text.starts_with('!')) return {Condition::Equal, ParameterNumber(text.substr(1), false), 0};
    if (text.empty() || text.find_first_of("=<>!&|") != text.npos)
      throw Error("no condition is written \"" + std::string(text) + "\"");
    // A bare name goes by its declaration: "flower", declared as a bool, asks for a value other
    // than 0, while an undeclared "cancel" is added as a trigger and asks whether it is set.
    const int parameter = ParameterNumber(text, true);
    if (into_.parameters[static_cast<std::size_t>(parameter)].is_trigger) return {Condition::Set, parameter, 0};
    return {Condition::NotEqual, parameter, 0};
  }

  // A name that was not declared stands for a trigger, or for a number where one is compared.
  int ParameterNumber(std::string_view name, bool is_trigger) {
    // The first mention settles the kind; is_trigger has no effect on a name that is already
    // there.
    int number = into_.FindParameter(name);
    if (number >= 0) return number;
    into_.parameters.push_back({name, 0, is_trigger});
    return static_cast<int>(into_.parameters.size()) - 1;
  }

  // Looks only within the given layer, so a transition can't lead into another one. An unknown
  // name, or a value that isn't a text, fails the whole animator.
  int StateNumber(int layer, const Data& name) {
    const int number = name.IsText() ? into_.FindState(layer, name.Text()) : -1;
    if (number < 0) throw Error("there is no state " + name.Print());
    return number;
  }

  AnimatorStates& into_;
};

std::shared_ptr<const AnimatorStates> ReadStates(const Data& data, const std::string& name) {
  auto states = std::make_shared<AnimatorStates>();
  // The name must be set before Read, which uses it to name the clips that are written in the
  // record itself.
  states->name = name;
  Reader(*states).Read(data);
  return states;
}

std::shared_ptr<const AnimatorStates> StandInStates() {
  static const auto states = ReadStates(Data::Parse(STAND_IN), "stand-in");
  return states;
}

}  // namespace

int AnimatorStates::FindParameter(NameHash wanted) const {
  for (std::size_t i = 0; i < parameters.size(); ++i)
    if (parameters[i].name == wanted) return static_cast<int>(i);
  return -1;
}

int AnimatorStates::FindState(int layer, NameHash wanted) const {
  if (layer < 0 || layer >= static_cast<int>(layers.size())) return -1;
  const auto& states = layers[static_cast<std::size_t>(layer)].states;
  for (std::size_t i = 0; i < states.size(); ++i)
    if (states[i].hash == wanted) return static_cast<int>(i);
  return -1;
}

std::shared_ptr<const AnimatorStates> AnimatorStates::Of(const Data& source) {
  if (source.IsNone() || source.IsBool()) return nullptr;
  const std::string path = source.Text();
  if (path == "stand-in") return StandInStates();
  const std::string file = source.IsText() ? FindContent("animations", path) : "";
  // Holds what was read from files for the rest of the program's run, under the found file rather
  // than the path. Records have no key and are read anew at each call.
  static std::map<std::string, std::shared_ptr<const AnimatorStates>, std::less<>> known;
  if (source.IsText())
    if (const auto found = known.find(file); found != known.end()) return found->second;
  std::shared_ptr<const AnimatorStates> states;
  try {
    states = source.IsText() ? ReadStates(Data::Load(file), path) : ReadStates(source, "of a layout");
  } catch (const Error& error) {
    if (source.IsText())
      ReportOnce(LogKind::Error, "Animator " + path + " is broken: " + error.what(), file);
    else
      Report(LogKind::Error, std::string("The animator of a layout is broken: ") + error.what());
    states = StandInStates();
  }
  if (source.IsText()) known[file] = states;
  return states;
}

}  // namespace engine
