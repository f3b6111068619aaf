// Breath makes a figure breathe and blink, whatever it does besides. Each figure has a rhythm of its own, so that those
// who stand side by side don't blink together.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class Breath final : public Component {
 public:
  static constexpr const char* NAME = "breath";
  static void Fields(auto& field) {
    field("chest", &Breath::chest);
    field("eyes", &Breath::eyes);
    field("lids", &Breath::lids);
  }

  void OnEnabled() override;
  void Update() override;
  void Rebind(const CloneMap& map) override;

  // No clip leads the scales of these two, nor whether the lids are shown.
  Ref<SceneObject> chest;  // none where a breath would be too small to be seen
  Ref<SceneObject> eyes;   // has a child for each way to look, of which a clip shows one, or none
  Ref<SceneObject> lids;

 private:
  void Breathe(float seconds);
  void Blink(float seconds);

  float breath = 0;       // 0 to 1, from one to the next
  float until_blink = 0;  // seconds; below 0 the eyes are closing and opening
};

}  // namespace game
