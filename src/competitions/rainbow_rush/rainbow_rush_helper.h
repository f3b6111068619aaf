// UIRainbowRushHelper decides when a rainbow rush takes the screen by itself: at the end of a race, to welcome the
// player, and to remind of a race. It also warns of the points that go with a lost level.
#pragma once

#include <cstdint>
#include <string>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class RainbowRush;
struct ConfUIM3FailedBubble;

struct UIRainbowRushHelper {
  inline static bool hold_check_fullscreen_dialog = false;
  // True when nothing else should come now.
  static bool CheckFullscreenDialog();

  static bool HasEndlessLives(const SettledItems& reward, std::uint32_t seconds = 0);  // for at least so long
  // Invitation promises an hour only if a race lasts that long, and endless lives only if its reward has them until
  // the end.
  static std::string Invitation(std::uint32_t duration, const SettledItems& reward);

  // TryShowFailedBubbleRainbowRush returns null for a player who has nothing to lose.
  static SceneObject* TryShowFailedBubbleRainbowRush(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                     const RainbowRush* rush);
};

}  // namespace game
