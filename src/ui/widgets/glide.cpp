/*
 * Runs one tween at a time, finishing the previous one before the next starts.
 */
#include "ui/widgets/glide.h"

#include <utility>

#include "engine/motion/tween.h"

namespace game {

void Glide::Start(Component& widget, float seconds, Easing easing, std::function<void(float)> step,
                  std::function<void()> then) {
  Complete();
  Tweens::Get().Stop(tween);  // one that its end has begun
  const Ref<Component> owner = &widget;
  const auto move = [owner, step = std::move(step)](SceneObject&, float share) {
    if (owner) step(share);
  };
  const auto end = [this, owner, then = std::move(then)](Ref<SceneObject>) {
    // Checked before the glide's own field is touched, which may be gone with the widget.
    if (!owner) return;
    // Cleared first, so a glide begun inside then() keeps its number.
    tween = 0;
    then();
  };
  tween = Tweens::Get().Run(widget.Owner(), seconds, move, {.easing = easing, .then = end});
}

void Glide::Complete() {
  if (IsRunning()) Tweens::Get().Stop(tween, TweenEnd::AtTargetWithCall);
}

}  // namespace game
