#include "common/g.h"

#include "engine/scene/scene.h"

namespace game {

float G::GetEngineTime() {
  return engine::Scenes::Get().clock.time;
}
float G::time_scale() {
  return engine::Scenes::Get().clock.scale;
}
void G::SetTimeScale(float scale) {
  engine::Scenes::Get().SetTimeScale(scale);
}

}  // namespace game
