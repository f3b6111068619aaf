// ScreenTrackOnEnable tells the statistics which screen the player is on whenever its object is shown.
#pragma once

#include "analytics/stats_util.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class ScreenTrackOnEnable final : public Component {
 public:
  static constexpr const char* NAME = "screen_track";
  static void Fields(auto& field) { field("screen", &ScreenTrackOnEnable::screen); }

  void OnEnabled() override { StatsUtil::SetScreen(static_cast<EnumScreenFunnel>(screen)); }

  int screen = 0;  // an EnumScreenFunnel
};

}  // namespace game
