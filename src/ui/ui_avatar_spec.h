// UIAvatarSpec describes a posed character that a window shows beside its content.
#pragma once

#include <vector>

#include "assets/assets.h"

namespace game {

struct UIAvatarSpec {
  void AddAssetsToPreload(std::vector<Assets::PreloadRequest>&) const {}  // stub: the character's layout and clips
};

// A window whose avatar is loaded before it shows.
class UIWindowWithAvatar {
 public:
  virtual UIAvatarSpec GetAvatarSpec() const = 0;

 protected:
  ~UIWindowWithAvatar() = default;
};

}  // namespace game
