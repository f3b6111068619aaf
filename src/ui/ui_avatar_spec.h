// UIAvatarSpec describes a posed character that a window shows beside its content.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "assets/assets.h"

namespace game {

struct UIAvatarSpec {
  static UIAvatarSpec Rire(std::string clip, std::string idle_clip = {}) {
    return {"Rire", std::move(clip), std::move(idle_clip)};
  }

  void AddAssetsToPreload(std::vector<Assets::PreloadRequest>&) const {}  // stub: the character's layout and clips

  std::string character, clip;
  std::string idle_clip;  // what it does after the clip
};

// A window whose avatar is loaded before it shows.
class UIWindowWithAvatar {
 public:
  virtual UIAvatarSpec GetAvatarSpec() const = 0;

 protected:
  ~UIWindowWithAvatar() = default;
};

}  // namespace game
