#include "world/festival/festival_square_monitor.h"

#include "common/g.h"
#include "world/festival/festival_zone_registry.h"
#include "world/festival/owned_decor_monitor.h"
#include "world/festival/ui_festival_square_decor_selection.h"

namespace game {
namespace {

constexpr float SQUARE_DRAG_PIXELS = 50;

}  // namespace

void FestivalSquareTapHandler::OnPointerDown(PointerEvent& event) {
  if (event.pointer <= 0) OnTapEvent(Owner(), EnumTap::DOWN, event.hit.Get());
}

void FestivalSquareTapHandler::OnPointerUp(PointerEvent& event) {
  if (event.pointer <= 0) OnTapEvent(Owner(), EnumTap::UP, nullptr);
}

void FestivalSquareTapHandler::OnDrag(PointerEvent& event) {
  if (event.pointer <= 0 && (event.position - event.press_position).Length() > SQUARE_DRAG_PIXELS)
    OnTapEvent(Owner(), EnumTap::DRAG, nullptr);
}

FestivalSquareReplacementMonitor::Shop FestivalSquareReplacementMonitor::GetShop(SceneObject& pending_object) {
  const auto* handler = pending_object.Get<FestivalSquareTapHandler>();
  GeoSocietyLocationManager* manager = handler ? G::self->festival_zones->Get(handler->zone) : nullptr;
  if (!manager || !manager->HasAnyDecorCollected() || IsOtherDecorBeingChosen()) return nullptr;
  return manager->shared_from_this();
}

bool FestivalSquareReplacementMonitor::CheckExistingUI(const Shop& shop) {
  const auto* window = UI::Find<UIFestivalSquareDecorSelection>();
  return window && window->zone == shop->zone_id;
}

bool FestivalSquareReplacementMonitor::IsPlayerBusy() {
  return !UI::Find<UIFestivalSquareDecorSelection>() && ReplacementMonitor::IsPlayerBusy();
}

Subscription FestivalSquareReplacementMonitor::SetupOnTapEvent() {
  return FestivalSquareTapHandler::OnTapEvent.Subscribe(
      std::bind_front(&FestivalSquareReplacementMonitor::OnTapEvent, this));
}

void FestivalSquareReplacementMonitor::OnIndicatorDone(SceneObject& done_object, const Shop& shop, bool complete) {
  if (complete && done_object.Get<FestivalSquareTapHandler>() && IsIdleModeEntered()) Open(shop);
  CancelPendingTap(EnumTap::CANCEL);
}

void FestivalSquareReplacementMonitor::OpenUIShop(SceneObject& target) {
  if (!IsIdleModeEntered()) return;
  const Shop shop = GetShop(target);
  if (!shop) return Log::Error("No shop for placeholder " + target.Name());
  Open(shop);
}

void FestivalSquareReplacementMonitor::Open(const Shop& shop) const {
  UIIdleHudBase::Hide();
  if (auto* window = UI::Find<UIFestivalSquareDecorSelection>()) window->GiveWay();
  UIFestivalSquareDecorSelection::Open(shop, DoneCallback());
}

}  // namespace game
