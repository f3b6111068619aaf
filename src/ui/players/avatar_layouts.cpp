/*
 * Looks up the event avatars once per window and passes every borrowed layout on to be given back.
 */
#include "ui/players/avatar_layouts.h"

#include <utility>

#include "ui/players/ui_helper.h"
#include "ui/rewards/item_pictures.h"

namespace game {

const ProtoGvntPlayerAvatar* AvatarLayouts::GetAvatarProto(EnumPlayerAvatar avatar) {
  // The flag is separate from the list because an empty list is also an answer and must not be
  // asked for again.
  if (!std::exchange(knows_avatars, true)) additional_avatars = UIHelper::GetAdditionalAvatars();
  return FindAvatarProto(additional_avatars, avatar);
}

std::function<void(SceneObject&)> AvatarLayouts::OnPooledInstanceUsed() {
  // A picture may come after the window has gone, so the callback holds a Ref and checks it.
  return [self = Ref(this)](SceneObject& instance) {
    if (self) self->lent_layouts.Add(instance);
  };
}

void AvatarLayouts::Draw(EnumPlayerAvatar avatar, EnumPlayerAvatarFrame frame, SceneObject& container) {
  UIHelper::DrawAvatar(avatar, frame, container, GetAvatarProto(avatar), OnPooledInstanceUsed(), {});
}

}  // namespace game
