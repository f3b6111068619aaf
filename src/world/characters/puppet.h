// Puppet makes a flat figure stand in the isometric world. The character's object moves and turns as a body would, and
// so does its unseen "head". The figure keeps facing the camera and mirrors itself, or just its face, to follow them.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class Puppet final : public Component {
 public:
  static constexpr const char* NAME = "puppet";
  static void Fields(auto& field) {
    field("figure", &Puppet::figure);
    field("size", &Puppet::size);
    field("head", &Puppet::head);
    field("neck", &Puppet::neck);
  }

  bool FacesLeft() const { return faces_left; }

  void OnEnabled() override { Face(); }
  void Update() override;
  void BeforeDraw() override { Face(); }
  void Rebind(const CloneMap& map) override;

  Ref<SceneObject> figure;  // drawn looking to the right
  Ref<SceneObject> head;    // which a focus turns
  Ref<SceneObject> neck;    // the bone of the figure that follows the head; no clip leads it
  float size = 1;

 private:
  void Face();

  bool faces_left = false;
};

}  // namespace game
