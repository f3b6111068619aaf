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
  static constexpr const char* kName = "UIGvntGeoSocietyHud";
};

class UIDefGeoSocietyHud final : public UIIdleHudExt {
 public:
  static constexpr const char* kName = "UIDefGeoSocietyHud";
};

class UIGeoSocietyAreaMarker final : public UIWindowBase {
 public:
  static constexpr const char* kName = "UIGeoSocietyAreaMarker";
};

class UIGeoSocietyAreaMarkerWithDecorProgress final : public UIWindowBase {
 public:
  static constexpr const char* kName = "UIGeoSocietyAreaMarkerWithDecorProgress";
};

class UIGeoSocietyChoseTheme final : public UIWindowBase {
 public:
  static constexpr const char* kName = "UIGeoSocietyChoseTheme";

  static void Open(bool /*tutorial_mode*/) {}  // themes are chosen in the square itself
};

// Dims the screen but for one part of the quests' windows, of which a lesson speaks.
class UIGvntQuestsTutorialMask final : public UIWindowBase {
 public:
  static constexpr const char* kName = "UIGvntQuestsTutorialMask";

  void SetMode(EnumGvntQuestTutorialMask mode);
};

}  // namespace game
