// The parts of the window that offers a reward for updating the game.
#pragma once

#include <functional>

#include "core/pref.h"
#include "engine/canvas/label.h"
#include "shop/offers/update/update_offer_data.h"
#include "ui/windows/ui_components_window.h"

namespace game {

// Leads to the store.
class UIUpdateAppButtonComponent final : public UIComponent {
 public:
  using OnClick = std::function<void(UIUpdateAppButtonComponent&)>;  // the window may offer one

  static constexpr const char* NAME = "update_app_button";
  static void Fields(auto& field) { field("text", &UIUpdateAppButtonComponent::text); }

  void Resolve(UIInjector& injector) override;
  void VisitStore();

  Ref<Label> text;

 private:
  inline static PrefInt click_counter{"UIUpdateOffer_click_counter"};
  OnClick on_click;
};

class UIUpdateOfferImageComponent final : public UIComponent {
 public:
  static constexpr const char* NAME = "update_offer_image";
  static void Fields(auto&) {}

  void Resolve(UIInjector& injector) override;
};

}  // namespace game
