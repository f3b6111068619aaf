/*
 * Setup claims a render layer, and Refresh makes the camera, moves everything below the object to
 * that layer and calls BeforeDraw, which fits texture and view to the box. The claims lie in a
 * static map that all instances share.
 */
#include "world/characters/avatars/texture_render.h"

#include <algorithm>
#include <cmath>

#include "common/object_tree.h"
#include "engine/canvas/raw_image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/device/screen.h"

namespace game {

void FitTextureToScreen(std::unique_ptr<RenderTexture>& texture, Vec2 reference_size) {
  constexpr Vec2 REFERENCE_SCREEN{1334, 750};
  const Vec2 screen = Screen::Get().Size();
  // The smaller ratio counts: on a screen of 2668 by 1000 it is min(2, 1.33), so a box 300 wide
  // gets 400 pixels.
  const Vec2 pixels = reference_size * std::min(screen.x / REFERENCE_SCREEN.x, screen.y / REFERENCE_SCREEN.y);
  const int width = std::max(int(std::lround(pixels.x)), 1), height = std::max(int(std::lround(pixels.y)), 1);
  if (!texture)
    texture = std::make_unique<RenderTexture>(width, height);
  else if (texture->Width() != width || texture->Height() != height)
    texture->Resize(width, height);
}

void TextureRender::Setup() {
  // Without this, a second Setup would find its own layer taken and claim another.
  MarkCurrentFree();
  current_texture = GetFreeIndex();
  Refresh();
}

std::size_t TextureRender::GetFreeIndex() {
  for (std::size_t index = 0; index < layers.size(); ++index)
    if (used_index.emplace(index, this).second) return index;
  // The shared layer stays in its first owner's name, so freeing this one later does not free
  // that.
  return 0;
}

void TextureRender::Refresh() {
  if (!render_camera) {
    render_camera = &SceneObject::Create("camera", &Owner()).Add<Camera>();
    render_camera->background = {0, 0, 0, 0};
  }
  const std::string& layer = layers.at(current_texture);
  render_camera->layer_mask = LayerMask({layer});
  SetLayerRecursive(Owner(), RenderLayer(layer), RenderLayer("lighting"));
  BeforeDraw();
}

// A window may be scaled and resized at any time, and what stands in it along with it.
void TextureRender::BeforeDraw() {
  if (!render_camera) return;
  auto& image = AsComponent<RawImage>(Owner());
  const Rect box = AsComponent<RectTransform>(Owner()).LocalRect();
  FitTextureToScreen(texture, {box.width, box.height});
  image.texture = render_camera->target = texture.get();
  render_camera->Placement().SetLocalPosition(center);
  constexpr float SMALLEST_VIEW = 1e-6f;
  // The camera takes half the height, 1.15 for 2.3 at scale 1. The lower bound keeps the view
  // above zero when a window is scaled to nothing.
  render_camera->SetSize(std::max(height / 2 * Placement().Scale().y, SMALLEST_VIEW));
}

void TextureRender::MarkCurrentFree() {
  std::erase_if(used_index, [this](const auto& use) { return use.second == this; });
}

std::int32_t TextureRender::GetUsedCount() {
  return std::int32_t(used_index.size());
}

}  // namespace game
