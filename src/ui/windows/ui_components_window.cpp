/*
 * Builds the injector once and passes that same one to each UIComponent in the window's object
 * tree.
 */
#include "ui/windows/ui_components_window.h"

#include "ui/place.h"
#include "ui/ui.h"

namespace game {

UIInjector& UIComponentsWindow::injector() {
  if (!_injector) {
    // The member is set before FillInjector runs, so an override that asks for injector() gets
    // this one instead of starting another.
    _injector = std::make_unique<UIInjector>(*this);
    FillInjector(*_injector);
  }
  return *_injector;
}

void UIComponentsWindow::Resolve() {
  for (UIComponent* component : GetComponentsRecursive<UIComponent>(Owner())) component->Resolve(injector());
}

void UICloseButtonComponent::Resolve(UIInjector& injector) {
  Place(Owner()).OnQuietPress([window = Ref(injector.self)] { window->CloseSelf(); });
}

}  // namespace game
