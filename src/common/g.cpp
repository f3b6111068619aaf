#include "common/g.h"

#include "engine/scene.h"

namespace game {

float G::GetEngineTime() { return engine::Scenes::Get().clock.time; }
void G::SetTimeScale(float scale) { engine::Scenes::Get().SetTimeScale(scale); }

}  // namespace game
