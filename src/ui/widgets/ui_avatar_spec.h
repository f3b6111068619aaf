// UIAvatarSpec describes a posed character that a window shows beside its content.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "assets/assets.h"

namespace game {

struct UIAvatarSpec {
  // Each character has its clips in a folder of its own; these take their short names.
  static UIAvatarSpec Rire(const std::string& clip, const std::string& idle_clip = {}) {
    return {"@characters/rire", "rire_avatars/rire_avatar@" + clip, WithFolder("rire_avatars/rire_avatar@", idle_clip)};
  }
  static UIAvatarSpec Veraz(const std::string& clip, const std::string& idle_clip = {}) {
    return {"@characters/veraz", "veraz_mid_avatars/veraz_avatar@" + clip,
            WithFolder("veraz_mid_avatars/veraz_avatar@", idle_clip)};
  }
  // With the nestling in his hand, which has clips of the same names.
  static UIAvatarSpec RireWithBird(const std::string& clip) {
    UIAvatarSpec spec = Rire(clip);
    spec.hand_id = "Left";
    spec.hand_item = "@item/hand/little_yellow_bird";
    spec.hand_item_clip = "birds/little_yellow_bird_avatar@" + clip;
    return spec;
  }

  void AddAssetsToPreload(std::vector<Assets::PreloadRequest>& requests) const;
  std::string CharacterPrefab() const;  // the character's own layout for emotions; empty for an unknown character

  std::string character_strid;
  std::string clip_name;
  std::string clip_name_idle;  // what it does after the clip; may be empty
  std::string hand_id, hand_item, hand_item_clip;

 private:
  static std::string WithFolder(const char* folder, const std::string& clip) {
    return clip.empty() ? clip : folder + clip;
  }
};

// A window whose avatar is loaded before it shows.
class UIWindowWithAvatar {
 public:
  virtual UIAvatarSpec GetAvatarSpec() const = 0;

 protected:
  ~UIWindowWithAvatar() = default;
};

}  // namespace game
