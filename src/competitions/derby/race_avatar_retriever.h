// RaceAvatarRetriever fetches the pictures of a race's participants. Some are small layouts, lent out of the pool:
// these are kept until the window is released.
#pragma once

#include <cstdint>
#include <functional>

#include "assets/lent_layouts.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/shared/player_avatars.h"

namespace engine {
class Sprite;
}

namespace game {

class RaceAvatarRetriever {
 public:
  struct AvatarInfo {
    Sprite* avatar = nullptr;  // may be none
    EnumPlayerAvatarFrame frame = EnumPlayerAvatarFrame::Default;
    std::uint32_t player_id = 0;
    const ProtoGvntPlayerAvatar* proto = nullptr;  // of an avatar that is an item
  };
  using FindProto = std::function<const ProtoGvntPlayerAvatar*(EnumPlayerAvatar)>;

  void Retrieve(std::uint32_t player_id, EnumPlayerAvatar avatar, EnumPlayerAvatarFrame frame) const;
  static void OnPullablePrefabUsed(SceneObject& instance) { lent_layouts.Add(instance); }
  static void Release() { lent_layouts.GiveBack(); }

  FindProto GetAvatarProto;
  std::function<void(const AvatarInfo&)> OnAvatarRetrieved;  // perhaps long after

 private:
  inline static LentLayouts lent_layouts;
};

}  // namespace game
