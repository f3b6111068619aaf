/*
 * Engine time and its scale live in the scenes' clock; nothing is cached here.
 */
#include "common/g.h"

#include "engine/scene/scene.h"

namespace game {

float G::GetEngineTime() {
  return Scenes::Get().clock.time;
}
float G::time_scale() {
  return Scenes::Get().clock.scale;
}
void G::SetTimeScale(float scale) {
  Scenes::Get().SetTimeScale(scale);
}

}  // namespace game
