#include "engine/canvas/button.h"

#include <cmath>

#include "engine/canvas/canvas.h"
#include "engine/drawing/painter.h"
#include "engine/input/event_system.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"

namespace engine {

bool Selectable::IsInteractable() const {
  if (!interactable) return false;
  for (const SceneObject* object = &Owner(); object; object = object->Parent())
    if (const CanvasGroup* group = object->Get<CanvasGroup>(); group && group->IsEnabled()) {
      if (!group->interactable) return false;
      if (group->ignores_parents) break;
    }
  return true;
}

// A canvas whose raycaster is off takes nothing for a moment. Its buttons keep their looks meanwhile.
bool Selectable::IsLocked() const {
  const auto* raycaster = Owner().GetInParents<Raycaster>();
  return raycaster && !raycaster->IsEnabled();
}

// Selectable eases towards its pressed or released size in about a tenth of a second.
void Selectable::BeforeDraw() {
  const float wanted = IsPressed() && IsInteractable() ? pressed_scale : 1;
  const float step = 1 - std::exp(-25 * Scenes::Get().clock.unscaled_delta);
  shown_scale_ += (wanted - shown_scale_) * step;
  if (std::abs(wanted - shown_scale_) < 0.002f) shown_scale_ = wanted;
}

void Selectable::Enter(CanvasPass& pass) {
  if (!IsInteractable() && !IsLocked()) pass.tint = pass.tint * disabled_color;
  if (shown_scale_ == 1) return;
  pass.painter.SetSpace(Placement().ToWorld());
  view_outside_ = pass.painter.Zoom(
      pass.painter.ToPixels(Owner().Get<RectTransform>() ? Owner().Get<RectTransform>()->LocalRect().Center() : Vec2{}),
      shown_scale_);
  is_zoomed_ = true;
}

void Selectable::Leave(CanvasPass& pass) {
  if (std::exchange(is_zoomed_, false)) pass.painter.SetView(view_outside_);
}

void Button::Click() {
  if (IsRunning() && IsInteractable()) on_click();
}

void Toggle::Set(bool on) {
  if (is_on_ == on) return;
  if (on)
    for (Toggle* rival : Rivals()) rival->Set(false);
  SetSilently(on);
  on_changed(on);
}

void Toggle::SetSilently(bool on) {
  if (on)
    for (Toggle* rival : Rivals()) rival->SetSilently(false);
  is_on_ = on;
  ShowCheck();
}

void Toggle::OnPointerClick(PointerEvent&) {
  const auto* group = Owner().GetInParents<ToggleGroup>();
  const bool must_stay_on = is_on_ && group && !group->allows_none;
  if (IsInteractable() && !must_stay_on) Set(!is_on_);
}

std::vector<Toggle*> Toggle::Rivals() const {
  std::vector<Toggle*> rivals;
  const auto* group = Owner().GetInParents<ToggleGroup>();
  if (group) group->Owner().CollectInChildren(rivals);
  std::erase_if(rivals, [&](const Toggle* other) {
    return other == this || other->Owner().GetInParents<ToggleGroup>() != group;
  });
  return rivals;
}

void Toggle::ShowCheck() {
  if (check) check->SetEnabled(is_on_);
  if (shows) shows->SetActive(is_on_);
}

void Toggle::Rebind(const CloneMap& map) {
  check = map(check);
  shows = map(shows);
}

}  // namespace engine
