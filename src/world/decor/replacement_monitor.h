// A replacement monitor watches the taps on one kind of thing in the world. A finger that stays on one fills a ring,
// and a full ring opens the window in which the thing is replaced. The idle mode has a monitor of each kind.
#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "engine/base/event.h"
#include "ui/ui.h"
#include "world/decor/pending_tap.h"
#include "world/locations/location.h"

namespace game {

inline bool IsDecorInputAllowed() {
  return UI::override_decor_input_enabled() ? UI::decor_input_enabled() : UI::input_enabled();
}

std::function<void()> WayBackToPresentView();  // of the house

// IReplacementMonitor is what the idle mode asks of every monitor.
class IReplacementMonitor {
 public:
  virtual ~IReplacementMonitor() = default;
  virtual void SetLocation(Location* location) = 0;
  virtual void Enable(bool enable) = 0;
};

// T points to what the monitor offers for a thing, and is null where it has no offer.
template <class T>
class ReplacementMonitor : public IReplacementMonitor {
 public:
  using Shop = T;
  using Action = std::function<void()>;
  static constexpr float HOLD_DELAY_SEC = 0.2f;

  explicit ReplacementMonitor(Action on_done) : OnDone(std::move(on_done)) {}  // told when its window has closed
  ReplacementMonitor(const ReplacementMonitor&) = delete;

  void SetLocation(Location* current) override { location = current; }
  void Enable(bool enable) override;
  bool enabled() const { return bool(taps); }

  void OnTapEvent(SceneObject& in_pending_object, EnumTap tap, SceneObject* tapped_object);
  void CancelPendingTap(EnumTap tap);

  virtual Shop GetShop(SceneObject& placeholder_go) = 0;

 protected:
  virtual bool CheckExistingUI(const Shop& shop) = 0;  // whether the window of this kind is open
  // IsPlayerBusy is true while another window is open: the choice would come only once that has closed.
  virtual bool IsPlayerBusy() { return UI::FindActiveWindowByType(UIType::WINDOW, UI::Loading | UI::Open) != nullptr; }
  virtual Subscription SetupOnTapEvent() = 0;  // of OnTapEvent, to the taps on its kind of thing
  virtual void OnIndicatorDone(SceneObject& done_object, const Shop& shop, bool complete) = 0;
  virtual void OnTap(SceneObject&) {}
  virtual bool CheckCondition(SceneObject&) { return true; }  // whether presses on it count at all

  // DoneCallback is for a window, which may outlive the monitor. The window looks at the thing from close by; what the
  // player saw before, like the next task's mark, comes back with the buttons.
  Action DoneCallback() const;

  Ref<Location> location;

 private:
  void StartPendingTap(SceneObject& in_pending_object, SceneObject* tapped_object, Shop shop, float delay_sec);

  Action OnDone;
  Subscription taps;
  bool is_drag = false;
  std::shared_ptr<PendingTap> pending_tap;
  const std::shared_ptr<ReplacementMonitor> alive{this, [](ReplacementMonitor*) {}};  // late callbacks ask it
};

// Switched off, it would not hear the finger leave, so a press ends with that.
template <class T>
void ReplacementMonitor<T>::Enable(bool enable) {
  if (enable == enabled()) return;
  taps = enable ? SetupOnTapEvent() : Subscription();
  if (!enable) CancelPendingTap(EnumTap::CANCEL);
}

template <class T>
void ReplacementMonitor<T>::OnTapEvent(SceneObject& in_pending_object, EnumTap tap, SceneObject* tapped_object) {
  if (pending_tap && pending_tap->go && pending_tap->go != &in_pending_object) return;
  if (tap == EnumTap::DOWN || tap == EnumTap::DRAG) is_drag = tap == EnumTap::DRAG;
  if (!IsDecorInputAllowed() || !CheckCondition(in_pending_object)) return CancelPendingTap(tap);
  Shop shop = GetShop(in_pending_object);
  if (!shop) return;

  if (PendingTap::IsIndicatorShown()) {
    if (tap != EnumTap::DOWN) CancelPendingTap(tap);
  } else if (CheckExistingUI(shop)) {
    if (tap != EnumTap::UP) return;
    if (!is_drag) OnIndicatorDone(in_pending_object, shop, true);
    CancelPendingTap(EnumTap::UP);
  } else if (tap != EnumTap::DOWN) {
    CancelPendingTap(tap);
  } else if (!IsPlayerBusy()) {
    StartPendingTap(in_pending_object, tapped_object, std::move(shop), HOLD_DELAY_SEC);
  }
}

template <class T>
void ReplacementMonitor<T>::StartPendingTap(SceneObject& in_pending_object, SceneObject* tapped_object, Shop shop,
                                            float delay_sec) {
  const std::weak_ptr weak = alive;
  const auto complete_cb = [weak, shop](SceneObject& pressed, bool complete) {
    if (const auto monitor = weak.lock()) monitor->OnIndicatorDone(pressed, shop, complete);
  };
  const auto tap_cb = [weak](SceneObject& pressed) {
    if (const auto monitor = weak.lock()) monitor->OnTap(pressed);
  };
  pending_tap = std::make_shared<PendingTap>(in_pending_object, tapped_object, delay_sec);
  PendingTap::Process(pending_tap, complete_cb, tap_cb).Forget();
}

template <class T>
void ReplacementMonitor<T>::CancelPendingTap(EnumTap tap) {
  is_drag = false;
  if (const auto cancelled = std::exchange(pending_tap, nullptr)) cancelled->Cancel(tap);
}

template <class T>
typename ReplacementMonitor<T>::Action ReplacementMonitor<T>::DoneCallback() const {
  return [weak = std::weak_ptr(alive), go_back = WayBackToPresentView()] {
    const auto monitor = weak.lock();
    if (!monitor) return;
    go_back();
    if (monitor->OnDone) monitor->OnDone();
  };
}

}  // namespace game
