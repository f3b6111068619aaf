// This bench opens a window: it measures from the request until the window is set up, and the frame in which it first
// shows.
#include <memory>

#include "testing/harness.h"
#include "tools/bench/bench.h"
#include "ui/ui.h"

namespace {

using namespace game;

class Message final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "Message";
  static inline UIMeta Meta{.prefab = "ui/message_screen", .has_background_tint_ = true};
  void Start() override {
    Part("plate_anchor/plate_anim/text").Write("Hello");
    Part("plate_anchor/plate_anim/close_btn").OnPress([this] { CloseSelf(); });
  }
};

struct Interface {
  Harness game;
  Interface() {
    Assets::Init();
    UI::Init();
  }
};

Bench opening("opening and closing a window", [](Bench& bench) {
  auto running = std::make_shared<Interface>();
  bench.ours([running] {
    auto& window = UI::OpenSync<Message>();
    running->game.Step();
    window.CloseSelfImmediately();
    running->game.Step();
  });
});

}  // namespace
