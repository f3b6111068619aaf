// AnimatedCounterLabel shows a number that glides to each new value instead of jumping.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/canvas/label.h"
#include "engine/scene/component.h"

namespace game {

class AnimatedCounterLabel : public Component {
 public:
  double GetCurrentValue() const { return current_value; }
  void SetValue(double value) { SetValue(value, ANIM_TIME); }
  void SetValue(double value, float time);
  void AddValue(double value) { SetValue(current_value + value, ANIM_TIME); }  // to what is shown
  void SetValueNow(double value);
  void ForceRefresh() { RefreshLabel(true); }  // after a change of the language
  void RefreshLabel(bool force = false);

  void OnCreated() override;
  void Update() override { Step(); }

  float ANIM_TIME = 1.5f;   // seconds until the value jumps to its target
  float DAMP_MULT = 0.08f;  // the smoothing's time, as a share of that
  double target_value = 0;
  double current_value = 0;  // as shown
  float current_anim_time = 0;
  float velocity = 0;
  bool hide_zero = false;
  Ref<Label> label;
  std::string string_format = "N0";

 protected:
  void Step();
};

// AnimatedAutoCounterLabel asks for its value in every frame.
class AnimatedAutoCounterLabel : public AnimatedCounterLabel {
 public:
  virtual double GetValue() const = 0;
  void SetPause(bool value) { is_pause = value; }
  void RefreshValue();

  void Start() override;
  void Update() override;

  bool is_pause = false;
};

}  // namespace game
