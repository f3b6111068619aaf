// AnimatorStates is an animator's file, ready to run: parameters, and layers of states with their
// transitions.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/motion/animation.h"
#include "engine/motion/animator.h"

namespace engine {

struct AnimatorCondition {
  enum Kind { Set, Equal, NotEqual, Less, LessOrEqual, Greater, GreaterOrEqual } kind = Set;  // Set: of a trigger
  int parameter = 0;
  float value = 0;
};

struct AnimatorTransition {
  std::vector<AnimatorCondition> conditions;
  int to = 0;
  float after = 0;  // normalised time that must have played
  float blend = 0;  // seconds
};

struct AnimatorState {
  std::string name;
  NameHash hash, tag;
  std::shared_ptr<const AnimationClip> clip;
  std::vector<int> places;  // of the clip's tracks in the pose
  float length = 0, speed = 1;
  bool loops = false;
  bool keeps = false;  // what it doesn't lead stays as it was, instead of as authored
  int time_from = -1;  // the parameter that is its normalised time
  int then = -1;
  float then_blend = 0;
  std::vector<AnimatorTransition> transitions;

  float TimeUnit() const { return length > 0 ? length : 1; }
};

struct AnimatorStates {
  struct Parameter {
    NameHash name;
    float first = 0;
    bool is_trigger = false;
  };
  struct Layer {
    std::string name;
    std::vector<AnimatorState> states;
    std::vector<AnimatorTransition> from_any;
    std::vector<int> places;  // all that its states lead
    int first = 0;
    float weight = 1;
  };

  std::string name;
  std::vector<Parameter> parameters;
  std::vector<Layer> layers;
  Pose pose;  // unbound

  int FindParameter(NameHash name) const;
  int FindState(int layer, NameHash name) const;

  // Of takes a path below content/animations/ or a record. What is broken or absent is reported once by name, and
  // states that let every window open and close stand in for it.
  static std::shared_ptr<const AnimatorStates> Of(const Data& source);
};

}  // namespace engine
