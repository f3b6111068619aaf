// RivalPictures draws opponents' avatars into a window, and gives back what they have borrowed when it goes.
#pragma once

#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "records/shared/player_avatars.h"

namespace game {

class RivalPictures final : public Component {
 public:
  static RivalPictures& Of(Component& window) { return window.Owner().GetOrAdd<RivalPictures>(); }

  void Draw(EnumPlayerAvatar avatar, EnumPlayerAvatarFrame frame, SceneObject& container);  // such as kit/avatar

  void OnDestroyed() override;

 private:
  std::vector<Ref<SceneObject>> instances_to_release;
};

}  // namespace game
