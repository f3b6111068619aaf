// A running interface for tests of windows.
//
//   TestUi game;
//   auto& window = game.Open<UIGift>();
//   game.Tap("panel/take_btn");
#pragma once

#include <string>

#include "engine/base/data.h"
#include "engine/base/engine_ns.h"
#include "engine/content/layout.h"
#include "engine/motion/animator.h"
#include "testing/harness.h"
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
    while (UI::in_animation()) UI::InAnimation(false);
    while (!UI::input_enabled()) UI::EnableInput(true);
  }

  // Open waits until the window's opening animation has played.
  template <class T>
  T& Open(UI::UIWindowInitializer<T> init = {}) {
    UI::OpenAsync<T>({.init = std::move(init)}).Forget();
    StepUntil([] { return UI::Find<T>() != nullptr; });
    Step(0.5f);
    return *UI::Find<T>();
  }

  // A canvas with these children, as a layout writes them, for widgets that need no window.
  SceneObject& Build(const std::string& children) {
    SceneObject& root = SceneObject::Create("widgets");
    const std::string layout = R"({"canvas": {}, "canvas_scaler": {}, "raycaster": {}, "children": )" + children + "}";
    ApplyLayout(root, Data::Parse(layout), "a test's widgets");
    return root;
  }

 private:
  struct Ticker : Component {
    void Update() override { UI::Tick(); }
  };
};

// Gives a window animation states of its own; for pre_init.
inline void Animate(UIWindowBase& window, const char* states) {
  window.Owner().GetOrAdd<Animator>().SetSource(Data::Parse(states));
}

}  // namespace game
