// Animator runs an object's animation states: what plays, what follows on it, and which triggers lead
// elsewhere.
//
// Names may be given as texts or as their hashes. What an animator doesn't have changes nothing: no state,
// trigger or parameter is ever an error. A trigger stays set until a transition takes it. States leave by
// "then" when they have played through; one without it stays, and its time runs on past 1.
//
// Play and triggers take effect when the frame's animations run, and a state that was entered shows for a
// frame at least. Advance runs at once through everything that the time covers, the events included.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/motion/animation.h"
#include "engine/scene/component.h"

namespace engine {

// NameHash is the CRC-32 of a name.
struct NameHash {
  constexpr NameHash() = default;
  constexpr explicit NameHash(std::uint32_t value) : value(value) {}
  constexpr NameHash(std::string_view name) : value(Of(name)) {}
  constexpr NameHash(const char* name) : NameHash(std::string_view(name)) {}
  NameHash(const std::string& name) : NameHash(std::string_view(name)) {}
  constexpr bool operator==(const NameHash&) const = default;

  std::uint32_t value = 0;

 private:
  static constexpr std::uint32_t Of(std::string_view name) {
    std::uint32_t crc = ~0u;
    for (char c : name) {
      crc ^= static_cast<unsigned char>(c);
      for (int bit = 0; bit < 8; ++bit) crc = crc >> 1 ^ (crc & 1 ? 0xEDB88320u : 0);
    }
    return ~crc;
  }
};

struct AnimatorCondition;
struct AnimatorState;
struct AnimatorStates;  // what a file says; shared by all that play it
struct AnimatorTransition;

enum class Culling { Always, MovesOnlySeen, OnlySeen };

class Animator : public Component {
 public:
  static constexpr const char* NAME = "animator";
  static constexpr const char* WHOLE_FIELD = "states";
  static void Fields(auto& field) { field("states", &Animator::Source, &Animator::SetSource); }

  Animator();
  Animator(const Animator& other);
  ~Animator() override;

  void Play(NameHash state, int layer = 0, float normalized_time = 0);
  bool HasState(NameHash state, int layer = 0) const;
  NameHash CurrentState(int layer = 0) const;
  bool IsIn(NameHash state, int layer = 0) const { return CurrentState(layer) == state; }
  NameHash CurrentTag(int layer = 0) const;   // the state's own name unless the layout gives another
  float NormalizedTime(int layer = 0) const;  // 1 for each time that it played through
  float CurrentLength(int layer = 0) const;   // seconds

  void SetTrigger(NameHash name);
  void ResetTrigger(NameHash name);
  void SetBool(NameHash name, bool value) { SetParameter(name, value ? 1.0f : 0.0f); }
  void SetInteger(NameHash name, int value) { SetParameter(name, static_cast<float>(value)); }
  void SetFloat(NameHash name, float value) { SetParameter(name, value); }
  bool GetBool(NameHash name) const { return GetFloat(name) != 0; }
  int GetInteger(NameHash name) const { return static_cast<int>(GetFloat(name)); }
  float GetFloat(NameHash name) const;
  bool HasParameter(NameHash name) const;

  int LayerIndex(std::string_view name) const;  // -1: none; the first is called "Base Layer"
  int LayerCount() const;
  float LayerWeight(int layer) const;
  void SetLayerWeight(int layer, float weight);

  // Advance moves on now, also while the animator is switched off; the pose and the events of that time are there on
  // return.
  void Advance(float seconds);
  // Rebind goes back to the first state and the parameters' first values; all that the animator leads is as authored
  // again.
  void Rebind();

  // Source says where the states are: at a path below content/animations/, or in the record itself. An animator with
  // none has no states.
  const Data& Source() const { return source_; }
  void SetSource(Data source);

  float speed = 1;
  bool keeps_state = false;  // when its object is deactivated
  // Culling changes nothing, as everything here always runs, seen or not; it is kept for those who set it and put it
  // back.
  Culling culling = Culling::Always;

  void OnEnabled() override;
  void OnDisabled() override;
  void Animate() override;
  void Rebind(const CloneMap& map) override;

 private:
  struct Layer;
  struct Parameter {
    float value = 0;
    int set = 0;  // triggers count up, so that it shows which was set later
  };

  const AnimatorState* StateOn(int layer) const;  // none without states
  Layer& On(int layer);
  void SetParameter(NameHash name, float value);
  void Restart();
  void RunFrame(int layer, float seconds);
  void RunThrough(int layer, float seconds);
  // Run moves on within the state. It answers false if the state has played through and another follows; then `seconds`
  // is what is left.
  bool Run(int layer, float& seconds);
  bool TakeTransition(int layer, int& trigger);
  bool IsMet(const AnimatorTransition& transition, int layer, int& trigger) const;
  void Enter(int layer, int state, float normalized_time, float blend);
  void PassEvents(int layer, float to);
  void WritePose();

  Data source_;
  std::shared_ptr<const AnimatorStates> states_;
  std::vector<Layer> layers_;
  std::vector<Parameter> parameters_;
  Pose pose_;
  std::vector<AnimationValue> blend_from_;
  float blend_left_ = 0, blend_length_ = 0;
  int last_trigger_ = 0;
  bool pose_changed_ = true;
};

}  // namespace engine
