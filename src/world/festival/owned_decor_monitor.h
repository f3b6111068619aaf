// OwnedDecorMonitor opens the choice among the pieces that the player has won for a place, when a finger stays on it.
// An open window turns to another place that is tapped.
#pragma once

#include <memory>

#include "core/log.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/decor/replacement_monitor.h"

namespace game {

bool IsOtherDecorBeingChosen();  // furniture, or a character's clothes in a lesson
bool IsIdleModeEntered();

// Placeholder has a static OnTapEvent; Window has a placeholder, its owned_decor, Refresh and a static Open.
template <class Owned, class Placeholder, class Window>
class OwnedDecorMonitor : public ReplacementMonitor<std::shared_ptr<Owned>> {
 public:
  using Base = ReplacementMonitor<std::shared_ptr<Owned>>;
  using Shop = typename Base::Shop;
  using Base::Base;

  void OpenUIShop(SceneObject& target) {  // as if the player had asked for it
    auto* placeholder = target.Get<Placeholder>();
    if (!placeholder || !IsIdleModeEntered()) return;
    const Shop shop = this->GetShop(target);
    if (!shop) return Log::Error("No shop for placeholder " + target.Name());
    UIIdleHudBase::Hide();
    if (!Retarget(*placeholder, shop)) Window::Open(shop, *placeholder, Base::DoneCallback());
  }

 protected:
  Subscription SetupOnTapEvent() override {
    return Placeholder::OnTapEvent.Subscribe(
        [this](SceneObject& object, EnumTap tap, SceneObject* tapped) { Base::OnTapEvent(object, tap, tapped); });
  }

  void OnIndicatorDone(SceneObject& done_object, const Shop& shop, bool complete) override {
    auto* placeholder = done_object.Get<Placeholder>();
    if (complete && placeholder && IsIdleModeEntered()) {
      UIIdleHudBase::Hide();
      if (Retarget(*placeholder, shop)) return;
      Window::Open(shop, *placeholder, Base::DoneCallback());
    }
    Base::CancelPendingTap(EnumTap::CANCEL);
  }

  bool IsPlayerBusy() override { return !UI::Find<Window>() && Base::IsPlayerBusy(); }

  virtual void OnRetargeted(Placeholder&) {}

 private:
  // False: no window is open any more.
  bool Retarget(Placeholder& placeholder, const Shop& shop) {
    auto* window = UI::Find<Window>();
    if (!window) return false;
    if (window->placeholder == &placeholder) return true;
    if (!window->HasRoomFor(shop->decor.size())) {
      window->GiveWay();
      return false;
    }
    if (window->placeholder) {
      window->placeholder->ClearPreview();
      window->placeholder->Refresh(false);
    }
    window->placeholder = &placeholder;
    window->owned_decor = shop;
    window->Refresh();
    OnRetargeted(placeholder);
    return true;
  }
};

}  // namespace game
