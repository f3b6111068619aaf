#include "engine/device/stage.h"

#include <algorithm>
#include <utility>

#include "engine/base/busy.h"
#include "engine/base/log.h"
#include "engine/canvas/canvas.h"
#include "engine/device/device.h"
#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/fonts.h"
#include "engine/drawing/renderer.h"
#include "engine/drawing/sprite.h"
#include "engine/drawing/sprite_mask.h"
#include "engine/drawing/texture.h"
#include "engine/scene/scene_object.h"

namespace engine {

DrawPlace PlaceOf(const Renderer& renderer) {
  return {renderer.sorting_layer.Rank(), renderer.order, renderer.SharedMaterial().render_queue, renderer.InstanceId()};
}

DrawPlace PlaceOf(const Canvas& canvas) {
  return {canvas.EffectiveLayer().Rank(), canvas.EffectiveOrder(), 3000, canvas.InstanceId()};
}

Stage& Stage::Get() {
  static Stage stage;
  return stage;
}

void Stage::Draw() {
  // A listener that hears of a failure while this draws may ask for a picture: it gets the last one.
  if (is_drawing_) return;
  const Busy drawing(is_drawing_);
  const Screen& screen = Screen::Get();
  Fonts::Get().BeginFrame();
  Sprite::BeginFrame(std::min(float(screen.Width()) / 1334, float(screen.Height()) / 750));
  cameras_in_order_ = cameras;
  // Cameras that draw into a texture come first: another camera may show it.
  std::sort(cameras_in_order_.begin(), cameras_in_order_.end(), [](const Camera* a, const Camera* b) {
    return std::tuple(!a->target, a->depth, a->InstanceId()) < std::tuple(!b->target, b->depth, b->InstanceId());
  });
  for (Camera* first : cameras_in_order_) {
    if (!first) continue;  // it has drawn along with another one
    const Ref<RenderTexture> target = first->target;
    std::size_t count = 0;
    for (Camera*& camera : cameras_in_order_)
      if (camera && camera->target == target) Paint(*std::exchange(camera, nullptr), count++);
    if (target && target->Pixels().may_wait && count == 1)
      target->Pixels().WaitWith(passes_[0]);
    else
      ShowPasses(target, count);
  }
  // What nobody has shown is out of date in the next frame.
  for (const Camera* camera : cameras)
    if (camera->target) camera->target->Pixels().waits = false;
}

void Stage::Draw(Camera& camera) {
  Paint(camera, 0);
  ShowPasses(camera.target, 1);
}

void Stage::ShowPasses(Ref<RenderTexture> target, std::size_t count) {
  Device::Get().Draw(target ? &target->Pixels() : nullptr, std::span(passes_).first(count));
}

void Stage::Paint(Camera& camera, std::size_t pass_number) {
  const Rect pixels = camera.PixelRect();
  const float target_height = camera.TargetSize().y;
  painter_.Begin(camera.WorldToPixels(), {pixels.x, target_height - pixels.Top(), pixels.width, pixels.height});

  entries_.clear();
  for (Renderer* renderer : renderers)
    if (camera.Sees(renderer->Owner())) entries_.push_back({PlaceOf(*renderer), renderer, nullptr});
  for (Canvas* canvas : canvases)
    if (canvas->HasOwnPlace() && canvas->IsSeenBy(camera)) entries_.push_back({PlaceOf(*canvas), nullptr, canvas});
  std::sort(entries_.begin(), entries_.end(), [](const Entry& a, const Entry& b) { return a.place < b.place; });
  for (const Entry& entry : entries_) DrawEntry(entry);

  if (passes_.size() <= pass_number) passes_.resize(pass_number + 1);
  DrawPass& pass = passes_[pass_number];
  pass.x = int(pixels.x);
  pass.y = int(target_height - pixels.Top());
  pass.width = int(pixels.width);
  pass.height = int(pixels.height);
  pass.clears = camera.clears;
  pass.background = camera.background;
  painter_.HandOver(pass.list);
}

// DrawEntry catches what an entry throws, so that the others are still seen.
void Stage::DrawEntry(const Entry& entry) {
  try {
    if (entry.canvas)
      entry.canvas->Draw(painter_);
    else
      DrawRenderer(*entry.renderer);
  } catch (...) {
    const Component& component = entry.canvas ? static_cast<Component&>(*entry.canvas) : *entry.renderer;
    ReportFailure(&component.Owner(), std::current_exception(), "Drawing " + component.Owner().Path());
    painter_.Recover();
  }
}

void Stage::DrawRenderer(Renderer& renderer) {
  mask_quads_.clear();
  if (renderer.mask != MaskUse::None) {
    for (const SpriteMask* mask : masks)
      if (mask->Covers(renderer.sorting_layer, renderer.order))
        mask_quads_.push_back(painter_.PixelQuad(mask->Corners()));
    if (mask_quads_.empty() && renderer.mask == MaskUse::InsideMasks) return;
  }
  const Material& material = renderer.SharedMaterial();
  painter_.SetMasks(mask_quads_, renderer.mask == MaskUse::InsideMasks);
  painter_.SetTint(material.Tint(), material.blend);
  painter_.SetSpace(renderer.Placement().ToWorld());
  renderer.Draw(painter_);
  if (!mask_quads_.empty()) painter_.SetMasks({}, false);
}

void Stage::CollectCanvases(std::vector<Canvas*>& topmost_first) const {
  topmost_first.clear();
  for (Canvas* canvas : canvases)
    if (canvas->HasOwnPlace()) topmost_first.push_back(canvas);
  std::sort(topmost_first.begin(), topmost_first.end(), [](const Canvas* a, const Canvas* b) {
    const Camera *ca = a->GetCamera(), *cb = b->GetCamera();
    const float da = ca ? ca->depth : 0, db = cb ? cb->depth : 0;
    return da != db ? da > db : PlaceOf(*b) < PlaceOf(*a);
  });
}

}  // namespace engine
