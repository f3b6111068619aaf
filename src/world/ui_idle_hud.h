// The window that lies over the world while nothing else does: the player's stocks and the way to everything.
#pragma once

#include <memory>

#include "engine/engine_ns.h"
#include "engine/label.h"
#include "match3/mode/btn_play_next_level.h"
#include "ui/ui_window_base.h"

namespace game {

class UIIdleHud final : public UIWindowBase {  // stub: everything but the play button, the coins, the stars and the lives
 public:
  static constexpr const char* kName = "UIIdleHud";

  void Start() override;
  void Update() override;
  void OnBackgroundClick() override {}
  bool OnAndroidBack() override { return false; }
  bool CanBeTop() const override { return false; }

 private:
  void ShowLives();

  std::unique_ptr<BtnPlayNextLevel> play_button;
  Ref<Label> lives, lives_time;
};

void RegisterWorld();  // its windows, once at start-up

}  // namespace game
