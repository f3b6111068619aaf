/*
 * Draws avatars through UIHelper and collects the instances it reports, so that they can be
 * released together when the component is destroyed.
 */
#include "competitions/shared/rival_pictures.h"

#include <algorithm>
#include <utility>

#include "account/ui_helper.h"
#include "assets/assets.h"

namespace game {

void RivalPictures::Draw(EnumPlayerAvatar avatar, EnumPlayerAvatarFrame frame, SceneObject& container) {
  const auto additional = UIHelper::GetAdditionalAvatars();
  const auto is_it = [avatar](const ProtoGvntPlayerAvatar* proto) { return proto->avatar.id == avatar; };
  const auto found = std::ranges::find_if(additional, is_it);
  // Null tells DrawAvatar that the avatar is not among the additional ones.
  UIHelper::DrawAvatar(avatar, frame, container, found == additional.end() ? nullptr : *found,
                       [self = Ref(this)](SceneObject& instance) {
                         // The Ref is checked because the component may be gone when the instance
                         // arrives.
                         if (self) self->instances_to_release.emplace_back(&instance);
                       },
                       {});
}

void RivalPictures::OnDestroyed() {
  // The list is emptied before the loop, so no instance is released twice; those already destroyed
  // are skipped.
  for (const Ref<SceneObject>& instance : std::exchange(instances_to_release, {}))
    if (instance) Assets::Release(instance.Get());
}

}  // namespace game
