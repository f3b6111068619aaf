// VideoPlayer is what cutscenes need of a device's video playback. A desktop has none: its player answers every clip
// with an error, and the cutscene goes on behind the video.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace engine {
class Camera;
}

namespace game {

// VideoPlayer plays while it is prepared and enabled.
class VideoPlayer : public Component {
 public:
  static VideoPlayer& On(SceneObject& object);  // the one that the object has, or else the device's

  // The picture covers all that the camera sees, cropped, behind what it draws.
  virtual void Load(const std::string& clip, Camera& camera) = 0;
  virtual void Prepare() = 0;  // in the background, up to its first frame
  virtual bool IsPrepared() const = 0;
  virtual void Seek(double seconds) = 0;

  bool loops = false;
  float speed = 1;
  float alpha = 1;
  Event<> OnError;  // never inside one of the calls above
};

}  // namespace game
