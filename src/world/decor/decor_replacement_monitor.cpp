#include "world/decor/decor_replacement_monitor.h"

#include <algorithm>

#include "core/log.h"
#include "records/progression/tutorials_enums.h"
#include "tutorials/tutorial.h"
#include "tutorials/tutorial_tags.h"
#include "ui/ui_extensions.h"
#include "world/decor/decor_placeholder.h"
#include "world/decor/windows/ui_decor_selection.h"
#include "world/festival/ui_festive_decor_selection.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"

namespace game {

Subscription DecorReplacementMonitor::SetupOnTapEvent() {
  return DecorPlaceholder::OnTapEvent.Subscribe(std::bind_front(&DecorReplacementMonitor::OnTapEvent, this));
}

DecorReplacementMonitor::Shop DecorReplacementMonitor::GetShop(SceneObject& placeholder_go) {
  if (UI::Find<UIFestiveDecorSelection>()) return nullptr;
  const Tutorial& tutorial = *G::self->tutorial;
  if (IsActiveWithTag(tutorial.IsBusy(), tutorial.Tutorials(), *G::self->conf, EnumTutorialTag::ChangeDress))
    return nullptr;
  if (!location) return nullptr;
  const auto leads_here = [&](const std::string& path) {
    const auto below = DecorPlaceholderBase::ToLocationChildPath(path, location->Owner().Name());
    return below && location->Owner().Find(*below) == &placeholder_go;
  };
  for (const ConfShopDecor* shop : shops)
    if (std::ranges::any_of(shop->affected_placeholders, leads_here)) return shop;
  return nullptr;
}

void DecorReplacementMonitor::OnIndicatorDone(SceneObject& done_object, const Shop& shop, bool complete) {
  auto* placeholder = done_object.Get<DecorPlaceholder>();
  if (complete && placeholder && G::self->idle_mode->entered) {
    if (Retarget(*placeholder, *shop)) return;
    Open(*placeholder, *shop);
  }
  CancelPendingTap(EnumTap::CANCEL);
}

void DecorReplacementMonitor::OpenUIShop(SceneObject& target) {
  auto* placeholder = target.Get<DecorPlaceholder>();
  if (!placeholder || !G::self->idle_mode->entered) return;
  const Shop shop = GetShop(target);
  if (!shop) return Log::Error("No shop for placeholder " + target.Name());
  if (!Retarget(*placeholder, *shop)) Open(*placeholder, *shop);
}

bool DecorReplacementMonitor::Retarget(DecorPlaceholder& placeholder, const ConfShopDecor& shop) {
  auto* window = UI::Find<UIDecorSelection>();
  if (!window) return false;
  if (window->source_placeholder == &placeholder) return true;
  window->RollbackChoice();
  UIExtensions::Configure(*window, shop.id);
  window->source_placeholder = &placeholder;
  window->FillContent();
  return true;
}

void DecorReplacementMonitor::Open(DecorPlaceholder& placeholder, const ConfShopDecor& shop) {
  const Ref<DecorPlaceholder> source = &placeholder;
  const auto init = [source, shop_id = shop.id](UIDecorSelection& window) {
    UIExtensions::Configure(window, shop_id);
    window.source_placeholder = source;
  };
  UI::OpenAsync<UIDecorSelection>({.init = init, .and_then = DoneCallback()}).Forget();
}

}  // namespace game
