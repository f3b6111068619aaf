// IndicatorAnimation fills a row of pictures one after another while a finger is held.
#pragma once

#include <vector>

#include "engine/base/curve.h"
#include "engine/base/engine_ns.h"
#include "engine/canvas/image.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"

namespace game {

class IndicatorAnimation final : public Component {
 public:
  static constexpr const char* NAME = "indicator_animation";
  static void Fields(auto& field) { field("images", &IndicatorAnimation::images); }

  bool IsComplete() const { return progress >= float(images.size()); }
  Vec3 GetScale(float fill) const { return Vec3::One() * scale.At(fill); }

  Curve tween = Curve::Linear();            // progress by time
  Curve scale = Curve::Linear(0, 1, 1, 1);  // by how full a picture is
  std::vector<Ref<Image>> images;
  bool is_play = false;
  float timer = 0;
  float progress = 0;  // full pictures
  float long_tap_threshold_sec = 0.6f;
  float appear_delay = 0.05f;

  void OnEnabled() override;
  void Update() override;
  void Rebind(const CloneMap& map) override {
    for (auto& image : images) image = map(image);
  }
};

}  // namespace game
