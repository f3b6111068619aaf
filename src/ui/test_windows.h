// A running interface for tests of windows, and windows that write down what happens to them.
#pragma once

#include "engine/engine_ns.h"
#include "engine/harness.h"
#include "ui/ui.h"

namespace game {

class TestUi : public Harness {
 public:
  TestUi() {
    Assets::Init();
    UI::Init();
    SceneObject::Create("game").Add<Ticker>();
  }
  ~TestUi() {
    UI::Shutdown();
    UI::CloseAllImmediately();
    while (!UI::input_enabled()) UI::EnableInput(true);
    while (UI::in_animation()) UI::InAnimation(false);
  }

 private:
  struct Ticker : Component {
    void Update() override { UI::Tick(); }
  };
};

class TestWindow : public UIWindowBase {};

}  // namespace game
