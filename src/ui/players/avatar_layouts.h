// AvatarLayouts belongs to a window that shows players: it knows the avatars that events have brought, and gives back
// what the pictures have borrowed from the asset pool when the window goes.
#pragma once

#include <functional>
#include <vector>

#include "assets/lent_layouts.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/shared/player_avatars.h"

namespace game {

class AvatarLayouts final : public Component {
 public:
  static AvatarLayouts& Of(Component& window) { return window.Owner().GetOrAdd<AvatarLayouts>(); }

  const ProtoGvntPlayerAvatar* GetAvatarProto(EnumPlayerAvatar avatar);                     // none for the usual ones
  std::function<void(SceneObject&)> OnPooledInstanceUsed();                                 // for UIHelper::DrawAvatar
  void Draw(EnumPlayerAvatar avatar, EnumPlayerAvatarFrame frame, SceneObject& container);  // such as kit/avatar

  void OnDestroyed() override { lent_layouts.GiveBack(); }

 private:
  std::vector<const ProtoGvntPlayerAvatar*> additional_avatars;
  bool knows_avatars = false;
  LentLayouts lent_layouts;
};

}  // namespace game
