// LongClickHandler calls back once when its object has been held for a while, with the finger still down.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/input/pointer_events.h"
#include "engine/scene/scene.h"

namespace game {

class LongClickHandler final : public Component, public PointerDownHandler, public PointerUpHandler {
 public:
  static constexpr const char* NAME = "long_click";
  static void Fields(auto& field) { field("hold_time", &LongClickHandler::required_hold_time); }

  void Reset() {
    pointer_is_down = false;
    pointer_down_timer = 0;
  }

  void OnPointerDown(PointerEvent&) override { pointer_is_down = true; }
  void OnPointerUp(PointerEvent&) override { Reset(); }
  void OnDisabled() override { Reset(); }  // it won't hear of the release
  void Update() override {
    if (!pointer_is_down) return;
    pointer_down_timer += Scenes::Get().clock.delta;
    if (pointer_down_timer < required_hold_time) return;
    if (OnLongClick) OnLongClick();
    Reset();
  }

  float required_hold_time = 1;
  std::function<void()> OnLongClick;

 private:
  bool pointer_is_down = false;
  float pointer_down_timer = 0;
};

}  // namespace game
