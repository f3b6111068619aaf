// UIAvatarSpec describes a posed character that a window shows beside its content; UIExtensions::SetAvatar
// (world/characters/avatars/avatars.h) puts it there. Clips are paths below the animations, and empty for none.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "assets/assets.h"
#include "engine/base/math.h"

namespace game {

struct ConfSpecialOfferBase;
struct CutsceneCustomizationHand;
struct ProtoCharacterAvatarPreset;

struct UIAvatarSpec {
  static constexpr const char* RIRE_DEFAULT_SKIN = "@item/skin/rire/rire_skin_default";

  // Each character has its clips in a folder of its own; these take their short names.
  static UIAvatarSpec Rire(const std::string& clip, const std::string& idle_clip = {}, std::string hand_id = {},
                           std::uint32_t hand_item_id = 0, std::string hand_item_clip = {});
  static UIAvatarSpec Veraz(const std::string& clip, const std::string& idle_clip = {});
  static UIAvatarSpec Cat(const std::string& clip);
  static UIAvatarSpec James(const std::string& clip, const std::string& idle_clip = {});
  static UIAvatarSpec Jos(const std::string& clip, const std::string& idle_clip = {});
  static UIAvatarSpec Hill(const std::string& clip, const std::string& idle_clip = {}, std::string hand_id = {},
                           std::uint32_t hand_item_id = 0, std::string hand_item_clip = {}, std::uint32_t dress_id = 0);
  static UIAvatarSpec Dedudov(const std::string& clip, const std::string& idle_clip = {});
  static UIAvatarSpec Slagger(const std::string& clip, const std::string& idle_clip = {}, std::uint32_t dress_id = 0);
  // RireWithBird has the nestling in her hand, with clips of the same names.
  static UIAvatarSpec RireWithBird(const std::string& clip);

  static UIAvatarSpec FromPreset(const ProtoCharacterAvatarPreset& preset);
  static UIAvatarSpec FromPreset(std::uint32_t preset_id);
  static UIAvatarSpec ForMarketingOffer(const ConfSpecialOfferBase* offer);  // also without an offer

  void FillCharacterPrefab();
  void AddAssetsToPreload(std::vector<Assets::PreloadRequest>& requests) const;
  bool HasHandItem() const { return hand_item_id != 0 && !hand_id.empty(); }
  std::vector<CutsceneCustomizationHand> ToCutsceneHands() const;

  std::string character_strid;
  std::string character_prefab;
  std::string clip_name;
  std::string clip_name_idle;  // what it does after the clip
  std::uint32_t override_skin_id = 0;
  std::uint32_t override_dress_id = 0;
  std::uint32_t hand_item_id = 0;
  std::string hand_id;
  std::string hand_item_clip;
  Vec3 local_pos;
  std::string reaction_clip_name;
};

// UIWindowWithAvatar is a window whose avatar is loaded before it shows.
class UIWindowWithAvatar {
 public:
  virtual UIAvatarSpec GetAvatarSpec() const = 0;

 protected:
  ~UIWindowWithAvatar() = default;
};

}  // namespace game
