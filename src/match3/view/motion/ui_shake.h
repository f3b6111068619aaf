// UIShake shakes its object with sine waves on position, scale and rotation: once, for a while, or until it is stopped.
#pragma once

#include <deque>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "records/match3/shake.h"

namespace game {

class UIShake : public Component {
 public:
  struct ShakeRequest {
    float fresh_until_time = 0;     // game time, seconds
    float continuous_fraction = 0;  // seconds; 0 for a single shake
    ConfM3UIShake args;
  };

  void RequestShake(const ConfM3UIShake& args) { RequestShake(args, 0); }
  // RequestContinuousShake without a fixed duration goes on until it is stopped.
  void RequestContinuousShake(const ConfM3UIShake& args, float fixed_duration);
  void StopContinuousShake();  // it then fades out
  bool IsShaking() const;
  bool IsContinuousShake() const { return continuous_shake_countdown > 0; }

  void OnCreated() override;
  void Update() override;

  float duration = 0.5f;  // seconds
  float continuous_shake_countdown = 0;
  // Amplitudes, phases in degrees, delays in seconds.
  float displace_x = 0, displace_x_ps = 0, displace_x_delay = 0;
  float displace_y = 0, displace_y_ps = 0, displace_y_delay = 0;
  float rotate = 0, rotate_ps = 0, rotate_delay = 0;
  float scale = 0, scale_ps = 0, scale_delay = 0;
  float frequency = 5;
  float amp = 1;
  float fade_timer = 0, continuous_timer = 0, total_duration = 0;
  Vec3 initial_pos, initial_local_scale;
  Quat initial_rotation;
  std::deque<ShakeRequest> shake_requests;

 private:
  void RequestShake(ConfM3UIShake args, float continuous);
  bool IsInProgress() const { return total_duration > 0 && fade_timer < total_duration; }
  void StartNext();
  void ShowPose();
  float Sample(float phase, float delay) const;
};

}  // namespace game
