// AvatarSlots finds the avatars that a player may choose from, and fills the slots of a grid with them.
#pragma once

#include <vector>

#include "assets/lent_layouts.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/shared/player_avatars.h"
#include "ui/place.h"

namespace game {

struct AvatarChoice {
  EnumPlayerAvatar id;
  const ProtoGvntPlayerAvatar* proto = nullptr;  // of one that was won
};

class AvatarSlots final : public Component {
 public:
  static std::vector<AvatarChoice> FindAvatars();  // those that were won, then everybody's
  static void SortByNovelty(std::vector<AvatarChoice>& avatars);

  void Draw(SceneObject& picture, AvatarChoice avatar);  // hidden until it has come
  void FillAvatar(Place slot, AvatarChoice avatar);      // a tap picks it
  void Release() { lent_layouts.GiveBack(); }            // before they are drawn anew, and at the end

 private:
  static void RefreshSelection(Place slot, EnumPlayerAvatar id);

  LentLayouts lent_layouts;
};

}  // namespace game
