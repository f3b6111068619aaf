/*
 * Moves a reward's slot along one cubic curve to its target, or to a default spot when there is no
 * live target. init fixes both ends and the two middle points once, so a target that moves later
 * is not followed. execute leaves the slot in place until the delay is over, then walks the curve
 * by the scene clock. deinit destroys the slot and tells the target.
 */
#include "ui/rewards/flight_cubic_bezier_node.h"

#include <algorithm>
#include <utility>

#include "engine/base/curve.h"
#include "engine/base/easing.h"
#include "engine/drawing/camera.h"
#include "engine/scene/scene.h"
#include "records/progression/collections.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"

namespace game {

// FlightCubicBezierNode first swings away from the target, then overshoots it.
void FlightCubicBezierNode::init() {
  if (!slot) return;
  timer = 0;
  if (!target.IsSet()) target = FlightDestination(UIRewardUtils::GetUIFlightTarget(reward));
  src_pos = slot->transform.Position();
  dst_pos = target ? target.Place().transform.Position() : UI::camera->ViewportToWorld(DefaultPosition());
  const Vec3 middle = (src_pos + dst_pos) / 2;
  // From (0, 0) to (4, 2) the middle is (2, 1) and these points are (-2, 1) and (2, 3), so x first
  // drops below 0 and y later rises above 2.
  midle_pos1 = {2 * src_pos.x - middle.x, middle.y, middle.z};
  midle_pos2 = {middle.x, 2 * dst_pos.y - middle.y, middle.z};
  Sound::PlayOnceAt("sound/ui/win_reward_fly");
}

BHS FlightCubicBezierNode::execute() {
  if (!slot) return BHS::SUCCESS;
  timer += Scenes::Get().clock.delta;
  if (timer < delay) return BHS::RUNNING;
  // The cap makes the last step end on dst_pos, however long the frame was.
  const float flown = std::min(timer - delay, duration);
  const Vec3 point =
      CubicBezier(src_pos, midle_pos1, midle_pos2, dst_pos, Ease(Easing::SinusoidalEaseIn, flown, duration));
  slot->transform.SetPosition({point.x, point.y, FlightDestination::DEPTH});
  return flown < duration ? BHS::RUNNING : BHS::SUCCESS;
}

void FlightCubicBezierNode::deinit() {
  if (slot) slot->Destroy();
  // The target is emptied before the call, so a second deinit cannot report the reward twice.
  if (const FlightDestination landed = std::exchange(target, {})) landed->OnRewardFlightComplete(reward);
}

// Cards have no corner of their own here.
Vec3 FlightCubicBezierNode::DefaultPosition() const {
  const bool is_card = dynamic_cast<const ConfCollectionItem*>(UIRewardUtils::GetConf(reward)) != nullptr;
  return UIRewardUtils::GetDefaultPosition(is_card ? ItemAmount() : reward);
}

}  // namespace game
