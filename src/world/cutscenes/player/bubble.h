// Bubble is a speech bubble over a character, or beside their head where it would hide a face: it follows the speaker,
// and stays on the screen.
#pragma once

#include <memory>
#include <optional>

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
  // False while what the character says would not show. Small talk is what people say between two tasks.
  static bool IsHeard(const SceneObject& character, const Camera& scene_camera, bool is_small_talk);

  // UpdateState is called in every tick of the node. The first camera draws the bubble, the second the character.
  void UpdateState(CutsceneTimelineBubble& bubble, const SceneObject& character, const Camera& camera,
                   const Camera& scene_camera, Configs& configs);
  void Hide();

  std::weak_ptr<const CutscenePlayer> user;  // none: it is free

 private:
  struct View;
  enum class PlaceAtHead { Above, Left, Right };

  void Show(CutsceneTimelineBubble& bubble, Configs& configs);
  void ChoosePlace(const SceneObject& speaker, const View& view, Vec3 point);  // for as long as it is shown
  void Stand(PlaceAtHead where, const SceneObject& speaker, const View& view, Vec3 point);
  void PointAt(float x);
  float ArrowMargin() const;  // from the bubble's sides
  void FitToScreen();

  const CutsceneTimelineBubble* shown = nullptr;
  PlaceAtHead place = PlaceAtHead::Above;
  std::optional<bool> reaches_over_head;  // as long as it is shown: heads move as people breathe
};

}  // namespace game
