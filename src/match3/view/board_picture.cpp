#include "match3/view/board_picture.h"

#include <algorithm>
#include <cmath>

#include "engine/base/easing.h"
#include "engine/canvas/raw_image.h"
#include "engine/drawing/texture.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/ui.h"

namespace game {
namespace {

constexpr float LARGEST_CELL = 0.147f;  // of the window's shorter side, or a small board would have huge pieces
constexpr float TIME_TO_STEP_BACK = 0.25f;
constexpr float TIME_TO_COME_FORWARD = 1.2f;  // so slow that the player's eyes go along

// Through another lens, rounding finds the room a little elsewhere. All windows would be placed anew in every frame.
bool IsNear(const Camera::Lens& a, const Camera::Lens& b) {
  return std::abs(a.zoom - b.zoom) + (a.middle - b.middle).Length() < 0.0005f;
}

}  // namespace

void BoardPicture::Show(Camera& board_camera, Camera& window_camera, RectTransform& room,
                        RectTransform& room_below_speech, Vec2 cells) {
  board_camera_ = &board_camera;
  window_camera_ = &window_camera;
  room_ = &room;
  room_below_speech_ = &room_below_speech;
  cells_ = cells;
  board_camera.layer_mask = LayerMask({"m3"});
  board_camera.background = {0, 0, 0, 0};
  window_camera.layer_mask &= ~LayerMask({"m3", "tutorial_mask"});
  LateUpdate();
}

void BoardPicture::LateUpdate() {
  if (!board_camera_ || !window_camera_) return;
  MakeWayForSpeech();
  if (const Camera::Lens lens = LensForRoom(); !IsNear(lens, window_camera_->GetLens())) window_camera_->SetLens(lens);
  if (!IsSteppingBack()) aimed_through_ = window_camera_->GetLens();
  const Rect pixels = window_camera_->PixelRect();
  const int width = std::max(1, int(std::lround(pixels.width)));
  const int height = std::max(1, int(std::lround(pixels.height)));
  if (!texture)
    texture = std::make_unique<RenderTexture>(width, height);
  else if (texture->Width() != width || texture->Height() != height)
    texture->Resize(width, height);
  texture->Pixels().may_wait = true;  // unless it is shaken, it lies where the camera sees it
  board_camera_->target = texture.get();
  board_camera_->SetSize(window_camera_->Size());
  board_camera_->SetLens(window_camera_->GetLens());
  if (auto* image = Owner().Get<RawImage>()) image->texture = texture.get();
}

// Nobody aims as fast as the board steps back: meanwhile a press is meant for where the pieces lay before.
Vec2 BoardPicture::PointAimedAt(Vec2 screen) const {
  const Vec2 seen = window_camera_->WorldToViewport(window_camera_->ScreenToWorld(screen)).XY();
  const Vec2 from_middle = seen - aimed_through_.middle, view = View() / aimed_through_.zoom;
  return window_camera_->Placement().Position().XY() + Vec2{from_middle.x * view.x, from_middle.y * view.y};
}

// MakeWayForSpeech moves no piece away from under a finger, which would swap it.
void BoardPicture::MakeWayForSpeech() {
  if (Input::Get().ButtonIsDown() || !Input::Get().Touches().empty()) return;
  if (UI::Exists<UITutorialBubble>(UI::Any)) stays_back_ = true;
  const float delta = Scenes::Get().clock.delta;
  stepped_back_ += stays_back_ ? delta / TIME_TO_STEP_BACK : -delta / TIME_TO_COME_FORWARD;
  stepped_back_ = Clamp01(stepped_back_);
}

// The board comes forward again with a move, while the pieces fall, and not when the player is about to make one. The
// cat often has more to say after the move that ends her lesson.
void BoardPicture::OnMove() {
  stays_back_ = UI::Exists<UITutorialBubble>(UI::Any);
}

bool BoardPicture::IsSteppingBack() const {
  return stays_back_ && stepped_back_ < 1;
}

Vec2 BoardPicture::View() const {
  return window_camera_->HalfExtents() * (2 * window_camera_->GetLens().zoom);
}

// The room lies in the window, which looks the same through any lens. The board leaves its middle only if it must.
Camera::Lens BoardPicture::LensForRoom() const {
  if (!room_ || !room_below_speech_) return {};
  const std::array<Vec3, 4> corners = room_->WorldCorners();
  const Vec2 low = window_camera_->WorldToViewport(corners[0]).XY();
  const Vec2 high = window_camera_->WorldToViewport(corners[2]).XY();
  const Vec2 view = View();
  const float top = Lerp(high.y, window_camera_->WorldToViewport(room_below_speech_->WorldCorners()[2]).y,
                         Ease(Easing::QuadraticEaseInOut, stepped_back_));
  const Vec2 room{(high.x - low.x) * view.x, (top - low.y) * view.y};
  if (!(room.x > 0 && room.y > 0)) return {};  // nothing is seen
  const float zoom = std::min({room.x / cells_.x, room.y / cells_.y, LARGEST_CELL * std::min(view.x, view.y)});
  const Vec2 middle = (low + high) / 2;
  return {zoom, {middle.x, std::min(middle.y, top - cells_.y * zoom / view.y / 2)}};
}

void BoardPicture::OnDisabled() {
  if (window_camera_) window_camera_->SetLens({});
}

void BoardPicture::OnDestroyed() {
  if (board_camera_) board_camera_->target = nullptr;
}

}  // namespace game
