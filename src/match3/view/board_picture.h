// BoardPicture shows the board in its window: a camera beside the window's own draws it into a texture, point for point
// what lies behind the window, so that the picture can be shaken without the board. The window's camera looks at the
// board through a lens that lets it fill the room between the panels. The cat speaks above the board, which steps back
// below her bubble if that would cover it, and comes forward again with a later move.
#pragma once

#include <memory>

#include "engine/base/engine_ns.h"
#include "engine/canvas/rect_transform.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/render_texture.h"
#include "engine/scene/component.h"

namespace game {

class BoardPicture : public Component {
 public:
  BoardPicture() = default;
  BoardPicture(const BoardPicture& other) : Component(other) {}

  void Show(Camera& board_camera, Camera& window_camera, RectTransform& room, RectTransform& room_below_speech,
            Vec2 cells);
  Vec2 PointAimedAt(Vec2 screen) const;  // on the board
  void OnMove();                         // of the player

  void LateUpdate() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void MakeWayForSpeech();
  bool IsSteppingBack() const;
  Vec2 View() const;  // of the window's camera without a lens
  Camera::Lens LensForRoom() const;

  Ref<Camera> board_camera_, window_camera_;
  Ref<RectTransform> room_, room_below_speech_;
  Vec2 cells_;                  // what must fit in
  bool stays_back_ = false;     // below the bubble, or where it was
  float stepped_back_ = 0;      // 1: all the way
  Camera::Lens aimed_through_;  // what the player saw when aiming
  std::unique_ptr<RenderTexture> texture;
};

}  // namespace game
