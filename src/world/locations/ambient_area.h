// AmbientArea loops a sound that is loud where the camera looks at its boxes, and fades with the distance from them.
#pragma once

#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {
class AudioSource;
}

namespace game {

class GlobalAudioListenerGuard;

// AmbientArea is made of the box colliders on and below it; one that is turned by 90 degrees about x lies on the
// ground.
class AmbientArea final : public Component {
 public:
  static constexpr const char* NAME = "ambient_area";
  static void Fields(auto& field) {
    field("sound", &AmbientArea::prefab);
    field("max_length", &AmbientArea::max_length);
  }

  float VolumeAt(Vec3 listener) const;

  void Start() override;
  void LateUpdate() override;
  void OnDisabled() override { StopPlay(); }

  std::string prefab;
  float max_length = 3;  // from a box to where nothing is heard

 private:
  struct Box {
    float DistanceTo(Vec3 point) const;
    Vec3 middle, half_size;
  };

  static bool MayPlay();
  void Play(float volume);
  void StopPlay();

  Ref<GlobalAudioListenerGuard> guard;
  std::vector<Box> all_bounds;
  Ref<AudioSource> snd;  // none: it doesn't play
  float loudest = 0;
};

}  // namespace game
