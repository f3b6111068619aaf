// UIWinStreakHelper decides when a win streak shows itself: with its welcome in the house, and with the warning of what
// a lost level costs.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class IWinStreak;
struct ConfUIM3FailedBubble;

class UIWinStreakHelper {
 public:
  // CheckShowFullscreenDialog shows the welcome once for each streak. True when nothing else should come now.
  static bool CheckShowFullscreenDialog(IWinStreak& streak);

  static std::string FindFailedBubbleLayout(const ConfUIM3FailedBubble& conf, std::uint32_t win_streak_id);
  static SceneObject* TryShowFailedBubble(const ConfUIM3FailedBubble& conf, SceneObject& root, IWinStreak* streak);
  static bool ShowFailedBubbleIfNecessary(SceneObject& failed_bubble, IWinStreak* streak);
};

}  // namespace game
