// Invites the player into a race, or says when the next one begins.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class RainbowRush;

class UIRainbowRushWelcome final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIRainbowRushWelcome";
  // on_close is called when the table of a race that begins here closes.
  static void Open(RainbowRush& rush, bool wait_other_ui, std::function<void()> on_close = {});

  // Begins a race. Then its table opens, before the first one with a greeting.
  struct JoinOptions {
    std::function<void()> on_close;  // of the table
    std::function<void()> on_failed;
    bool wait_other_ui = true;
  };
  static Task<void> Join(Ref<RainbowRush> rush, JoinOptions options);

  void Start() override;
  void OnBackgroundClick() override { Dismiss(); }
  bool OnAndroidBack() override {
    Dismiss();
    return true;
  }

  RainbowRush* rush = nullptr;  // there before the window starts
  std::function<void()> on_table_close;

 private:
  static constexpr const char* PANEL = "object_pivot/object_anim/";
  Place PanelPart(const char* path) { return Part(std::string(PANEL) + path); }
  void UpdateText();
  std::string GetMessage() const;
  void Next();
  void Dismiss();  // the very first race begins all the same
  void TryJoin();

  bool is_race_cooldown = false, can_join = true;  // as the texts say
};

}  // namespace game
