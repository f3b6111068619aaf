// Celebrations of the clubs' tournaments: the tea party that is ready, and a cup for the club after a won level.
#pragma once

#include <functional>
#include <string>

#include "common/settled_items.h"
#include "engine/input/pointer_events.h"
#include "engine/motion/animator.h"
#include "ui/windows/ui_window_base.h"

namespace game {

struct M3ConfLevel;

// A tap pours the tea, and then the rewards show.
class UITmntChestCongrats final : public UIWindowBase, public PointerClickHandler {
 public:
  static constexpr const char* NAME = "UITmntChestCongrats";
  static constexpr NameHash AnimPourTea{"pour_tea"}, AnimTeaOpened{"tea_opened"};

  static void Open(std::string message, SettledItems rewards, std::function<void()> on_close);

  void Start() override;
  void Update() override;
  void OnPointerClick(PointerEvent&) override { OnBackgroundClick(); }
  void OnBackgroundClick() override;

  std::string message;
  SettledItems rewards;
  std::function<void()> on_close;  // when the rewards have landed

 private:
  bool is_poured = false;
};

// Goes by itself. It is registered as a row for each difficulty.
class UITmntClubsWinCup final : public UIWindowBase {
 public:
  static const WindowClass* SelectType(const M3ConfLevel& level);

  void Start() override;

 private:
  Task<void> WaitShown();
};

}  // namespace game
