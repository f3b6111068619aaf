// Numbers that count, and objects that leave after a last animation.
#include "common/g.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "ui/motion/vfx.h"
#include "ui/ui_extensions.h"

namespace game::UIExtensions {

void AnimateNumber(Component& host, float duration, float start, float finish, std::function<void(float)> on_update,
                   float delay) {
  host.StartRoutine(DoAnimateNumber(duration, start, finish, std::move(on_update), delay));
}

Task<void> DoAnimateNumber(float duration, float start, float finish, std::function<void(float)> on_update,
                           float delay) {
  if (delay > 0) co_await Seconds{delay};
  for (float t = 0; t < duration;) {
    t += Scenes::Get().clock.delta;
    on_update(Lerp(start, finish, t / duration));
    co_await NextFrame{};
  }
  on_update(finish);
}

void DestroySceneObject(SceneObject* object, Animator* animator) {
  if (object && animator) WaitAndDestroySceneObject(object, animator).Forget();
}

Task<void> WaitAndDestroySceneObject(Ref<SceneObject> object, Ref<Animator> animator) {
  if (!object || !animator) co_return;
  animator->SetTrigger("close");
  while (animator && !animator->IsIn("closed")) co_await NextFrame{};
  if (!object) co_return;
  Assets::Release(object.Get());
  object->SetParent(nullptr);
}

Task<void> DestroyTutorialLongTapHandVFX(Ref<VFX> vfx) {
  if (!vfx || !vfx->anim) co_return;
  vfx->anim->SetTrigger("unpress");
  co_await Seconds{1.5f};
  if (vfx) VFX::Remove(vfx);
}

}  // namespace game::UIExtensions
