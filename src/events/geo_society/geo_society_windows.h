// The other windows of the events that furnish the festival square.
#pragma once

#include "records/events/kinds_enums.h"
#include "world/hud/hud_elements.h"

namespace game {

class UIGeoSocietyMainBase : public UIIdleHudExt {
 public:
  bool OnAndroidBack() override { return false; }
};

class UIGvntGeoSocietyHud final : public UIGeoSocietyMainBase {
 public:
  static constexpr const char* NAME = "UIGvntGeoSocietyHud";
};

class UIDefGeoSocietyHud final : public UIIdleHudExt {
 public:
  static constexpr const char* NAME = "UIDefGeoSocietyHud";
};

class UIGeoSocietyAreaMarker final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIGeoSocietyAreaMarker";
};

class UIGeoSocietyAreaMarkerWithDecorProgress final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIGeoSocietyAreaMarkerWithDecorProgress";
};

class UIGeoSocietyChoseTheme final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIGeoSocietyChoseTheme";

  static void Open(bool /*tutorial_mode*/) {}  // themes are chosen in the square itself
};

// Dims the screen but for one part of the quests' windows, of which a lesson speaks.
class UIGvntQuestsTutorialMask final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIGvntQuestsTutorialMask";

  void SetMode(EnumGvntQuestTutorialMask mode);
};

}  // namespace game
