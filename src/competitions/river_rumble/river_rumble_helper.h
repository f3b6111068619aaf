// Helpers that the river rumble's windows share: sounds, the player as one of the participants, the warning before a
// level is given up, and what a campaign adds to the prize.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "records/competitions/river_rumble.h"
#include "ui/place.h"

namespace game {

class RiverRumble;
enum class EnumIconDisplayMode : std::int32_t;
struct ConfUIM3FailedBubble;

struct UIRiverRumbleHelper {
  static constexpr const char* PANEL = "object_pivot/object_anim/";  // of all dialogs

  static void PlaySoundAppearGoldPile();
  static void PlaySoundAppearAvatars();
  static void PlaySoundFailAvatars();
  static void PlaySoundJumpCompleteAvatar();  // one of ten
  static void PlaySoundTapGoldPile();
  static void PlaySoundTapWaterlily();

  static RiverRumbleParticipant MakeOwnParticipant();
  static SceneObject* TryShowFailedBubble(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                          const RiverRumble* rumble);
  // SetupConditionalReward shows the reward in the object's "advent_icon", with "advent_vfx" if it has that.
  static void SetupConditionalReward(Place object, std::uint32_t place, EnumIconDisplayMode mode);
};

}  // namespace game
