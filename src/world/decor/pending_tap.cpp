#include "world/decor/pending_tap.h"

#include <utility>

#include "engine/input/input.h"
#include "ui/ui.h"
#include "world/locations/animated_location_object.h"
#include "world/ui_replacement_indicator.h"

namespace game {

Task<void> PendingTap::Process(std::shared_ptr<PendingTap> self, CompleteCallback complete_cb, TapCallback tap_cb) {
  co_await Seconds{self->delay_sec};
  const bool is_zooming = Input::Get().Touches().size() > 1;
  if (!self->go || is_zooming) co_return;
  if (self->cancelled) {
    if (self->tap == EnumTap::UP) tap_cb(*self->go);
    co_return;
  }
  UI::Close(WindowClass::Named("UIInteractiveIndicator"), {.state_mask = UI::Open});
  const auto on_done = [self, complete_cb](bool complete) {
    if (self->go) complete_cb(*self->go, complete);
  };
  auto opening = UI::OpenAsync<UIReplacementIndicator>({.init = [self, on_done](UIReplacementIndicator& indicator) {
    indicator.placeholder = self->go;
    indicator.world_anchor = self->tapped_object;
    indicator.OnDone = on_done;
    self->PlayClick();
    self->is_click = true;
  }});
  co_await opening.ToItsEnd();
  if (self->cancelled) UI::Close<UIReplacementIndicator>();
}

void PendingTap::Cancel(EnumTap by) {
  tap = by;
  cancelled = true;
  if (!std::exchange(is_click, false)) PlayClick();
  UI::Close<UIReplacementIndicator>();
}

bool PendingTap::IsIndicatorShown() {
  return UI::Exists<UIReplacementIndicator>(UI::Loading | UI::Open);
}

void PendingTap::PlayClick() const {
  if (auto* animation = go ? go->GetInChildren<AnimatedLocationObject>() : nullptr) animation->Click();
}

}  // namespace game
