#include "world/location_object.h"

#include "common/g.h"
#include "engine/scene/scene_object.h"
#include "world/world_scene_context.h"

namespace game {

void SwitchAnimatedState(LocationObject& object, std::int32_t new_state) {
  object.SetState(new_state, true);
  if (auto* animated = object.Owner().Get<AnimatedLocationObject>()) animated->Spawn(false);
  if (G::self && G::self->location_objects) G::self->location_objects->SaveLocationObjectState(object);
}

}  // namespace game
