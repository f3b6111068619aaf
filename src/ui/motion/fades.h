// These components fade the image on their object once, in game time.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/canvas/image.h"
#include "engine/scene/component.h"

namespace game {

// UIFadeIn fades from nothing to the alpha that the object was given; then the component removes itself.
class UIFadeIn final : public Component {
 public:
  static constexpr const char* NAME = "fade_in";
  static void Fields(auto& field) { field("time", &UIFadeIn::fade_in_time); }

  float fade_in_time = 0;
  float current_time = 0;
  float target_alpha = 0;
  Ref<Image> image;

  void OnCreated() override;
  void Start() override;
  void Update() override;

 private:
  void Hide();
};

// UIFadeOut shows the image fully while the delay lasts, then fades it from its own alpha to nothing.
class UIFadeOut final : public Component {
 public:
  static constexpr const char* NAME = "fade_out";
  static void Fields(auto& field) {
    field("delay", &UIFadeOut::delay);
    field("time", &UIFadeOut::fade_out_time);
  }

  float delay = 0;
  float fade_out_time = 0;
  float current_time = 0;
  float start_alpha = 0;
  Ref<Image> image;

  void Start() override;
  void Update() override;
};

// UIFadeOutAndDestroy fades to nothing, and the object goes.
class UIFadeOutAndDestroy final : public Component {
 public:
  static constexpr const char* NAME = "fade_out_and_destroy";
  static void Fields(auto& field) { field("time", &UIFadeOutAndDestroy::fade_out_time); }

  float fade_out_time = 0;
  float current_time = 0;
  float start_alpha = 0;
  std::function<void()> on_destroy;
  Ref<Image> image;

  void Start() override;
  void Update() override;
};

}  // namespace game
