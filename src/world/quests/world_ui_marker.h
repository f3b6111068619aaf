// WorldUIMarker keeps its window over an object of the world, wherever the camera looks, and closes it when the object
// is gone.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "ui/place.h"

namespace engine {
class Camera;
}

namespace game {

class UIWindowBase;

class WorldUIMarker final : public Component {
 public:
  static constexpr float BASE_SCALE = 0.0131451f;  // units of the windows' camera for one of a canvas

  // Init with `adjust_scale` lets the marker shrink as the player zooms out.
  void Init(SceneObject* object, Vec3 offset, bool adjust_scale);
  void Init(SceneObject* object, float y_offset, bool adjust_scale) {
    Init(object, Vec3{0, y_offset, 0}, adjust_scale);
  }

  // PutOver is for a mark that waits to be tapped: it lies below all windows, and in nobody's way.
  static void PutOver(SceneObject* object, float y_offset, UIWindowBase& mark);
  // A location's parts are instances, and carry that in their names.
  static std::string PathToInstance(std::string configured_path);

  bool IsWorking() const { return bool(poi); }
  Vec3 GetWorldPosition() const;

  void LateUpdate() override;

 private:
  void Place();
  void SetScale(float zoom);

  Ref<SceneObject> poi;
  bool adjust_scale = false;
  Ref<Camera> world_camera;
  Vec3 world_offset;
  float local_z = 0;
  float reference_cam_orth_size = 0;
};

}  // namespace game
