/*
 * Turns the path of a thing in the world into a point on the screen that a finger can press, by
 * moving the camera there and projecting the middle of the thing's collider.
 */
#include "testing/game/world_touch.h"

#include "engine/drawing/camera.h"
#include "engine/input/collider_2d.h"
#include "world/camera/idle_camera_control.h"
#include "world/idle/game_mode_idle.h"

namespace game {

std::string HallPath(const std::string& name) {
  return "locations_mansion/visual(Clone)/hall/" + name;
}

Vec2 WorldTouchPoint(PlayedGame& game, const std::string& path) {
  const auto* collider = game.Get(path).GetInChildren<Collider2D>();
  game.Require(collider != nullptr, path + " takes no taps");
  const Vec3 middle = collider->Placement().PointToWorld(collider->LocalBounds().Center());
  return G::self->idle_mode->camera_control->cam->WorldToScreen(middle).XY();
}

Vec2 LookAt(PlayedGame& game, const std::string& path) {
  const float flight = G::self->idle_mode->camera_control->FocusCameraOn(game.Get(path));
  // The point depends on where the camera stands, so the flight must be over before it is taken.
  game.Step(flight + 0.5f);
  return WorldTouchPoint(game, path);
}

void HoldOn(PlayedGame& game, const std::string& path) {
  game.Hold(LookAt(game, path), 1.6f);
}

}  // namespace game
