// FlyingPicture is gone when the routine that lets it fly ends, however it ends.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class FlyingPicture {
 public:
  explicit FlyingPicture(SceneObject& picture) : picture(&picture) {}
  FlyingPicture(const FlyingPicture&) = delete;
  ~FlyingPicture() {
    if (picture) picture->Destroy();
  }

  SceneObject& operator*() const { return *picture; }
  SceneObject* operator->() const { return picture.Get(); }

 private:
  const Ref<SceneObject> picture;
};

}  // namespace game
