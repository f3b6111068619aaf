#include "world/decor/replacement_monitor.h"

#include "common/g.h"
#include "world/camera/idle_camera_control.h"
#include "world/idle/game_mode_idle.h"

namespace game {

// A scene may have begun meanwhile, and leads the camera itself.
std::function<void()> WayBackToPresentView() {
  return [go_back = G::self->idle_mode->camera_control->WayBack()] {
    if (G::self->idle_mode->entered) go_back();
  };
}

}  // namespace game
