// Bubble is a speech bubble over a character: it follows the speaker, and stays on the screen.
#pragma once

#include <memory>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace engine {
class Camera;
}

namespace game {

class Configs;
class CutscenePlayer;
struct CutsceneTimelineBubble;

class Bubble final : public Component {
 public:
  // False while what the character says would not show.
  static bool IsHeard(const SceneObject& character, const Camera& scene_camera);

  // UpdateState is called in every tick of the node. The first camera draws the bubble, the second the character.
  void UpdateState(CutsceneTimelineBubble& bubble, const SceneObject& character, const Camera& camera,
                   const Camera& scene_camera, Configs& configs);
  void Hide();

  std::weak_ptr<const CutscenePlayer> user;  // none: it is free

 private:
  void Show(CutsceneTimelineBubble& bubble, Configs& configs);
  void FitToScreen();

  const CutsceneTimelineBubble* shown = nullptr;
};

}  // namespace game
