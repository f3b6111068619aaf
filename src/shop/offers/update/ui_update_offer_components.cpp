#include "shop/offers/update/ui_update_offer_components.h"

#include "common/l.h"
#include "core/time/date_time.h"
#include "engine/scene/scene_object.h"
#include "services/browser.h"
#include "services/service_windows.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {
namespace {

// FileTimeNow counts in units of 100 ns since the start of 1601.
std::int64_t FileTimeNow() {
  return DateTime::UtcNow().Ticks() - DateTime(1601, 1, 1).Ticks();
}

}  // namespace

void UIUpdateAppButtonComponent::Resolve(UIInjector& injector) {
  Place(Owner()).OnPress([this] { VisitStore(); });
  text->text = L::T("Обновить");
  if (const OnClick* callback = injector.Get<OnClick>()) on_click = *callback;
}

void UIUpdateAppButtonComponent::VisitStore() {
  if (on_click) on_click(*this);
  Browser::Open(BuildStoreURL(click_counter, FileTimeNow()));
}

void UIUpdateOfferImageComponent::Resolve(UIInjector& injector) {
  const auto* const data = injector.Get<UpdateOfferData>();
  if (data && data->image_sprite) Place(Owner()).Draw(*data->image_sprite);
}

}  // namespace game
