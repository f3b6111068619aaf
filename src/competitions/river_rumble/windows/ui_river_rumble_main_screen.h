// The river rumble's own screen: the river with all who cross it, and the way to the next level. After a level the same
// screen replays what the level has changed.
#pragma once

#include "ui/place.h"
#include "world/hud/hud_elements.h"

namespace game {

class RiverRumble;
class UIRiverRumbleContent;

class UIRiverRumbleMainScreenBase : public UIHudElements {
 public:
  void Start() override;
  void Update() override;
  void OnBackgroundClick() override;
  bool OnAndroidBack() override;

  RiverRumble* rr = nullptr;
  bool show_progress = false;
  bool is_in_idle = true;  // and not over the window before a level

 private:
  void ShowControls();
  void ShowPlayButton();
  void ShowContinueBtn();
  void OnClickClose();
  void OnPlay(LevelSequence* sequence, BonusLevels* bonus_levels);
  Task<void> WaitOpened();
  void Opened();

  Place Control(const std::string& name) { return Part("ui_safe_area/" + name); }

  Ref<UIRiverRumbleContent> content;
};

class UIRiverRumbleMainScreen final : public UIRiverRumbleMainScreenBase {
 public:
  static constexpr const char* NAME = "UIRiverRumbleMainScreen";
};

class UIRiverRumbleMainProgress final : public UIRiverRumbleMainScreenBase {
 public:
  static constexpr const char* NAME = "UIRiverRumbleMainProgress";
};

}  // namespace game
