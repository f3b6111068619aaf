/*
 * Watches the touch in every update and calls back when a tap that began outside the owner ends.
 * Whether it counts is judged at its start; where it ends doesn't matter.
 */
#include "ui/pointer/outside_click_handler.h"

#include <algorithm>
#include <utility>

#include "engine/canvas/canvas.h"
#include "ui/ui.h"

namespace game {

void OutsideClickHandler::Update() {
  if (!OnClickOutside) return;
  if (UI::IsTouchBegan()) touch_began_outside = IsOutside(UI::GetTouchPosition().XY());
  // The mark is cleared before input_enabled is asked, so a touch that ends while input is off
  // isn't counted later.
  if (UI::IsTouchEnded() && std::exchange(touch_began_outside, false) && UI::input_enabled()) OnClickOutside();
}

// The tint spans the screen: a touch is on it only where the window does not lie over it.
bool OutsideClickHandler::IsOutside(Vec2 touch) {
  SceneObject& tint = *UI::background_tint_go;
  EventSystem::Raycast(AsComponent<Raycaster>(tint), touch, raycast_results);
  const bool is_tinted = !raycast_results.empty();

  const Ref<Raycaster> window_raycaster = Owner().GetInParents<Raycaster>();
  EventSystem::Raycast(*window_raycaster, touch, raycast_results);
  const int window_order = Owner().GetInParents<Canvas>()->EffectiveOrder();
  // A tint above the window, or one hit where the window isn't, makes the tap somebody else's.
  if (is_tinted && (raycast_results.empty() || AsComponent<Canvas>(tint).order > window_order)) return false;
  return std::ranges::none_of(raycast_results,
                              [this](const PointerHit& hit) { return BelongsTo(*hit.object, Owner()); });
}

}  // namespace game
