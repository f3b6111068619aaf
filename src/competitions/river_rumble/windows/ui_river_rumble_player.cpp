/*
 * Draws one participant and moves the picture across the river. The animation and the change of
 * place are separate, so a jump needs both PlayAnimationMove and Move.
 */
#include "competitions/river_rumble/windows/ui_river_rumble_player.h"

#include <algorithm>
#include <cmath>

#include "common/g.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "ui/players/ui_helper.h"

namespace game {

void UIRiverRumblePlayer::Init(const RiverRumbleParticipant& player) {
  if (avatar)
    UIHelper::DrawAvatar(player.avatar, player.id, *avatar, G::self->river_rumble_hub->GetAvatarProto(player.avatar));
}

void UIRiverRumblePlayer::RandomizeScale() {
  // Rounds to a whole step: a random value of 0.5 gives 2 with the default count of 3, and so a
  // scale of 0.9. The first and last steps come up about half as often as those between.
  const float step = std::rint(std::lerp(1.0f, float(scale_step_count), engine::Random::Shared().Value()));
  const float scale = scale_min + scale_step * step;
  Placement().SetLocalScale({scale, scale, 1});
}

void UIRiverRumblePlayer::PlayAnimationMove(bool good) {
  if (!animator) return;
  animator->SetTrigger("jump");
  animator->SetTrigger(good ? "good" : "false_left");
}

void UIRiverRumblePlayer::Move(Vec3 target, float duration, float delay, std::function<void()> on_arrival) {
  StartRoutine(MoveTo(target, duration, delay, std::move(on_arrival)));
}

Task<void> UIRiverRumblePlayer::MoveTo(Vec3 target, float duration, float delay, std::function<void()> on_arrival) {
  co_await Seconds{delay};
  // Read after the delay, so that the path begins where the picture is by then. Depth stays at
  // start.z; target.z is ignored.
  const Vec3 start = Placement().LocalPosition();
  for (float elapsed = 0, share = 0; share < 1; co_await NextFrame{}) {
    elapsed += Scenes::Get().clock.delta;
    share = std::clamp(elapsed / duration, 0.0f, 1.0f);
    Placement().SetLocalPosition({std::lerp(start.x, target.x, share), std::lerp(start.y, target.y, share), start.z});
  }
  // Runs a frame after the target is reached, as the loop waits once more before it ends.
  if (on_arrival) on_arrival();
}

// Points a cloned picture at its own avatar and animator; otherwise it would draw on and animate
// the original's.
void UIRiverRumblePlayer::Rebind(const CloneMap& copy) {
  avatar = copy(avatar);
  animator = copy(animator);
}

}  // namespace game
