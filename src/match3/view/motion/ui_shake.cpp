/*
 * Offsets the object from the pose it had in OnCreated by one sine wave per channel. A request
 * passes through shake_requests to StartNext, which copies it into the fields that Update plays. A
 * continuous shake first runs down its countdown and only then fade_timer; a single one starts
 * with fade_timer at once. When both are over, the first pose is put back.
 */
#include "match3/view/motion/ui_shake.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "engine/scene/transform.h"

namespace game {

void UIShake::OnCreated() {
  initial_pos = Placement().LocalPosition();
  initial_local_scale = Placement().LocalScale();
  initial_rotation = Placement().LocalRotation();
}

void UIShake::RequestContinuousShake(const ConfM3UIShake& args, float fixed_duration) {
  // An infinite countdown stays infinite however much Update subtracts, so only
  // StopContinuousShake ends it.
  RequestShake(args, fixed_duration > 0 ? fixed_duration : std::numeric_limits<float>::infinity());
}

void UIShake::RequestShake(ConfM3UIShake args, float continuous) {
  if (IsContinuousShake()) {
    // A running continuous shake keeps its waves and can only grow longer: with 5 s left, a
    // request for 3 s changes nothing and one for 8 s makes it 8.
    if (continuous > 0 && std::isfinite(continuous))
      continuous_shake_countdown = std::max(continuous_shake_countdown, continuous);
    return;
  }
  if (IsInProgress()) return;
  // Zero stands for the default here, and the frequency must be replaced before the division
  // below.
  if (args.frequency == 0) args.frequency = 5;
  if (args.amp == 0) args.amp = 1;
  if (args.duration == 0 && continuous > 0) args.duration = 0.5f;  // in which it fades out
  // A single shake stays fresh for half a wave, 0.1 s at a frequency of 5; a continuous one
  // doesn't go stale.
  const float fresh_until =
      continuous > 0 ? std::numeric_limits<float>::infinity() : Scenes::Get().clock.time + 0.5f / args.frequency;
  shake_requests.push_back({fresh_until, continuous, args});
  if (shake_requests.size() == 1) StartNext();
}

void UIShake::StopContinuousShake() {
  // With the countdown at 0, Update starts to advance fade_timer, so the shake still runs for
  // total_duration.
  continuous_shake_countdown = 0;
  if (!shake_requests.empty() && shake_requests.front().continuous_fraction > 0) shake_requests.pop_front();
}

bool UIShake::IsShaking() const {
  return total_duration > 0 && (continuous_shake_countdown > 0 || fade_timer < total_duration);
}

void UIShake::StartNext() {
  const ShakeRequest request = shake_requests.front();
  shake_requests.pop_front();
  if (request.fresh_until_time < Scenes::Get().clock.time) return;

  const ConfM3UIShake& args = request.args;
  // Half a turn on every phase flips the sign of all waves together, so that shakes start to
  // either side by chance.
  const float turn = Random::Shared().Value() > 0.5f ? 180.0f : 0.0f;
  duration = args.duration;
  frequency = args.frequency;
  amp = args.amp;
  displace_x = args.displace_x;
  displace_x_ps = args.displace_x_ps + turn;
  displace_x_delay = args.displace_x_delay;
  displace_y = args.displace_y;
  displace_y_ps = args.displace_y_ps + turn;
  displace_y_delay = args.displace_y_delay;
  rotate = args.rotate;
  rotate_ps = args.rotate_ps + turn;
  rotate_delay = args.rotate_delay;
  scale = args.scale;
  scale_ps = args.scale_ps + turn;
  scale_delay = args.scale_delay;
  continuous_shake_countdown = request.continuous_fraction;
  // The channel that starts last must also get its full duration: with delays of 0 and 0.2 and a
  // duration of 0.5, the total is 0.7.
  total_duration = std::max({displace_x_delay, displace_y_delay, rotate_delay, scale_delay}) + duration;
  fade_timer = continuous_timer = 0;
}

void UIShake::Update() {
  if (!IsShaking()) {
    if (!shake_requests.empty()) StartNext();
    return;
  }
  const float dt = Scenes::Get().clock.delta;
  continuous_timer += dt;
  if (continuous_shake_countdown > 0)
    continuous_shake_countdown -= dt;
  else
    fade_timer = std::min(fade_timer + dt, total_duration);
  if (IsShaking())
    ShowPose();
  else
    Placement().SetLocal(initial_pos, initial_rotation, initial_local_scale);  // no wave ends there by itself
}

void UIShake::ShowPose() {
  Placement().SetLocal(initial_pos + Vec3(Sample(displace_x_ps, displace_x_delay) * displace_x,
                                          Sample(displace_y_ps, displace_y_delay) * displace_y),
                       initial_rotation * Quat::FromEuler({0, 0, Sample(rotate_ps, rotate_delay) * rotate}),
                       initial_local_scale * (1 + Sample(scale_ps, scale_delay) * scale));
}

float UIShake::Sample(float phase, float delay) const {
  constexpr float pi = std::numbers::pi_v<float>;
  const float time = continuous_timer - delay;
  // A channel rests until its delay is over and again once its own duration has passed. During the
  // countdown fade_timer is 0, so the second test can't stop it.
  if (time <= 0 || fade_timer - delay > duration) return 0;
  // With phase 0 and frequency 5, a quarter wave has passed after 0.05 s, and the sample is amp.
  return amp * std::sin(phase * pi / 180 + time * frequency * 2 * pi);
}

}  // namespace game
