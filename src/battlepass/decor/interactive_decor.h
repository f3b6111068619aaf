// Decor of the seasons that has a scene of its own, which a tap offers to watch.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/input/pointer_events.h"
#include "engine/scene/component.h"

namespace game {

// BattlePassInteractiveDecor lies on a decor that has a scene of its own.
class BattlePassInteractiveDecor final : public Component {
 public:
  static constexpr const char* NAME = "battle_pass_interactive_decor";
  static void Fields(auto& field) { field("cutscene", &BattlePassInteractiveDecor::cutscene); }

  inline static bool allow = true;  // lessons forbid it

  std::string cutscene;  // its record
};

// BattlePassInteractiveDecorHandler lies on such an object outside of a placeholder, and hears the quick taps.
class BattlePassInteractiveDecorHandler final : public Component,
                                                public PointerDownHandler,
                                                public PointerUpHandler,
                                                public DragHandler {
 public:
  static constexpr const char* NAME = "battle_pass_interactive_decor_handler";
  static constexpr float MAX_DRAG = 50;  // pixels
  static void Fields(auto&) {}

  void OnPointerDown(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

  inline static bool enable = true;

 private:
  bool down = false;
};

}  // namespace game
