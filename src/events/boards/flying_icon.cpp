/*
 * Clones an icon into a layer, sends the clone to a target and finishes only when it has landed,
 * so a caller can await the flight.
 */
#include "events/boards/flying_icon.h"

#include <memory>

#include "common/object_tree.h"
#include "engine/canvas/rect_transform.h"
#include "ui/motion/tween.h"

namespace game {

Task<void> FlyIcon(Ref<SceneObject> icon, Ref<SceneObject> target, Ref<SceneObject> layer, float seconds) {
  const Ref<SceneObject> flying = &CloneTpl(*icon);
  flying->SetParent(layer.Get(), Keep::World);
  flying->SetActive(true);
  const Vec2 size = AsComponent<RectTransform>(*flying).Size();
  const Vec2 target_size = AsComponent<RectTransform>(*target).Size();
  const Vec3 target_scale = target->transform.LocalScale();
  // The flag is shared, so the tween's callback can still write to it if this routine has been
  // stopped.
  const auto has_landed = std::make_shared<bool>(false);
  // The final scale evens out the sizes: a target 80 wide at scale 0.5 and an icon 40 wide give 1.
  Tween::PickupReward(*flying, target->transform.Position(), 2, seconds,
                      {target_size.x * target_scale.x / size.x, target_size.y * target_scale.y / size.y, 1},
                      [has_landed](Ref<SceneObject>) { *has_landed = true; });
  const auto landed = [has_landed] { return *has_landed; };
  co_await Until(landed);
  if (flying) flying->Destroy();
}

}  // namespace game
