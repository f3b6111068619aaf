#include "account/avatar_layouts.h"

#include <algorithm>
#include <utility>

#include "account/ui_helper.h"
#include "assets/assets.h"

namespace game {

const ProtoGvntPlayerAvatar* AvatarLayouts::GetAvatarProto(EnumPlayerAvatar avatar) {
  if (!std::exchange(knows_avatars, true)) additional_avatars = UIHelper::GetAdditionalAvatars();
  const auto is_it = [avatar](const ProtoGvntPlayerAvatar* proto) { return proto->avatar.id == avatar; };
  const auto found = std::ranges::find_if(additional_avatars, is_it);
  return found == additional_avatars.end() ? nullptr : *found;
}

std::function<void(SceneObject&)> AvatarLayouts::OnPooledInstanceUsed() {
  return [self = Ref(this)](SceneObject& instance) {
    if (self) self->pooled_instances_to_release.emplace_back(&instance);
  };
}

void AvatarLayouts::Draw(EnumPlayerAvatar avatar, EnumPlayerAvatarFrame frame, SceneObject& container) {
  UIHelper::DrawAvatar(avatar, frame, container, GetAvatarProto(avatar), OnPooledInstanceUsed(), {});
}

void AvatarLayouts::OnDestroyed() {
  for (const Ref<SceneObject>& instance : std::exchange(pooled_instances_to_release, {}))
    if (instance) Assets::Release(instance.Get());
}

}  // namespace game
