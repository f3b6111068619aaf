// A large picture of a location comes out of the dark, drifts across the screen and goes dark again; then the dark
// lifts from the scene behind it. All of it follows from one time between 0 and 1, which its driver sets.
#pragma once

#include <vector>

#include "engine/base/easing.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/curve_field.h"

namespace engine {
class Image;
class RectTransform;
}  // namespace engine

namespace game {

class UIIntroLocationPanAnimation final : public Component {
 public:
  enum class Easing { None = 0, In = 1, Out = 2, InOut = 3 };
  struct Keyframe {
    float time = 0;
    Vec2 position;
    float scale = 1;
    Easing easing = Easing::None;
  };

  static constexpr const char* NAME = "intro_location_pan";
  static void Fields(auto& field) {
    using Pan = UIIntroLocationPanAnimation;
    field("position_start", &Pan::position_start);
    field("position_end", &Pan::position_end);
    field("position_curve", &Pan::position_curve);
    field("scale_start", &Pan::scale_start);
    field("scale_end", &Pan::scale_end);
    field("scale_curve", &Pan::scale_curve);
    field("fade_fraction_start", &Pan::fade_fraction_start);
    field("fade_fraction_end_out", &Pan::fade_fraction_end_out);
    field("fade_fraction_end_in", &Pan::fade_fraction_end_in);
  }

  void Sample(float time);
  void SetBlackoutAlpha(float alpha);
  void LookupKeyframes(float pan_t, Keyframe& prev, Keyframe& next) const;
  static engine::Easing GetEasing(Easing easing);

  void OnCreated() override;
  void Update() override { Sample(t); }

  std::vector<Keyframe> keyframes;
  Vec2 position_start, position_end;
  Curve position_curve = Curve::Linear();
  float scale_start = 1, scale_end = 1;
  Curve scale_curve = Curve::Linear();
  float fade_fraction_start = 0.1f;    // shares of the time: out of the dark,
  float fade_fraction_end_out = 0.1f;  // into it,
  float fade_fraction_end_in = 0.1f;   // and out of it without the picture
  float t = 0;

 private:
  void Show(bool picture, float pan_t, float dark);

  Ref<RectTransform> root;
  Ref<SceneObject> backdrop, location;
  Ref<Image> blackout;
};

}  // namespace game
