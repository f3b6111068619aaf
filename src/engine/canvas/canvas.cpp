#include "engine/canvas/canvas.h"

#include <algorithm>

#include "engine/canvas/graphic.h"
#include "engine/canvas/layout_group.h"
#include "engine/device/screen.h"
#include "engine/device/stage.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/painter.h"
#include "engine/scene/scene_object.h"

namespace engine {

Canvas::Canvas(const Canvas& other)
    : Component(other),
      sorting_layer(other.sorting_layer),
      order(other.order),
      override_sorting(other.override_sorting),
      plane_distance(other.plane_distance),
      camera_(other.camera_),
      mode_(other.mode_) {}

void Canvas::OnCreated() {
  Owner().GetOrAdd<RectTransform>();
}

void Canvas::OnEnabled() {
  Stage::Get().canvases.push_back(this);
  Place();
}

void Canvas::OnDisabled() {
  std::erase(Stage::Get().canvases, this);
  camera_resized_.Leave();
}

void Canvas::BeforeDraw() {
  Place();
}

bool Canvas::IsRoot() const {
  const SceneObject* parent = Owner().Parent();
  return !parent || !parent->GetInParents<Canvas>();
}

Canvas& Canvas::Root() const {
  const Canvas* root = this;
  for (const SceneObject* above = Owner().Parent(); above; above = above->Parent())
    if (const Canvas* canvas = above->Get<Canvas>()) root = canvas;
  return const_cast<Canvas&>(*root);
}

SortingLayer Canvas::EffectiveLayer() const {
  return HasOwnPlace() ? sorting_layer : Owner().Parent()->GetInParents<Canvas>()->EffectiveLayer();
}

int Canvas::EffectiveOrder() const {
  return HasOwnPlace() ? order : Owner().Parent()->GetInParents<Canvas>()->EffectiveOrder();
}

Camera* Canvas::GetCamera() const {
  const Canvas& root = Root();
  return root.camera_ ? root.camera_.Get() : Camera::OfInterface();
}

void Canvas::SetCamera(Camera* camera) {
  camera_ = camera;
  Place();
}

void Canvas::SetMode(CanvasMode mode) {
  mode_ = mode;
  Place();
}

bool Canvas::IsSeenBy(const Camera& camera) const {
  return Root().Mode() == CanvasMode::World ? camera.Sees(Owner()) : GetCamera() == &camera;
}

void Canvas::Place() {
  Camera* camera = GetCamera();
  if (mode_ == CanvasMode::World || !camera || !IsRoot()) {
    Placement().HangOn(nullptr);
    camera_resized_.Leave();
    placed_by_ = nullptr;
    Owner().GetOrAdd<RectTransform>().Release();
    return;
  }
  const Rect pixels = camera->PixelRect();
  const CanvasScaler* scaler = Owner().Get<CanvasScaler>();
  scale_factor_ = !scaler || !scaler->IsEnabled() ? 1
                                                  : std::min(pixels.width / scaler->reference_resolution.x,
                                                             pixels.height / scaler->reference_resolution.y);
  const Vec2 half = camera->HalfExtents(), middle = camera->GetLens().middle;
  const float unit = 2 * half.y * scale_factor_ / pixels.height;
  Placement().HangOn(&camera->Placement());
  Placement().SetLocal({(1 - 2 * middle.x) * half.x, (1 - 2 * middle.y) * half.y, plane_distance}, {},
                       {unit, unit, unit});
  Owner().GetOrAdd<RectTransform>().Drive({pixels.width / scale_factor_, pixels.height / scale_factor_}, {0.5f, 0.5f});
  if (placed_by_ != camera) {
    placed_by_ = camera;
    camera_resized_ = camera->resized.Subscribe([this] { Place(); });
  }
}

void Canvas::Draw(Painter& painter) {
  CanvasPass pass{painter, {}};
  const std::vector<CanvasPart*> around = PartsAround();
  for (CanvasPart* part : around) part->Enter(pass);
  DrawBelow(Owner(), pass);
  for (auto part = around.rbegin(); part != around.rend(); ++part) (*part)->Leave(pass);
}

// PartsAround finds what a nested canvas would be drawn within, if it had no place of its own; the outermost comes
// first.
std::vector<CanvasPart*> Canvas::PartsAround() const {
  std::vector<CanvasPart*> parts;
  if (IsRoot()) return parts;
  for (const SceneObject* above = Owner().Parent(); above; above = above->Parent())
    for (const auto& component : above->Components())
      if (auto* part = dynamic_cast<CanvasPart*>(component.get());
          part && part->IsRunning() && part->ReachesNestedCanvases())
        parts.push_back(part);
  std::reverse(parts.begin(), parts.end());
  return parts;
}

void Canvas::DrawBelow(const SceneObject& object, const CanvasPass& from_above) const {
  if (!object.IsActive() || object.IsGone()) return;
  constexpr std::size_t MOST_PARTS = 12;
  CanvasPart* parts[MOST_PARTS];
  std::size_t count = 0;
  for (const auto& component : object.Components()) {
    if (!component->IsRunning()) continue;
    if (&object != &Owner())
      if (const auto* canvas = dynamic_cast<const Canvas*>(component.get()); canvas && canvas->override_sorting) return;
    if (auto* part = dynamic_cast<CanvasPart*>(component.get()); part && count < MOST_PARTS) parts[count++] = part;
  }
  CanvasPass pass = from_above;
  for (std::size_t i = 0; i < count; ++i) parts[i]->Enter(pass);
  if (pass.tint.a > 0) {
    pass.painter.SetTint(pass.tint);
    for (std::size_t i = 0; i < count; ++i) {
      pass.painter.SetSpace(object.transform.ToWorld());
      parts[i]->Draw(pass.painter);
    }
    for (int i = 0; i < object.ChildCount(); ++i) DrawBelow(object.Child(i), pass);
  }
  while (count > 0) parts[--count]->Leave(pass);
}

void Canvas::CollectHits(Vec2 screen, std::vector<Graphic*>& topmost_first) const {
  topmost_first.clear();
  const Camera* camera = GetCamera();
  if (!camera) return;
  const Vec3 from = camera->ScreenToWorld({screen.x, screen.y, 0}), along = camera->Placement().Forward();
  const Vec3 normal = Placement().Forward();
  const float slope = Dot(along, normal);
  if (slope == 0) return;
  const Vec3 hit = from + along * (Dot(Placement().Position() - from, normal) / slope);
  CollectBelow(Owner(), hit, topmost_first);
  std::reverse(topmost_first.begin(), topmost_first.end());
}

void Canvas::CollectBelow(const SceneObject& object, Vec3 world, std::vector<Graphic*>& hits) const {
  if (!object.IsActive() || object.IsGone()) return;
  if (const Affine& place = object.transform.ToWorld(); Cross(place.x, place.y) == Vec3()) return;  // nobody sees it
  const std::size_t before = hits.size();
  bool lets_through = false;
  for (const auto& component : object.Components()) {
    if (!component->IsRunning()) continue;
    if (const auto* canvas = dynamic_cast<const Canvas*>(component.get()))
      if (&object != &Owner() && canvas->override_sorting) return;
    if (dynamic_cast<const RectMask*>(component.get()) && !object.Get<RectTransform>()->Contains(world)) return;
    if (const auto* group = dynamic_cast<const CanvasGroup*>(component.get())) lets_through = !group->blocks_pointer;
    if (auto* graphic = dynamic_cast<Graphic*>(component.get());
        graphic && graphic->takes_pointer && graphic->Hits(object.transform.PointToLocal(world).XY()))
      hits.push_back(graphic);
  }
  for (int i = 0; i < object.ChildCount(); ++i) CollectBelow(object.Child(i), world, hits);
  if (lets_through) hits.resize(before);
}

void CanvasScaler::OnEnabled() {
  if (Canvas* canvas = Owner().Get<Canvas>(); canvas && canvas->IsRunning()) canvas->Place();
}

void CanvasGroup::Enter(CanvasPass& pass) {
  pass.tint.a = (ignores_parents ? 1 : pass.tint.a) * Clamp01(alpha);
}

void RectMask::Enter(CanvasPass& pass) {
  pass.painter.SetSpace(Placement().ToWorld());
  pass.painter.PushClip(pass.painter.PixelQuad(Owner().GetOrAdd<RectTransform>().LocalRect()));
}

void RectMask::Leave(CanvasPass& pass) {
  pass.painter.PopClip();
}

}  // namespace engine
