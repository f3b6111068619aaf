#include "world/world_natives.h"

#include "common/g.h"
#include "engine/input/event_system.h"
#include "engine/scene/layers.h"
#include "ui/natives/scene_natives.h"
#include "world/characters/character.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

Undo Script_TutorialTapThroughTemp(SceneObject& target) {
  const WorldScene* world = G::self->location_context->world.get();
  auto* eye = world ? world->camera->Get<ColliderRaycaster>() : nullptr;
  return eye ? TapThroughTo(target, *eye) : Undo();
}

}  // namespace

Undo TapThroughTo(SceneObject& target, ColliderRaycaster& eye) {
  static const int tap_through = RenderLayer("TransparentFX");
  const unsigned mask = std::exchange(eye.event_mask, 1u << tap_through);
  const int layer = target.Layer();
  target.SetLayer(tap_through);
  return [=, eye = Ref<ColliderRaycaster>(&eye), target = Ref<SceneObject>(&target)] {
    if (eye) eye->event_mask = mask;
    if (target) target->SetLayer(layer);
  };
}

const NativeList& WorldNatives() {
  static const NativeList natives{Cls<Character>("Character", "Component"),
                                  Fn("TutorialTapThroughTemp", Script_TutorialTapThroughTemp, {"target:Transform"})};
  return natives;
}

}  // namespace game
