/*
 * Opens something when decor is tapped. A valid press sets a flag, a long drag clears it, and the
 * release first moves the owner's LocationObject to its next state and then calls the derived
 * class's OpenUI. One derived class inspects a collected keepsake, the other opens a window by
 * name.
 */
#include "world/decor/decor_open_ui.h"

#include "common/g.h"
#include "engine/base/error.h"
#include "records/world/cutscenes.h"
#include "ui/ui.h"
#include "world/decor/decor_placeholder_base.h"
#include "world/decor/replacement_monitor.h"
#include "world/hud/ui_idle_hud.h"
#include "world/locations/location_object.h"
#include "world/story/story_items_collection.h"

namespace game {
namespace {

constexpr float TAPPABLE_DECOR_DRAG_PIXELS = 100;

}  // namespace

void DecorOpenUIBase::Start() {
  DecorPlaceholderBase::SetupTapArea(Owner());
}

bool DecorOpenUIBase::ValidInput(const PointerEvent& event) {
  // Asked at the press and again at the release, so a tap opens nothing if the idle HUD goes away
  // in between.
  return UI::Find<UIIdleHud>() && !UI::RequiresUserInteraction() && IsDecorInputAllowed() && event.pointer < 1;
}

void DecorOpenUIBase::OnPointerDown(PointerEvent& event) {
  if (ValidInput(event)) tap = true;
}

void DecorOpenUIBase::OnDrag(PointerEvent& event) {
  if (event.pointer <= 0 && (event.position - event.press_position).Length() > TAPPABLE_DECOR_DRAG_PIXELS) CancelTap();
}

void DecorOpenUIBase::OnPointerUp(PointerEvent& event) {
  if (!tap || !ValidInput(event)) return;
  HandleLocationObjectTransition();
  OpenUI();
  CancelTap();
}

void DecorOpenUIBase::HandleLocationObjectTransition() {
  auto* object = Owner().Get<LocationObject>();
  if (!object || !object->IsEnabled()) return;
  // The first matching pair ends the search: with [[0, 1], [1, 0]], state 0 goes to 1 and the
  // second pair can't turn it back in the same tap.
  for (const std::vector<int>& transition : LocationObjectTransitions)
    if (transition.at(0) == object->state) return SwitchAnimatedState(*object, transition.at(1));
}

void DecorOpenUI::OpenUI() {
  if (!G::InGame()) return;
  const EnumItem* kind = TableOf(CutsceneDialogType{}).find(type);
  if (!kind) throw Error(Owner().Path() + " opens " + type + ", which is no kind of window");
  const auto* keepsake = G::self->story_collection->GetItemByUI(CutsceneDialogType(kind->value));
  // A keepsake that is not yet found shows nothing, though the transition has already been made.
  if (keepsake && keepsake->IsCollected()) keepsake->Inspect();
}

void DecorOpenUIByType::OpenUI() {
  UI::OpenAsync(type).Forget();
}

}  // namespace game
